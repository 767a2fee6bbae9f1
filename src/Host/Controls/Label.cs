using SkiaSharp;

namespace Storvane.Host;

/// <summary>A text that wraps to its room, or shrinks to fit it and ends in dots when it is still too long.</summary>
public sealed class Label : Control
{
    private readonly TextBlock _block;
    private (string Text, TextStyle Style, float? MinSize, float Overhang, bool Wraps, SKSize Room) _fitted;

    public Label(string text, TextStyle style)
    {
        _block = new TextBlock(text, style);
        Text = text;
        Style = style;
    }

    public string Text { get; set; }
    public TextStyle Style { get; set; }
    public bool Wraps { get; set; } = true;

    /// <summary>The smallest size it may shrink to when the text is too long for its room.</summary>
    public float? MinSize { get; set; }

    /// <summary>How much wider than its room the text may get before it is cut.</summary>
    internal float Overhang { get; set; }

    /// <summary>Whether the text is too long even at its smallest size, and ends in dots.</summary>
    public bool IsCut { get; private set; }

    public SKColorF Tint { get; set; } = new(1, 1, 1);

    /// <summary>The width that the text would take on one line at its full size.</summary>
    public float UnwrappedWidth
    {
        get
        {
            using var line = new TextBlock(Text, Style);
            return line.UnwrappedWidth;
        }
    }

    protected override SKSize MeasureContent(SKSize room)
    {
        var wanted = (Text, Style, MinSize, Overhang, Wraps, room);
        if (wanted != _fitted)
        {
            Fit(room);
            _fitted = wanted;
        }
        return _block.Size;
    }

    protected override void DrawContent(SKCanvas canvas)
    {
        var spare = Box.Width - (float.IsFinite(_block.MaxWidth) ? _block.MaxWidth : _block.Size.Width);
        var shift = Style.Align switch { TextAlign.Center => spare / 2, TextAlign.Right => spare, _ => 0 };
        _block.Draw(canvas, Box.Left + shift, Box.Top, Tint);
    }

    private void Fit(SKSize room)
    {
        _block.Text = Text;
        _block.Style = Style;
        _block.MaxWidth = Wraps ? room.Width : float.PositiveInfinity;
        IsCut = false;
        if (MinSize is not { } min)
            return;
        for (var size = Style.Size; size > min && (_block.Size.Width > room.Width || _block.Size.Height > room.Height || _block.CutsWords);)
        {
            size = Math.Max(min, size - 1);
            _block.Style = Style with { Size = size };
        }
        IsCut = !Wraps && _block.Size.Width > room.Width + Overhang;
        if (IsCut)
            Cut(room.Width + Overhang);
    }

    private void Cut(float width)
    {
        for (var length = (int)(Text.Length * width / _block.Size.Width); length > 0 && _block.Size.Width > width; length--)
            _block.Text = Text[..(char.IsHighSurrogate(Text[length - 1]) ? length - 1 : length)].TrimEnd() + "…";
    }
}
