using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// A text laid out in lines and kept, so that drawing it again costs next to nothing.
/// Lengths are in units of the canvas it is drawn on; (0, 0) is the upper left corner and y goes down.
/// </summary>
public sealed class TextBlock : IDisposable
{
    /// <summary>In font sizes; centres both capitals and kana in their line.</summary>
    private const float BaselineBelowMiddle = 0.365f;

    /// <summary>Held while the shared fonts, paints and characters are used: text is also drawn on pictures in the background.</summary>
    private static readonly Lock Shared = new();

    private static readonly SKPaint Paint = new() { IsAntialias = true };
    private static readonly SKPaint HaloPaint = new()
    {
        IsAntialias = true,
        Style = SKPaintStyle.StrokeAndFill,
        StrokeWidth = 3,
        StrokeJoin = SKStrokeJoin.Round,
        MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 3),
    };

    /// <summary>The text that is being laid out. The list is reused to spare memory.</summary>
    private static readonly List<Character> Characters = [];

    private readonly List<(SKColor? Color, SKTextBlob Glyphs)> _parts = [];
    private bool _changed = true;
    private SKSize _size;
    private float _unwrappedWidth;
    private int _lineCount;
    private bool _cutsWords;

    public TextBlock(string text, TextStyle style, float maxWidth = float.PositiveInfinity)
    {
        Text = text;
        Style = style;
        MaxWidth = maxWidth;
    }

    public string Text { get; set => Change(ref field, value); } = "";

    public TextStyle Style { get; set => Change(ref field, value); }

    /// <summary>Lines longer than this are broken; alignment is within it when it is finite.</summary>
    public float MaxWidth { get; set => Change(ref field, value); }

    /// <summary>The widest line and the height of all lines.</summary>
    public SKSize Size => LaidOut()._size;

    /// <summary>The width that the text would take without breaking lines to fit.</summary>
    public float UnwrappedWidth => LaidOut()._unwrappedWidth;

    public int LineCount => LaidOut()._lineCount;

    /// <summary>Whether a word is longer than a line and goes on in the next one.</summary>
    public bool CutsWords => LaidOut()._cutsWords;

    /// <summary>The width of a stretch of plain text on one line.</summary>
    public static float Measure(ReadOnlySpan<char> text, TextStyle style)
    {
        using var _ = Shared.EnterScope();
        var glyphs = Glyphs.For(style.Bold, style.Italic);
        var inJapanese = LineBreaks.HasJapanese(text);
        var width = 0f;
        foreach (var character in text.EnumerateRunes())
            width += glyphs.Find(character, inJapanese).Advance * style.Size;
        return width;
    }

    /// <summary>Draws with every colour multiplied by the tint, so that one value also fades the text.</summary>
    public void Draw(SKCanvas canvas, float x, float y, SKColorF tint)
    {
        using var _ = Shared.EnterScope();
        var parts = LaidOut()._parts;
        if (Style.Halo.Alpha > 0)
        {
            HaloPaint.Color = Style.Halo.WithAlpha((byte)(Style.Halo.Alpha * Math.Clamp(tint.Alpha, 0, 1)));
            foreach (var (_, glyphs) in parts)
                canvas.DrawText(glyphs, x, y, HaloPaint);
        }
        Paint.Style = Style.Weight > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        Paint.StrokeWidth = Style.Weight;
        foreach (var (color, glyphs) in parts)
        {
            Paint.ColorF = (color ?? Style.Color) * tint;
            canvas.DrawText(glyphs, x, y, Paint);
        }
    }

    public void Draw(SKCanvas canvas, float x, float y) => Draw(canvas, x, y, new SKColorF(1, 1, 1));

    public void Dispose()
    {
        foreach (var (_, glyphs) in _parts)
            glyphs.Dispose();
        _parts.Clear();
        _changed = true;
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        _changed = true;
    }

    private TextBlock LaidOut()
    {
        if (_changed)
        {
            Dispose();
            LayOut();
            _changed = false;
        }
        return this;
    }

    private void LayOut()
    {
        using var _ = Shared.EnterScope();
        Characters.Clear();
        TextMarkup.Read(Text, Style, Characters);
        var broken = Style.Align == TextAlign.Center ? TextLines.OfEqualLength(Characters, MaxWidth) : new TextLines(Characters, MaxWidth);
        _unwrappedWidth = broken.UnwrappedWidth;
        _cutsWords = broken.CutWords > 0;
        Place(broken.Lines);
    }

    private void Place(IReadOnlyList<TextLine> lines)
    {
        _lineCount = lines.Count;
        var widest = lines.Max(line => line.Width);
        var room = float.IsFinite(MaxWidth) ? MaxWidth : widest;
        var top = 0f;
        var byColor = new List<(SKColor? Color, SKTextBlobBuilder Builder)>();
        foreach (var line in lines)
        {
            var size = line.Start == line.End ? Style.Size : 0;
            for (var i = line.Start; i < line.End; i++)
                size = Math.Max(size, Characters[i].Look.Size);
            var x = Style.Align switch
            {
                TextAlign.Center => (room - line.Width) / 2,
                TextAlign.Right => room - line.Width,
                _ => 0,
            };
            PlaceLine(line, x, top + size * (Style.LineHeight / 2 + BaselineBelowMiddle), byColor);
            top += size * Style.LineHeight;
        }
        _size = new SKSize(widest, top);
        foreach (var (color, builder) in byColor)
        {
            if (builder.Build() is { } blob)
                _parts.Add((color, blob));
            builder.Dispose();
        }
    }

    private static void PlaceLine(TextLine line, float x, float baseline, List<(SKColor? Color, SKTextBlobBuilder Builder)> byColor)
    {
        for (var start = line.Start; start < line.End;)
        {
            var look = Characters[start].Look;
            var typeface = Characters[start].Glyph.Typeface;
            var end = start + 1;
            while (end < line.End && Characters[end].Look == look && Characters[end].Glyph.Typeface == typeface)
                end++;

            // Transparent text only keeps its place.
            var builder = look.Color is { Alpha: 0 } ? null : BuilderFor(look.Color, byColor);
            using var font = FontFor(typeface, look);
            var run = builder?.AllocateHorizontalRun(font, end - start, baseline);
            for (var i = start; i < end; i++)
            {
                if (run is not null)
                {
                    run.Glyphs[i - start] = Characters[i].Glyph.Id;
                    run.Positions[i - start] = x;
                }
                x += Characters[i].Advance;
            }
            start = end;
        }
    }

    private static SKTextBlobBuilder BuilderFor(SKColor? color, List<(SKColor? Color, SKTextBlobBuilder Builder)> byColor)
    {
        foreach (var (known, builder) in byColor)
            if (known == color)
                return builder;
        byColor.Add((color, new SKTextBlobBuilder()));
        return byColor[^1].Builder;
    }

    private static SKFont FontFor(SKTypeface typeface, CharacterLook look) => new(typeface, look.Size)
    {
        Subpixel = true,
        LinearMetrics = true,
        Hinting = SKFontHinting.None,
        Edging = SKFontEdging.Antialias,
        Embolden = look.Bold && !typeface.IsBold,
        SkewX = look.Italic && !typeface.IsItalic ? -0.2f : 0,
    };
}
