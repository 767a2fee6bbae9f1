using SkiaSharp;

namespace Storvane.Host;

/// <summary>Puts its children over one another, each where its own alignment says.</summary>
public class Overlay : Container
{
    protected override SKSize MeasureChildren(SKSize room)
    {
        var size = new SKSize();
        foreach (var child in Items)
        {
            if (!child.TakesRoom)
                continue;
            var wanted = child.Measure(room);
            size = new SKSize(Math.Max(size.Width, wanted.Width), Math.Max(size.Height, wanted.Height));
        }
        return size;
    }

    protected override void PlaceChildren(SKRect room)
    {
        foreach (var child in Items)
            if (child.TakesRoom)
                child.Place(room);
    }
}
