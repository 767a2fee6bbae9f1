using SDL;
using Storvane.App;
using Storvane.Host;
using Storvane.Player;
using Storvane.Tests;
using static SDL.SDL3;

namespace Storvane.Bench;

/// <summary>Uses the application at random: goes on with the story half of the time, and otherwise presses any button or key.</summary>
internal sealed unsafe class RandomReader(AppWindow application, Random random)
{
    private readonly Screen _screen = application.Player.Controls;
    private readonly GameUIView _story = application.Player.Controls.All<GameUIView>().Single();
    private readonly MenuUI _menu = application.Player.Controls.All<MenuUI>().Single();

    /// <summary>Does one thing and says what.</summary>
    public string Act() => random.Next(100) switch
    {
        < 50 => GoOn(),
        < 80 => Press(1),
        < 84 => Press(2),
        < 86 => Escape(),
        < 93 => Click(random.NextSingle(), random.NextSingle()),
        < 95 => Wheel(),
        < 97 => Type(),
        < 98 => Resize(),
        < 99 => Minimise(),
        _ => "waits",
    };

    /// <summary>The buttons of the dialog in front or, without one, of the season selection.</summary>
    private Button[] Answers => _screen.All<Dialog>().LastOrDefault(dialog => dialog.IsShown) is { } dialog ? Buttons(dialog)
        : _menu.IsOpen ? []
        : Buttons(_menu.Seasons);

    /// <summary>Presses the first button of the application's dialogs, but answers no question of the story.</summary>
    public string Agree() => Buttons(_story.Modals) is [] && Answers is [var first, ..] ? Click(first) : "waits";

    /// <summary>Returns to the story and does what it waits for: answers, types, taps an object, or taps anywhere.</summary>
    private string GoOn()
    {
        if (Answers is { Length: > 0 } answers)
            return Click(answers[random.Next(answers.Length)]);
        if (_menu.IsOpen)
            return random.Next(2) == 0 ? Escape() : Press(1);
        if (Buttons(_story.Questions) is { Length: > 0 } options)
            return Click(options[random.Next(options.Length)]);
        if (_screen.All<TextField>().LastOrDefault(field => field.IsShown) is { } field)
        {
            field.Text = random.Next(4) == 0 ? "no" : "Ada";
            return Click(Buttons(field.Parent!.Parent!).LastOrDefault() ?? (Control)field);
        }
        var wanted = application.Player.Scene.Objects.Values.FirstOrDefault(placed => placed.ClickTarget is not null);
        if (wanted?.Transform.GetBounds() is { } bounds)
        {
            var place = application.Player.Scene.View.WorldToScreen(bounds.Centre);
            return Click(place.X / application.Window.Width, 1 - place.Y / application.Window.Height);
        }
        return Click(0.5f, 0.4f);
    }

    private string Press(int times)
    {
        var buttons = Buttons(_menu.IsOpen ? _menu : _screen);
        if (buttons is [])
            return "finds nothing to press";
        var button = buttons[random.Next(buttons.Length)];
        for (var i = 1; i < times; i++)
            Click(button);
        return Click(button);
    }

    private string Click(Control control)
    {
        var name = (control as Button)?.Caption?.Text ?? control.GetType().Name;
        return $"«{name}» {Click(control.Box.MidX / _screen.Box.Width, control.Box.MidY / _screen.Box.Height)}";
    }

    /// <summary>Clicks at a place given in parts of the window, from the upper left.</summary>
    private string Click(float x, float y)
    {
        Mouse.Click(x * application.Window.Width, y * application.Window.Height);
        return $"clicks at {x:0.00} {y:0.00}";
    }

    private static string Escape()
    {
        Keyboard.Press(SDL_Keycode.SDLK_ESCAPE);
        return "presses Escape";
    }

    private string Wheel()
    {
        SDL_Event e = default;
        e.wheel = new SDL_MouseWheelEvent { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, y = random.Next(-9, 10) };
        SDL_PushEvent(&e);
        return "turns the wheel";
    }

    private string Type()
    {
        Keyboard.Type(random.Next(3) switch { 0 => "Ж ё 日本語 👩‍🚀"u8, 1 => "<b>{0}"u8, _ => " "u8 });
        Keyboard.Press(random.Next(2) == 0 ? SDL_Keycode.SDLK_RETURN : SDL_Keycode.SDLK_SPACE);
        return "types";
    }

    private string Resize()
    {
        (int Width, int Height) size = random.Next(4) switch { 0 => (300, 600), 1 => (1280, 720), 2 => (700, 700), _ => (540, 960) };
        using var windows = SDL_GetWindows();
        if (windows is { Count: > 0 })
            SDL_SetWindowSize(windows[0], size.Width, size.Height);
        return $"makes the window {size.Width}×{size.Height}";
    }

    /// <summary>Minimises the window and restores it in the same frame.</summary>
    private static string Minimise()
    {
        foreach (var type in (SDL_EventType[])[SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED, SDL_EventType.SDL_EVENT_WINDOW_RESTORED])
        {
            SDL_Event e = default;
            e.window = new SDL_WindowEvent { type = type };
            SDL_PushEvent(&e);
        }
        return "minimises the window";
    }

    private static Button[] Buttons(Control place) => [.. place.All<Button>().Where(button => button.IsShown)];
}
