using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>Keys that edit text; everything else arrives as typed text.</summary>
public enum EditKey { Left, Right, Up, Down, Home, End, Backspace, Delete, Enter, SelectAll, Copy, Cut, Paste }

/// <summary>One key press that edits, with whether it extends the selection.</summary>
public readonly record struct KeyPress(EditKey Key, bool Shift = false);

/// <summary>What the reader did since the last frame. The window fills it; tests fill it by hand.</summary>
public sealed class Input
{
    private bool _back;

    /// <summary>The pointer in pixels, from the bottom left of the window.</summary>
    public Vector2 Pointer { get; set; }

    /// <summary>The primary button went down in this frame.</summary>
    public bool WentDown { get; set; }

    /// <summary>The primary button went up in this frame. A quick tap can go down and up in the same one.</summary>
    public bool WentUp { get; set; }

    /// <summary>Wheel notches in this frame, positive away from the reader.</summary>
    public float Wheel { get; set; }

    /// <summary>The space key went down in this frame.</summary>
    public bool Space { get; set; }

    /// <summary>Text typed in this frame, empty unless text entry is on.</summary>
    public string Text { get; set; } = "";

    /// <summary>Editing keys pressed in this frame, in order.</summary>
    public List<KeyPress> Keys { get; } = [];

    /// <summary>
    /// The text that an input method is still composing, as for Japanese. Until it is typed, editing keys belong to the input method.
    /// </summary>
    public string Composing { get; set; } = "";

    /// <summary>The text field that is typed in, in pixels from the upper left: input methods show their suggestions beside it.</summary>
    public SKRectI? TextEntry { get; set; }

    /// <summary>The reader asked to go back (Escape). Consumed by the first taker, so one press does one thing.</summary>
    public bool TakeBack()
    {
        var taken = _back;
        _back = false;
        return taken;
    }

    public void PressBack() => _back = true;

    /// <summary>Forgets this frame's events; the position stays.</summary>
    public void NextFrame()
    {
        WentDown = WentUp = Space = _back = false;
        Wheel = 0;
        Text = "";
        Keys.Clear();
    }
}
