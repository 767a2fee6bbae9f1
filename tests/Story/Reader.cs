using System.Diagnostics;
using Storvane.App;
using Storvane.Host;
using Storvane.Player;
using Storvane.Tests;

namespace Storvane.Samples.Story.Tests;

/// <summary>
/// Uses the application in its window, with clicks and keys, and photographs each new page. Reads every chapter of a season twice: the
/// first time it takes the first option and is quick, the second time it takes the last, says no, and lets time run out.
/// </summary>
internal sealed class Reader : IDisposable
{
    private const double FrameTime = 1 / 5.0;

    /// <summary>New controls take no clicks for a moment.</summary>
    private const int FramesToLook = 3;

    private const int FramesToLetHappen = 75;

    /// <summary>Smaller than usual, because without a graphics card drawing takes most of the time.</summary>
    private const int Width = 360, Height = 640;

    /// <summary>Long enough for a busy machine to draw the story.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    private readonly Surroundings _surroundings;
    private readonly AppWindow _window;
    private readonly GameUIView _story;
    private readonly MenuUI _menu;
    private readonly LoadingUI _loading;
    private readonly string _name;
    private readonly int _season;
    private int _language;
    private readonly List<Task> _photographs = [];
    private int _photographed;
    private bool _secondTime;

    /// <param name="story">The folder of the story's files, which are made if they are missing.</param>
    public Reader(Folders folders, string story, int language, string name, int season = 0)
    {
        (_language, _name, _season) = (language, name, season);
        var preferences = new Preferences(Path.Combine(folders.Data, "preferences.json"));
        preferences.Set("windowWidth", Width);
        preferences.Set("windowHeight", Height);
        preferences.Save();
        _surroundings = new Surroundings(folders, story);
        _window = new AppWindow(folders, _surroundings.Settings, new CrashLog(folders.Data), _surroundings.Outside);
        _surroundings.ShowOn(Screen);
        _story = Screen.All<GameUIView>().Single();
        _menu = Screen.All<MenuUI>().Single();
        _loading = Screen.All<LoadingUI>().Single();
    }

    /// <summary>The text of every page so far, options and dialogs included.</summary>
    public List<string> Pages { get; } = [];

    private Screen Screen => _window.Player.Controls;

    /// <summary>What the reader has to tap in the picture.</summary>
    private SceneObject? Wanted => _window.Player.Scene.Objects.Values.FirstOrDefault(placed => placed.ClickTarget is not null);

    /// <summary>The dialog in front, the story's or the application's. The menu's pages cover the story's dialogs.</summary>
    private Dialog? Question => Screen.All<Dialog>().LastOrDefault(dialog =>
        dialog.IsShown && !((_menu.Shop.IsShown || _menu.Seasons.IsShown) && _story.All<Dialog>().Contains(dialog)));

    /// <summary>Reads the next page and does what it asks for; false at the end of the season.</summary>
    public bool TurnPage()
    {
        var page = WaitForPage();
        var isNew = !Pages.Contains(page);
        Pages.Add(page);
        if (isNew)
            Photograph();

        if (Question is { } question)
            return Answer(question);
        if (_menu.Shop.IsShown)
            Shop();
        else if (_menu.Seasons.IsShown)
            Click(Buttons(_menu.Seasons).OfType<SeasonItemUI>().ElementAt(_season));
        else if (Buttons(_story.Questions) is { Length: > 0 } options)
            Click(Pick(options));
        else if (_story.TextBox.SubmitHandler is not null)
            Type(_story.TextBox, FirstWord(_secondTime ? "CHAT_WORDS_FOR_NO" : "CHAT_WORDS_FOR_YES"),
                Labelled(_story.TextBox, MessageKeys.Submit)!);
        else if (Wanted is { } wanted)
            Touch(wanted);
        else
            ClickScene();
        return true;
    }

    /// <summary>Reads until a page says this.</summary>
    public void ReadTo(string words)
    {
        while (!Pages.Exists(page => page.Contains(words)))
            if (!TurnPage())
                throw new InvalidOperationException($"The story ends without «{words}»");
    }

    /// <summary>Waits for the next page and leaves it as it is.</summary>
    public string Look()
    {
        var page = WaitForPage();
        Photograph();
        return page;
    }

    public void ChangeLanguage(int language)
    {
        Click(_menu.All<Button>().First());
        Frames(FramesToLook);
        Click(Labelled(_menu.MainMenu, "MENU_SETTINGS")!);
        Frames(FramesToLook);
        Click(Labelled(_menu.Settings, "SETTING_LANGUAGE")!);
        Frames(FramesToLook);
        Photograph();
        Question!.All<DropDown>().Single().Selected = _language = language;
        Click(Buttons(Question!)[^1]);
    }

    public void Dispose()
    {
        Task.WaitAll([.. _photographs]);
        _window.Dispose();
        _surroundings.Dispose();
    }

    /// <summary>Waits until there is something new to read or to answer, and until the page has played to its end.</summary>
    private string WaitForPage()
    {
        var waiting = Stopwatch.StartNew();
        for (var frame = 0; waiting.Elapsed < Patience; frame++)
        {
            Frames(1);
            var (page, asking) = Read();
            var isNew = page != Pages.LastOrDefault() && page.Length > 0;
            if (isNew && (asking || _story.TextBox is { IsTextComplete: true, IsReady: true }))
            {
                Frames(FramesToLook);
                // The question may disappear again when an earlier answer takes effect.
                if (!_loading.IsBusy && Read().Page == page)
                    return page;
                continue;
            }
            // Skips known pages. When the story waits without saying anything new, it wants quick taps.
            var mayTap = !asking && Buttons(_story.Questions) is [];
            var wantsTaps = (Wanted is not null || _story.TextBox is { IsReady: true, Visible: false })
                && (!_secondTime || frame > FramesToLetHappen);
            if (mayTap && (isNew ? Pages.Contains(page) : wantsTaps))
                ClickScene();
        }
        throw new TimeoutException($"The story is stuck after «{Pages.LastOrDefault()}»");
    }

    /// <summary>What is to be read now, and whether it has to be answered before the story goes on.</summary>
    private (string Page, bool Asks) Read()
    {
        var asking = Question ?? (_menu.Shop.IsShown ? _menu.Shop : _menu.Seasons.IsShown ? _menu.Seasons : (Control?)null);
        return (string.Join('\n', (asking ?? _story).Words()) + (asking is null ? WordsOnPaper() : ""), asking is not null);
    }

    private bool Answer(Dialog question)
    {
        if (question.All<DropDown>().FirstOrDefault() is { } languages)
            languages.Selected = _language;
        if (question.All<TextField>().Any())
        {
            Type(question, _name, Buttons(question)[^1]);
            return true;
        }
        var again = Labelled(question, MessageKeys.RestartFree) ?? Labelled(question, MessageKeys.RestartTicket)
            ?? Labelled(question, MessageKeys.RestartChapter);
        if (Labelled(question, "BUTTON_GET_MORE") is { } more)
        {
            // There was no ticket for the next chapter, so the chapter's end will be asked about again.
            _secondTime = !_secondTime;
            Click(more);
            return true;
        }
        if (again is null)
        {
            // Only the story's questions get a no the second time; the application always gets a yes.
            var refuses = _secondTime && _story.All<Dialog>().Contains(question);
            Click(Labelled(question, "BUTTON_NOT_NOW") ?? Labelled(question, refuses ? MessageKeys.No : MessageKeys.Yes)
                ?? Pick(Buttons(question)));
            return true;
        }
        _secondTime = !_secondTime;
        var next = _secondTime ? again : Labelled(question, MessageKeys.Continue);
        if (next is not null)
            Click(next);
        return next is not null;
    }

    /// <summary>Buys the first item and leaves the shop.</summary>
    private void Shop()
    {
        Click(_menu.Shop.All<ScrollView>().Single().All<Button>().First());
        while (Question is { } question)
        {
            Click(Buttons(question)[0]);
            Frames(FramesToLook);
        }
        _window.Loop.Input.PressBack();
        Frames(FramesToLook);
    }

    private Button Pick(Button[] options) => _secondTime ? options[^1] : options[0];

    private static string FirstWord(string key) => new LocalizedText(key).Value.Split(' ')[0];

    private void Type(Control place, string words, Button submit)
    {
        place.All<TextField>().Single().Text = words;
        Frames(1);
        Click(submit);
    }

    private void Touch(SceneObject wanted)
    {
        var place = _window.Player.Scene.View.WorldToScreen(wanted.Transform.GetBounds()!.Value.Centre);
        Click(place.X, _window.Window.Height - place.Y);
    }

    /// <summary>Where no button is.</summary>
    private void ClickScene() => Click(Width / 2, Height * 0.4f);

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

    private void Photograph()
    {
        var picture = _window.Window.Capture();
        var name = $"story/{Languages.All[_language].Iso}-{_season + 1}-{++_photographed:00}";
        _photographs.Add(Task.Run(() => Pictures.Save(name, picture)));
    }

    /// <summary>The letter's text, which is part of the scene.</summary>
    private string WordsOnPaper() => _window.Player.Scene.Objects.TryGetValue("page", out var paper) && paper.Visible
        ? string.Join(' ', paper.Variables.Values) : "";

    private static Button? Labelled(Control place, string key) =>
        Buttons(place).FirstOrDefault(button => button.Words().Contains(new LocalizedText(key).Value));

    private static Button[] Buttons(Control place) => [.. place.All<Button>().Where(button => button.IsShown && button is not DropDown)];
}
