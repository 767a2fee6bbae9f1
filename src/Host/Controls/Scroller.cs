/*
 * Keeps a scroll position that wheel, drag, fling and bar move, while derived classes lay out the
 * content. Their layout passes the lengths to Settle, which clamps Position; input between layouts
 * may push it beyond the ends. Drag adds up the distance, and Tick turns it into a speed that
 * carries on after Release.
 */
using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>Shows a part of something longer, and scrolls by wheel, drag, fling and a bar.</summary>
public abstract class Scroller : Container
{
    internal const float Notch = 12 * Theme.Step;
    private const float BarRoom = 4 * Theme.Step;
    private const float BarWidth = 0.75f * Theme.Step;
    private const float ShortestThumb = Theme.Touch;

    private static readonly Surface Thumb = new(Theme.Mist.WithAlpha(0x90), BarWidth);

    private float _speed;
    private float _dragged;
    private float _last;
    private bool _held;
    private bool _byBar;

    protected Scroller()
    {
        Clips = true;
        TakesHits = true;
    }

    /// <summary>How far the view lies from the content's top. A value beyond the ends is corrected in the next layout.</summary>
    public float Position { get; set; }

    public float ContentLength { get; private set; }

    public float ViewLength { get; private set; }

    internal bool CanScroll => ContentLength > ViewLength + 0.5f;

    private float Farthest => Math.Max(0, ContentLength - ViewLength);

    public void ScrollToEnd() => Position = float.PositiveInfinity;

    internal void Scroll(float distance)
    {
        _speed = 0;
        Position += distance;
    }

    /// <summary>Sets the lengths of this frame and corrects a position beyond the ends.</summary>
    protected void Settle(float contentLength, float viewLength)
    {
        ContentLength = contentLength;
        ViewLength = viewLength;
        Position = Math.Clamp(Position, 0, Farthest);
    }

    protected override void Tick(Input input, float seconds)
    {
        // Each tick averages the old speed with the newest: 30 units in 0.1 s after rest give 150,
        // not 300. Holding still halves it each tick, so a pause before release weakens the fling.
        if (_held && seconds > 0)
        {
            _speed = _byBar ? 0 : float.Lerp(_speed, _dragged / seconds, 0.5f);
            _dragged = 0;
        }
        else if (_speed != 0)
        {
            Position += _speed * seconds;
            _speed = Math.Abs(_speed) < Theme.Step ? 0 : _speed * MathF.Exp(-4 * seconds);
        }
        base.Tick(input, seconds);
    }

    protected override void DrawContent(SKCanvas canvas)
    {
        base.DrawContent(canvas);
        // CanScroll also ensures that Farthest isn't zero in the division below.
        if (CanScroll)
            Thumb.Draw(canvas, SKRect.Create(Box.Right - BarWidth - 2, Box.Top + ThumbRoom * Position / Farthest, BarWidth, ThumbLength));
    }

    protected internal override void Press(Vector2 point)
    {
        _held = true;
        _byBar = CanScroll && point.X > Box.Right - BarRoom;
        _last = point.Y;
        _speed = _dragged = 0;
    }

    protected internal override void Drag(Vector2 point)
    {
        var moved = _last - point.Y;
        _last = point.Y;
        // The thumb's travel is scaled to the content's, with the sign turned. For content of 1000
        // in a view of 200, the thumb is 72 long and has 128 to travel, so 10 down adds 10 * 800 /
        // 128 = 62.5.
        if (_byBar)
            moved *= -Farthest / Math.Max(1, ThumbRoom);
        Position += moved;
        _dragged += moved;
    }

    protected internal override void Release(bool tapped) => _held = false;

    private float ThumbLength => Math.Max(Math.Min(ShortestThumb, ViewLength), ViewLength * ViewLength / ContentLength);

    private float ThumbRoom => ViewLength - ThumbLength;
}
