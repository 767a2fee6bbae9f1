using Storvane.Host;
using Storvane.Player;
using Storvane.Samples.Story;

namespace Storvane.Bench;

/// <summary>The sample story without the application around it.</summary>
internal static class SampleStory
{
    /// <summary>Makes its files beside the program, or finds those of an earlier run, and serves them.</summary>
    public static StoryFolder Open()
    {
        var folders = new Folders(Path.Combine(AppContext.BaseDirectory, "reading"));
        var files = new StoryFolder(Path.Combine(folders.Cache, "story"), Scripts);
        files.Open();
        ResourceProvider.Current = new FolderResourceProvider(files.Root);
        return files;
    }

    public static string Scripts => Path.Combine(AppContext.BaseDirectory, "Script");

    /// <summary>Gives a player the stage of a chapter, once its files are made, and reads its script.</summary>
    /// <param name="runFrame">Files arrive between the frames.</param>
    public static Chapter Load(StoryFolder files, DramaData.Chapter chapter, StoryPlayer player, Action runFrame)
    {
        files.WhenMade(chapter).Wait();
        Chapter? script = null;
        StoryDataLoader.LoadScene2DData(chapter.modules!["Scene2D"], scene =>
        {
            player.Scene.SetCanvasSize(scene!.width, scene.height);
            player.Scene.SetLayers(scene.layers);
            player.Scene.SetDescriptions(scene.descriptions);
            StoryDataLoader.LoadChapter(chapter.path, loaded => script = loaded);
        });
        while (script is null)
            runFrame();
        return script;
    }
}
