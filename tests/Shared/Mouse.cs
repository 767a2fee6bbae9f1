using SDL;
using static SDL.SDL3;

namespace Storvane.Tests;

/// <summary>Clicks on the open window through the system's own events.</summary>
internal static class Mouse
{
    /// <summary>A click at a point counted from the upper left.</summary>
    public static unsafe void Click(float x, float y)
    {
        SDL_Event e = default;
        e.button = new SDL_MouseButtonEvent { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button = 1, x = x, y = y, down = true };
        SDL_PushEvent(&e);
        e.button.type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP;
        SDL_PushEvent(&e);
    }

    /// <summary>Moves the pointer without a button.</summary>
    public static unsafe void Move(float x, float y)
    {
        SDL_Event e = default;
        e.motion = new SDL_MouseMotionEvent { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = x, y = y };
        SDL_PushEvent(&e);
    }
}
