using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Storvane.Tests;

/// <summary>Types into the open window through the system's own events. Texts must be literals, which stay where they are.</summary>
internal static unsafe class Keyboard
{
    /// <param name="held">As the system repeats it.</param>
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

    /// <summary>What an input method shows before it types.</summary>
    public static void Compose(ReadOnlySpan<byte> text)
    {
        SDL_Event e = default;
        e.edit = new SDL_TextEditingEvent { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = Pointer(text) };
        SDL_PushEvent(&e);
    }

    private static byte* Pointer(ReadOnlySpan<byte> text) => (byte*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(text));
}
