using SkiaSharp;
using Storvane.Player;

namespace Storvane.Studio;

/// <summary>
/// The pictures of one effect, side by side in rows. Each is drawn around its own middle, pointing right, since that is where
/// particles are heading.
/// </summary>
public sealed class AtlasPage(int width, int height) : IDisposable
{
    /// <summary>Keeps neighbours from bleeding into each other where pictures are drawn smaller.</summary>
    private const int Gap = 4;

    private readonly Sheet _sheet = new(width, height);
    private readonly Dictionary<string, SKRectI> _places = [];
    private int _x = Gap, _y = Gap, _rowHeight;

    public AtlasPage Add(string name, int width, int height, Action<Sheet> draw)
    {
        if (_x + width + Gap > _sheet.Width)
            (_x, _y, _rowHeight) = (Gap, _y + _rowHeight + Gap, 0);
        if (_x + width + Gap > _sheet.Width || _y + height + Gap > _sheet.Height)
            throw new InvalidOperationException($"The page has no room for '{name}'.");

        var place = SKRectI.Create(_x, _y, width, height);
        _sheet.Canvas.Save();
        _sheet.Canvas.ClipRect(place);
        _sheet.Canvas.Translate(place.MidX, place.MidY);
        draw(_sheet);
        _sheet.Canvas.Restore();
        _places.Add(name, place);
        (_x, _rowHeight) = (_x + width + Gap, Math.Max(_rowHeight, height));
        return this;
    }

    /// <summary>An animation; <paramref name="draw"/> gets the share of it that has passed.</summary>
    public AtlasPage AddAnimation(string name, int frames, int width, int height, Action<Sheet, float> draw)
    {
        for (var i = 0; i < frames; i++)
            Add($"mc_{name}_{i:00}", width, height, sheet => draw(sheet, (float)i / frames));
        return this;
    }

    public AtlasData Describe(string image) => new()
    {
        frames = _places.ToDictionary(place => place.Key, place => new AtlasData.Frame
        {
            frame = new()
            {
                x = (float)place.Value.Left / _sheet.Width,
                y = 1 - (float)place.Value.Bottom / _sheet.Height,
                w = (float)place.Value.Width / _sheet.Width,
                h = (float)place.Value.Height / _sheet.Height,
            },
            spriteSourceSize = new() { w = place.Value.Width, h = place.Value.Height },
            pivot = new() { x = 0.5f, y = 0.5f },
        }),
        meta = new() { image = image },
    };

    public SKImage Snapshot() => _sheet.Snapshot();

    public byte[] Encode()
    {
        using var picture = Snapshot();
        return picture.ToPng();
    }

    public void Dispose() => _sheet.Dispose();
}
