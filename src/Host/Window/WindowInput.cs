using System.Numerics;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Storvane.Host;

/// <summary>Turns a window's pointer, key and text events into the frame's <see cref="Input"/>.</summary>
internal sealed unsafe class WindowInput
{
    private readonly SDL_Window* _window;
    private readonly Input _input;
    private SKRectI? _textEntry;
    private Vector2? _nextPointer;

    public WindowInput(SDL_Window* window, Input input)
    {
        _window = window;
        _input = input;
    }

    /// <summary>Call before a frame's events are read.</summary>
    public void BeginFrame()
    {
        _input.Pointer = _nextPointer ?? _input.Pointer;
        _nextPointer = null;
    }

    public void Read(in SDL_Event e, int windowHeight)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                MoveTo(ToPixels(e.motion.x, e.motion.y, windowHeight));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == SDL_BUTTON_LEFT:
                _input.Pointer = ToPixels(e.button.x, e.button.y, windowHeight);
                _input.WentDown = true;
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == SDL_BUTTON_LEFT:
                MoveTo(ToPixels(e.button.x, e.button.y, windowHeight));
                _input.WentUp = true;
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                _input.Wheel += e.wheel.y;
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                _input.Text += e.text.GetText();
                _input.Composing = "";
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                _input.Composing = e.edit.GetText() ?? "";
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                _input.Composing = "";
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when _input.Composing.Length == 0:
                Press(e.key);
                break;
        }
    }

    /// <summary>Turns the system's text input on and off as text fields ask, and tells it where to show its suggestions.</summary>
    public void FollowTextEntry()
    {
        if (_textEntry == _input.TextEntry)
            return;
        _textEntry = _input.TextEntry;
        if (_textEntry is not { } place)
        {
            SDL_StopTextInput(_window);
            _input.Composing = "";
            return;
        }
        var density = SDL_GetWindowPixelDensity(_window);
        var area = new SDL_Rect
        {
            x = (int)(place.Left / density),
            y = (int)(place.Top / density),
            w = (int)(place.Width / density),
            h = (int)(place.Height / density),
        };
        SDL_SetTextInputArea(_window, &area, 0);
        SDL_StartTextInput(_window);
    }

    /// <summary>A press counts where it was made: if the pointer moves on in the same frame, that shows in the next one.</summary>
    private void MoveTo(Vector2 place)
    {
        if (_input.WentDown)
            _nextPointer = place;
        else
            _input.Pointer = place;
    }

    private void Press(in SDL_KeyboardEvent e)
    {
        var withControl = (e.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0;
        if (e.key is SDL_Keycode.SDLK_ESCAPE or SDL_Keycode.SDLK_AC_BACK && !e.repeat)
            _input.PressBack();
        else if (e.key == SDL_Keycode.SDLK_SPACE && !e.repeat)
            _input.Space = true;
        else if (EditKeyOf(e.key, withControl) is { } key && !(key == EditKey.Enter && e.repeat))
            _input.Keys.Add(new KeyPress(key, (e.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0));
    }

    private static EditKey? EditKeyOf(SDL_Keycode key, bool withControl) => key switch
    {
        SDL_Keycode.SDLK_LEFT => EditKey.Left,
        SDL_Keycode.SDLK_RIGHT => EditKey.Right,
        SDL_Keycode.SDLK_UP => EditKey.Up,
        SDL_Keycode.SDLK_DOWN => EditKey.Down,
        SDL_Keycode.SDLK_HOME => EditKey.Home,
        SDL_Keycode.SDLK_END => EditKey.End,
        SDL_Keycode.SDLK_BACKSPACE => EditKey.Backspace,
        SDL_Keycode.SDLK_DELETE => EditKey.Delete,
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => EditKey.Enter,
        SDL_Keycode.SDLK_A when withControl => EditKey.SelectAll,
        SDL_Keycode.SDLK_C when withControl => EditKey.Copy,
        SDL_Keycode.SDLK_X when withControl => EditKey.Cut,
        SDL_Keycode.SDLK_V when withControl => EditKey.Paste,
        _ => null
    };

    private Vector2 ToPixels(float x, float y, int windowHeight)
    {
        var density = SDL_GetWindowPixelDensity(_window);
        return new Vector2(x * density, windowHeight - 1 - y * density);
    }
}
