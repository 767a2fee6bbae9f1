using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Storvane.Tests;

/// <summary>Types into the open window through the system's own events, which point to their texts: these must be literals.</summary>
internal static unsafe class Keyboard
{
    /// <param name="held">Whether this is a repetition, because the key is held down.</param>
    public static void Press(SDL_Keycode key, bool held = false)
    {
        SDL_Event e = default;
        e.key = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = key, down = true, repeat = held };
        SDL_PushEvent(&e);
    }

    public static void Type(ReadOnlySpan<byte> text)
    {
        SDL_Event e = default;
        e.text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = Pointer(text) };
        SDL_PushEvent(&e);
    }

    /// <summary>Shows what an input method is still composing.</summary>
    public static void Compose(ReadOnlySpan<byte> text)
    {
        SDL_Event e = default;
        e.edit = new SDL_TextEditingEvent { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = Pointer(text) };
        SDL_PushEvent(&e);
    }

    private static byte* Pointer(ReadOnlySpan<byte> text) => (byte*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(text));
}
