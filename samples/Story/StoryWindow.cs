using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>The window in which the story is made, opened and read, with the service running beside it.</summary>
internal sealed class StoryWindow : IDisposable
{
    private readonly SoundMix _mix = new();
    private readonly SoundDevice _speakers;
    private ServiceHere? _service;
    private StoryFolder? _story;

    public StoryWindow(Folders folders, int language, int chapter)
    {
        Window = new Window(Loop, "Storvane", 540, 960);
        Window.SetAspectRatio(Backdrop.ScreenWidth / (float)Backdrop.ScreenHeight);
        _speakers = new SoundDevice(_mix);
        Player = new StoryPlayer(Loop, _mix);
        Loop.OnUpdate(UpdateOrder.Controls, _ => GoBack());
        Loop.MainThread.Post(_ => Open(folders, language, chapter), null);
    }

    public FrameLoop Loop { get; } = new();
    public Window Window { get; }
    public StoryPlayer Player { get; }

    /// <summary>Reads until the window closes.</summary>
    public void Run() => Window.Run(Draw);

    /// <summary>Runs a single frame, for whoever steps the time.</summary>
    public void RunFrame(double seconds) => Window.RunFrame(seconds, Draw);

    public void Dispose()
    {
        Player.Dispose();
        _speakers.Dispose();
        _service?.Dispose();
        _story?.Dispose();
        Window.Dispose();
    }

    /// <summary>Escape closes what lies over the story.</summary>
    private void GoBack()
    {
        if (Loop.Input.TakeBack() && !Player.Ui.TryCloseTopmost())
            Player.Ui.HideBacklog();
    }

    private void Draw(SkiaSharp.SKCanvas canvas) => Player.Draw(canvas, Window.Width, Window.Height);

    private async void Open(Folders folders, int language, int chapter)
    {
        var scripts = Path.Combine(AppContext.BaseDirectory, "Script");
        var texts = Languages.Texts(scripts, language);
        LocalizedText.SetI18N(texts.ToDictionary(text => text.Key, text => (string?)text.Value));
        _story = new StoryFolder(Path.Combine(folders.Cache, "story"), scripts);
        DramaData.Chapter? first = null;
        var title = new TitleCard(texts["PREPARING"], () => first is null ? 0 : _story.Progress(first));
        Player.Controls.Add(title);
        try
        {
            await Task.Run(_story.Open);
            var drama = _story.Drama(language);
            first = drama.episodes![0].chapters![chapter];
            await _story.WhenMade(first);
            _service = await Task.Run(() => new ServiceHere(_story, scripts, folders));
            await _service.Client.SetLanguage(Languages.All[language].Id);
            ResourceProvider.Current = new FolderResourceProvider(_story.Root);
            var opener = new Opener(Player, drama, _story, _service.Client, texts, new LocalStore(folders.Data), Window.Close);
            await opener.Start(chapter);
            title.Leave();
        }
        catch (Exception error)
        {
            Log.Error("The story can't be opened", error);
            var cause = error is AggregateException several ? several.InnerExceptions[0] : error;
            Player.Ui.ShowPopup(null, cause.Message, Window.Close);
            title.Leave();
        }
    }
}
