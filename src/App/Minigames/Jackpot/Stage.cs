using System.Numerics;
using Storvane.Host;

namespace Storvane.App;

/// <summary>What is laid out by hand in the middle of the screen. Windows that are narrower than it shrink it.</summary>
internal abstract class Stage : Overlay
{
    private const float FullWidth = 720;

    protected Stage() => (Width, Horizontal) = (FullWidth, Align.Center);

    protected override void Tick(Input input, float seconds)
    {
        if (Screen is { Box.Width: > 0 and var room })
            Scale = new Vector2(Math.Min(1, room / FullWidth));
        base.Tick(input, seconds);
    }

    /// <summary>Puts a control around a point.</summary>
    protected static T Place<T>(T control, float x, float y, float width, float height) where T : Control
    {
        (control.Horizontal, control.Vertical) = (Align.Start, Align.Start);
        (control.Width, control.Height) = (width, height);
        control.Margin = new Edges(x - width / 2, y - height / 2, 0, 0);
        return control;
    }
}
