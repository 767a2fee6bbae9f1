using Storvane.Host;
using Storvane.Player;
using Storvane.Samples.Story;

// Opens a window and plays the sample story. "--language ru" and "--chapter 2" say what to open.
string? Option(string name) => Array.IndexOf(args, "--" + name) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : null;
var language = Languages.Choose(Option("language"));
var chapter = int.TryParse(Option("chapter"), out var number) ? number - 1 : 0;

try
{
    var folders = new Folders();
    _ = new CrashLog(folders.Data);
    var scripts = Path.Combine(AppContext.BaseDirectory, "Script");
    var texts = Languages.Interface(scripts, language);
    var story = new StoryFolder(Path.Combine(folders.Cache, "story"), scripts);

    var loop = new FrameLoop();
    using var window = new Window(loop, "Storvane", 540, 960);
    window.SetAspectRatio(Backdrop.ScreenWidth / (float)Backdrop.ScreenHeight);
    var mix = new SoundMix();
    using var speakers = new SoundDevice(mix);
    using var player = new StoryPlayer(loop, mix);
    var title = new TitleCard(texts["PREPARING"], () => story.Progress);
    player.Controls.Add(title);

    ServiceHere? service = null;
    loop.MainThread.Post(async _ =>
    {
        await Task.Run(story.Make);
        service = await Task.Run(() => new ServiceHere(story.Path, texts, language, folders));
        ResourceProvider.Current = new FolderResourceProvider(story.Path);
        var opener = new Opener(player, story.Drama(language), service.Client, texts, new LocalStore(folders.Data), window.Close);
        await opener.Start(chapter);
        title.Leave();
    }, null);
    window.Run(canvas => player.Draw(canvas, window.Width, window.Height));
    service?.Dispose();
    return 0;
}
catch (HostException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}
