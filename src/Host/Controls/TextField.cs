/*
 * Edits and draws one line of text with a caret, a selection and text still being composed. Edit
 * takes typed text and then keys; typing, pasting and erasing all end in Replace, which filters,
 * limits and sets Text. The setter reports each change and moves the caret to the end. DrawContent
 * works out the sideways scroll, which IndexAt needs to turn a point into an index.
 */
using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>One line of text that the reader types.</summary>
public sealed class TextField : Control
{
    private const float Inset = 2.5f * Theme.Step;
    private static readonly TextStyle Style = Theme.Body with { Markup = false };
    private static readonly Surface Focused = Theme.Field with { Edge = Theme.Amber };
    private static readonly SKPaint CaretPaint = new() { Color = Theme.Amber };
    private static readonly SKPaint SelectionPaint = new() { Color = Theme.Amber.WithAlpha(0x50) };

    private readonly TextBlock _shown = new("", Style);
    private int _caret;
    /// <summary>
    /// The end of the selection that stays put while _caret moves; both are equal when nothing is
    /// selected.
    /// </summary>
    private int _anchor;
    /// <summary>
    /// Drawn in place of the selection but not part of Text, so Changed doesn't report it.
    /// </summary>
    private string _composing = "";
    private float _scrolled;
    private double _blink;

    public TextField()
    {
        MinHeight = Theme.Touch;
        TakesHits = true;
    }

    /// <summary>Called when the text changes, whether the reader or the program changes it.</summary>
    public Action<string>? Changed { get; set; }

    /// <summary>Called when the reader presses Enter.</summary>
    public Action? Submitted { get; set; }

    /// <summary>The most characters it takes; 0 for any number.</summary>
    public int Limit { get; set; }

    /// <summary>Whether a typed character is allowed; null allows all.</summary>
    public Func<char, bool>? Accepts { get; set; }

    public string Text
    {
        get;
        // Limit and Accepts aren't applied here, only in Replace.
        set
        {
            if (field == value)
                return;
            field = value;
            _caret = _anchor = value.Length;
            Changed?.Invoke(value);
        }
    } = "";

    protected internal override bool KeepsDrag => true;

    private bool HasFocus => Screen?.Focus == this;
    private bool Composes => HasFocus && _composing.Length > 0;
    private (int From, int To) Selection => (Math.Min(_caret, _anchor), Math.Max(_caret, _anchor));

    /// <summary>Selects the whole text, so that typing replaces it.</summary>
    public void SelectAll() => (_anchor, _caret) = (0, Text.Length);

    protected override SKSize MeasureContent(SKSize room) => new(float.IsFinite(room.Width) ? room.Width : 40 * Theme.Step, 0);

    protected override void Tick(Input input, float seconds) => _blink = HasFocus ? (_blink + seconds) % 1 : 0;

    protected override void DrawContent(SKCanvas canvas)
    {
        (HasFocus ? Focused : Theme.Field).Draw(canvas, Box);
        var inner = new Edges(Inset, 0).Shrink(Box);
        canvas.ClipRect(inner);

        var (from, to) = Selection;
        _shown.Text = Composes ? Text[..from] + _composing + Text[to..] : Text;
        var caret = Composes ? WidthBefore(from) + TextBlock.Measure(_composing, Style) : WidthBefore(_caret);

        // Scroll the line just far enough to keep the caret in view, and back when the text has become shorter.
        var least = Math.Max(0, caret - inner.Width + 2);
        // The lower bound brings in a caret beyond the right edge, and the upper one takes away
        // empty space after the text; 2 is the caret's width. With 200 units of room and text and
        // caret at 300, both are 102.
        _scrolled = Math.Clamp(_scrolled, least, Math.Max(least, _shown.Size.Width - inner.Width + 2));
        var left = inner.Left - _scrolled;
        var top = Box.MidY - _shown.Size.Height / 2;
        var bottom = top + _shown.Size.Height;
        if (Composes)
            canvas.DrawRect(new SKRect(left + WidthBefore(from), bottom - 4, left + caret, bottom - 2), CaretPaint);
        else if (HasFocus && from != to)
            canvas.DrawRect(new SKRect(left + WidthBefore(from), top, left + WidthBefore(to), bottom), SelectionPaint);
        _shown.Draw(canvas, left, top);
        if (HasFocus && _blink < 0.6)
            canvas.DrawRect(SKRect.Create(left + caret, top + 4, 2, _shown.Size.Height - 8), CaretPaint);
    }

    /// <summary>
    /// Sets both ends, which drops the selection; Drag then moves only the caret and so selects
    /// from here.
    /// </summary>
    protected internal override void Press(Vector2 point) => _caret = _anchor = IndexAt(point.X);

    protected internal override void Drag(Vector2 point) => _caret = IndexAt(point.X);

    protected internal override void Edit(Input input)
    {
        _composing = input.Composing;
        // Text goes in before the keys, so an Enter in the same input submits it too.
        if (input.Text.Length > 0)
            Replace(input.Text);
        foreach (var key in input.Keys)
            Press(key);
    }

    private void Press(KeyPress press)
    {
        // Restarts the blink, so the caret shows right after a key.
        _blink = 0;
        switch (press.Key)
        {
            case EditKey.Left: Move(_caret - StepBefore(_caret), press.Shift); break;
            case EditKey.Right: Move(_caret + StepAfter(_caret), press.Shift); break;
            case EditKey.Home or EditKey.Up: Move(0, press.Shift); break;
            case EditKey.End or EditKey.Down: Move(Text.Length, press.Shift); break;
            case EditKey.Backspace: Erase(_caret - StepBefore(_caret)); break;
            case EditKey.Delete: Erase(_caret + StepAfter(_caret)); break;
            case EditKey.SelectAll: SelectAll(); break;
            case EditKey.Copy: Copy(); break;
            case EditKey.Cut:
                Copy();
                // With nothing selected this leaves Text equal, and Changed isn't called.
                Replace("");
                break;
            case EditKey.Paste: Replace(Desktop.Clipboard); break;
            case EditKey.Enter: Submitted?.Invoke(); break;
        }
    }

    private void Move(int caret, bool selects)
    {
        _caret = caret;
        if (!selects)
            _anchor = caret;
    }

    private void Copy()
    {
        // Without a selection the clipboard keeps what it has.
        if (_caret != _anchor)
            Desktop.Clipboard = Text[Selection.From..Selection.To];
    }

    private void Erase(int other)
    {
        // With no selection, the anchor moves to the neighbouring index, so that Replace removes
        // just that character. At either end of the text the step is 0 and nothing goes.
        if (_caret == _anchor)
            _anchor = other;
        Replace("");
    }

    /// <summary>Puts typed text in place of the selection, without what the field doesn't take.</summary>
    private void Replace(string typed)
    {
        var (from, to) = Selection;
        // Line breaks are control characters, so pasted lines are joined into one. Accepts gets
        // each half of a surrogate pair by itself.
        var taken = string.Concat(typed.Where(c => !char.IsControl(c) && Accepts?.Invoke(c) != false));
        // Selected characters count as free: with a limit of 10, 10 characters and 3 of them
        // selected, 3 more fit.
        var room = Limit > 0 ? Math.Max(0, Limit - (Text.Length - (to - from))) : int.MaxValue;
        // A cut between the halves of a surrogate pair drops the first half too, so that no broken
        // character stays.
        if (taken.Length > room)
            taken = taken[..(room > 0 && char.IsHighSurrogate(taken[room - 1]) ? room - 1 : room)];
        Text = Text[..from] + taken + Text[to..];
        // Must follow the setter, which has put the caret at the end of the whole text.
        _caret = _anchor = from + taken.Length;
    }

    /// <summary>
    /// Steps over a surrogate pair as one, so the caret doesn't stop between its halves.
    /// </summary>
    private int StepBefore(int index) => index == 0 ? 0 : index > 1 && char.IsLowSurrogate(Text[index - 1]) ? 2 : 1;

    private int StepAfter(int index) => index == Text.Length ? 0 : char.IsHighSurrogate(Text[index]) && index + 1 < Text.Length ? 2 : 1;

    private float WidthBefore(int index) => TextBlock.Measure(Text.AsSpan(0, index), Style);

    private int IndexAt(float x)
    {
        // Undoes the inset and scroll of DrawContent, so x counts from the start of the text.
        x -= Box.Left + Inset - _scrolled;
        var index = 0;
        // Passes each character whose middle lies left of x, which gives the nearest gap. With
        // characters 10 wide, 14 gives index 1 and 16 gives 2.
        while (index < Text.Length && (WidthBefore(index) + WidthBefore(index + StepAfter(index))) / 2 < x)
            index += StepAfter(index);
        return index;
    }
}
