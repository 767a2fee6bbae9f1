using SkiaSharp;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// The pictures of one effect, side by side in rows. Each is drawn around its own middle, pointing right, since that is where
/// particles are heading.
/// </summary>
internal sealed class AtlasPage(int width, int height) : IDisposable
{
    /// <summary>Keeps neighbours from bleeding into each other where pictures are drawn smaller.</summary>
    private const int Gap = 4;

    private readonly Sheet sheet = new(width, height);
    private readonly Dictionary<string, SKRectI> places = [];
    private int x = Gap, y = Gap, rowHeight;

    public AtlasPage Add(string name, int width, int height, Action<Sheet> draw)
    {
        if (x + width + Gap > sheet.Width)
            (x, y, rowHeight) = (Gap, y + rowHeight + Gap, 0);
        if (x + width + Gap > sheet.Width || y + height + Gap > sheet.Height)
            throw new InvalidOperationException($"The page has no room for '{name}'.");

        var place = SKRectI.Create(x, y, width, height);
        sheet.Canvas.Save();
        sheet.Canvas.ClipRect(place);
        sheet.Canvas.Translate(place.MidX, place.MidY);
        draw(sheet);
        sheet.Canvas.Restore();
        places.Add(name, place);
        (x, rowHeight) = (x + width + Gap, Math.Max(rowHeight, height));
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
        frames = places.ToDictionary(place => place.Key, place => new AtlasData.Frame
        {
            frame = new()
            {
                x = (float)place.Value.Left / sheet.Width,
                y = 1 - (float)place.Value.Bottom / sheet.Height,
                w = (float)place.Value.Width / sheet.Width,
                h = (float)place.Value.Height / sheet.Height,
            },
            spriteSourceSize = new() { w = place.Value.Width, h = place.Value.Height },
            pivot = new() { x = 0.5f, y = 0.5f },
        }),
        meta = new() { image = image },
    };

    public byte[] Encode()
    {
        using var picture = sheet.Snapshot();
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public void Dispose() => sheet.Dispose();
}
