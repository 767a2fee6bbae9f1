using SkiaSharp;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>One reel: an endless strip of symbols that spins freely, or rolls to one of them and settles there.</summary>
internal sealed class Slot : Control
{
    /// <summary>The distance from one symbol to the next, and the size of a symbol, in widths of the reel.</summary>
    private const float Spacing = 0.8f, SymbolSize = 0.7f;

    /// <summary>The strip lies on a drum of paper over ribs; its radius is in widths too.</summary>
    private const float Radius = 1.4f;
    private const int RibsPerSymbol = 4;

    /// <summary>Seconds until the reel has reached the speed of one turn a second.</summary>
    private const float RunUp = 0.4f;

    /// <summary>Motion blur: in how many places between two frames the symbols of a fast reel are drawn.</summary>
    private const int MostTraces = 3;

    private static readonly SKSamplingOptions Sampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);
    private static readonly SKPaint Paper = new() { Color = new SKColor(0xFB, 0xEA, 0xCF) };
    private static readonly SKColor Dark = new(0x2A, 0x14, 0x18), Warm = Theme.Amber.WithAlpha(0x1C);
    private static readonly SKPaint Rib = new() { Color = new SKColor(0xB0, 0x7A, 0x50, 0x38) };
    private readonly SKRoundRect _window = new();
    private readonly SKPaint _ink = new();
    private readonly SKPaint _shade = new();
    private readonly CommandAnimator _timeline = new();
    private float _pace;
    private float _seen;

    public IReadOnlyList<Symbol> Symbols { get; set; } = [];

    /// <summary>How far the strip has turned, from 0 to 1 for once around. Symbol i of n is in the middle at i / n.</summary>
    public float Position { get; private set; }

    /// <summary>Turns a second while it spins freely.</summary>
    public float Speed { get; private set; }

    /// <summary>The symbol that it rolls to or rests on; −1 for none.</summary>
    public int TargetSymbol { get; private set; } = -1;

    /// <summary>The scale of the symbol in the middle.</summary>
    public float HighlightScale { get; private set; } = 1;

    public bool IsRolling => _timeline.RemainingTime > 0;

    public void Spin(float speed) => (Speed, TargetSymbol) = (speed, -1);

    /// <summary>Turns once around and on to the symbol, swings about it and comes to rest.</summary>
    public void RollTo(int symbol, Action onSet)
    {
        (Speed, TargetSymbol) = (0, symbol);
        var way = 1 + (float)symbol / Symbols.Count;
        _timeline.Reset();
        _timeline.AddLerp(null, 0, 1, k => Position = Fraction(way * k), Easing.EaseOutElastic);
        _timeline.AddLerp(null, 1, 0.2f, k => HighlightScale = 1 + 0.1f * k, Easing.EaseInQuad);
        _timeline.AddEvent(null, 1.2f, _ => onSet());
        _timeline.AddLerp(null, 1.2f, 0.4f, k => HighlightScale = 1.1f - 0.1f * k, Easing.EaseOutQuad);
    }

    /// <summary>Lets the symbol in the middle jump for joy; the progress of each jump runs from 0 to 1.</summary>
    public void Jump(float progress) => HighlightScale = 1 + 0.12f * MathF.Sin(MathF.PI * progress);

    /// <summary>Back to a standstill at the first symbol.</summary>
    public void Reset()
    {
        _timeline.Reset();
        (Position, Speed, _pace, TargetSymbol, HighlightScale) = (0, 0, 0, -1, 1);
    }

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void Tick(Input input, float seconds)
    {
        _timeline.Tick(seconds);
        // It is heavy, and takes a moment to come up to speed.
        _pace = Math.Min(Speed, _pace + seconds / RunUp);
        Position = Fraction(Position + _pace * seconds);
    }

    protected override void DrawContent(SKCanvas canvas)
    {
        _window.SetRect(Box, 12, 12);
        canvas.ClipRoundRect(_window, antialias: true);
        canvas.DrawRect(Box, Paper);
        canvas.Translate(Box.MidX, Box.MidY);

        var count = Symbols.Count;
        for (var i = 0; i < count * RibsPerSymbol; i++)
            if (OnDrum((float)i / (count * RibsPerSymbol), Position) is { Height: > 0 } place)
                canvas.DrawRect(-Box.Width / 2, place.Y, Box.Width, 2 * place.Height, Rib);

        var way = Fraction(Position - _seen + 0.5f) - 0.5f;
        var passed = MathF.Abs(way) * count;
        var traces = Math.Clamp((int)(passed * 8), 1, MostTraces);
        for (var trace = 0; trace < traces; trace++)
        {
            // Each is drawn over the ones before, and more transparent, so that all look equally strong.
            _ink.Color = SKColors.White.WithAlpha((byte)(255 / (trace + 1)));
            for (var i = 0; i < count; i++)
                DrawSymbol(canvas, i, _seen + way * (trace + 1) / traces, passed > 0.5f);
        }
        _seen = Position;

        _shade.Shader ??= SKShader.CreateLinearGradient(new SKPoint(0, -Box.Height / 2), new SKPoint(0, Box.Height / 2),
            [Dark.WithAlpha(0xEA), Dark.WithAlpha(0x6A), Warm, Warm.WithAlpha(0), Warm, Dark.WithAlpha(0x6A), Dark.WithAlpha(0xEA)],
            [0, 0.16f, 0.34f, 0.5f, 0.66f, 0.84f, 1], SKShaderTileMode.Clamp);
        canvas.DrawRect(-Box.Width / 2, -Box.Height / 2, Box.Width, Box.Height, _shade);
    }

    private void DrawSymbol(SKCanvas canvas, int symbol, float position, bool rushes)
    {
        var place = OnDrum((float)symbol / Symbols.Count, position);
        if (place.Height <= 0)
            return;
        var isMiddle = MathF.Abs(place.Y) < 0.3f * Spacing * Box.Width;
        var half = SymbolSize * Box.Width / 2 * (isMiddle ? HighlightScale : 1);
        canvas.DrawImage((rushes ? Symbols[symbol].Smear : Symbols[symbol].Picture).Image,
            new SKRect(-half, place.Y - half * place.Height, half, place.Y + half * place.Height), Sampling, _ink);
    }

    /// <summary>
    /// Where a point of the strip is seen on the drum: its distance below the middle, and the part of its height that the curve leaves.
    /// A height of 0 or less is behind the drum.
    /// </summary>
    private (float Y, float Height) OnDrum(float point, float position)
    {
        var down = -Spacing * Symbols.Count * (Fraction(point - position + 0.5f) - 0.5f);
        var (sin, cos) = MathF.SinCos(Math.Clamp(down / Radius, -MathF.PI / 2, MathF.PI / 2));
        return (sin * Radius * Box.Width, cos - 0.01f);
    }

    private static float Fraction(float x) => Math.Clamp(x - MathF.Floor(x), 0, 1);
}
