using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>A layout with fixed places in the middle of the screen. Narrow windows shrink it, but it stays on the counter.</summary>
internal abstract class Stage : Overlay
{
    private const float FullWidth = 720;

    protected Stage() => (Width, Horizontal) = (FullWidth, Align.Center);

    protected override void PlaceChildren(SKRect room)
    {
        var scale = Math.Min(1, Parent!.Box.Width / FullWidth);
        (Scale, Offset) = (new Vector2(scale), new Vector2(0, (1 - scale) * (CabinetArt.Counter - room.MidY)));
        base.PlaceChildren(room);
    }

    /// <summary>Places a control with its middle at a point.</summary>
    protected static T Place<T>(T control, float x, float y, float width, float height) where T : Control
    {
        (control.Horizontal, control.Vertical) = (Align.Start, Align.Start);
        (control.Width, control.Height) = (width, height);
        control.Margin = new Edges(x - width / 2, y - height / 2, 0, 0);
        return control;
    }
}

/// <summary>The picture of the machine, in its place on the stage.</summary>
internal sealed class Machine : Stage
{
    public Machine(Texture picture) => Add(Place(new Image { Texture = picture }, 360, 610, 880, 840));
}
