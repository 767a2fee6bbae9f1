using System.Diagnostics;
using Storvane.Host;
using Storvane.Player;
using Storvane.Tests;

namespace Storvane.Samples.Story.Tests;

/// <summary>
/// Reads in the story's window with clicks and keys, and photographs each new page. They read every chapter twice:
/// first they take the first option and have quick hands, then they take the last and let things happen.
/// </summary>
internal sealed class Reader : IDisposable
{
    private const double FrameTime = 1 / 10.0;

    /// <summary>Long enough for a busy machine to draw the story.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    private readonly StoryWindow _window;
    private readonly GameUIView _view;
    private readonly IReadOnlyDictionary<string, string> _texts;
    private readonly string _language;
    private readonly string _name;
    private readonly List<Task> _photographs = [];
    private int _photographed;
    private bool _secondTime;

    public Reader(Folders folders, int language, string name)
    {
        _texts = Languages.Texts(Path.Combine(AppContext.BaseDirectory, "Script"), language);
        _language = Languages.All[language].Iso!;
        _name = name;
        _window = new StoryWindow(folders, language, 0);
        _view = _window.Player.Controls.Children.OfType<GameUIView>().Single();
    }

    /// <summary>The words of every page they saw, options included.</summary>
    public List<string> Pages { get; } = [];

    /// <summary>Reads the next page and does what it asks for; false when the story is over.</summary>
    public bool TurnPage()
    {
        var page = WaitForPage();
        var isNew = !Pages.Contains(page);
        Pages.Add(page);
        if (isNew)
        {
            var picture = _window.Window.Capture();
            var name = $"story/{_language}-{++_photographed:00}";
            _photographs.Add(Task.Run(() => Pictures.Save(name, picture)));
        }

        if (Buttons(_view.Modals) is { Length: > 0 } answers)
            return Answer(answers);
        if (Buttons(_view.Questions) is { Length: > 0 } options)
            Click(Pick(options));
        else if (_view.TextBox.SubmitHandler is not null)
            Type();
        else if (_window.Player.Scene.Objects.Values.FirstOrDefault(placed => placed.ClickTarget is not null) is { } wanted)
            Touch(wanted);
        else
            Click(270, 400);
        return true;
    }

    /// <summary>Begins again from the end of the story. Returns what it remembers of them on its first page.</summary>
    public IReadOnlyDictionary<string, string> StartOver()
    {
        Click(Buttons(_view.Modals).Single(button => button.Caption?.Text == _texts[MessageKeys.RestartEpisode]));
        WaitForPage();
        return _window.Player.Engine.Variables;
    }

    public void Dispose()
    {
        Task.WaitAll([.. _photographs]);
        _window.Dispose();
    }

    /// <summary>Waits until there is something new to read or to answer, and until all its motion has ended.</summary>
    private string WaitForPage()
    {
        for (var waiting = Stopwatch.StartNew(); waiting.Elapsed < Patience;)
        {
            Frames(1);
            var page = string.Join('\n', Labels(_view));
            var asked = Buttons(_view.Modals).Length + Buttons(_view.Questions).Length > 0;
            var isNew = page != Pages.LastOrDefault() && _view.TextBox.IsTextComplete && (asked || page.Length > 0);
            if (isNew && _view.TextBox.IsReady)
            {
                Frames(5);
                return page;
            }
            // They skip what they know. And when the story waits without a word, it wants quick hands.
            if (!asked && (isNew ? Pages.Contains(page) : _view.TextBox is { IsReady: true, Visible: false } && !_secondTime))
                Click(270, 400);
        }
        throw new TimeoutException($"The story is stuck after «{Pages.LastOrDefault()}»");
    }

    private bool Answer(Button[] answers)
    {
        Button? Labelled(string key) => answers.FirstOrDefault(button => button.Caption?.Text == _texts[key]);
        var again = Labelled(MessageKeys.RestartFree) ?? Labelled(MessageKeys.RestartChapter);
        if (again is null)
        {
            Click(Pick(answers));
            return true;
        }
        _secondTime = !_secondTime;
        var next = _secondTime ? again : Labelled("BUTTON_CONTINUE");
        if (next is not null)
            Click(next);
        return next is not null;
    }

    private Button Pick(Button[] options) => _secondTime ? options[^1] : options[0];

    private void Type()
    {
        Click(Find<TextField>(_view.TextBox).Single());
        _window.Loop.Input.Text = _name;
        Frames(1);
        Click(Buttons(_view.TextBox).Single(button => button.Caption?.Text == _texts["BUTTON_SUBMIT"]));
    }

    private void Touch(SceneObject wanted)
    {
        var place = _window.Player.Scene.View.WorldToScreen(wanted.Transform.GetBounds()!.Value.Centre);
        Click(place.X, _window.Window.Height - place.Y);
    }

    private void Click(Control control) =>
        Click(control.Box.MidX * _window.Window.Height / Screen.UnitsHigh, control.Box.MidY * _window.Window.Height / Screen.UnitsHigh);

    private void Click(float x, float y)
    {
        Mouse.Click(x, y);
        Frames(1);
    }

    private void Frames(int count)
    {
        for (var i = 0; i < count; i++)
            _window.RunFrame(FrameTime);
    }

    private static Button[] Buttons(Control control) => [.. Find<Button>(control)];

    private static IEnumerable<string> Labels(Control control) =>
        Find<Label>(control).Select(label => label.Text).Where(text => text.Length > 0);

    private static IEnumerable<T> Find<T>(Control control) where T : Control =>
        !control.Visible ? []
        : control is T found ? [found]
        : control is Container container ? container.Children.SelectMany(Find<T>) : [];
}
