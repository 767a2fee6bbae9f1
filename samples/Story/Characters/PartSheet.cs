using SkiaSharp;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>A part's picture: where it was cut out of the drawing, and where it lies on the page.</summary>
internal sealed record PartPicture(Part Part, SKRectI Cut, SKPointI Place, Net? Net, int[] Triangles);

/// <summary>Draws the parts of one outfit and packs them on one page.</summary>
internal sealed class PartSheet : IDisposable
{
    private const int MostWidth = 2048, Gap = 4;

    private PartSheet(IReadOnlyList<PartPicture> pictures, SKImage page) => (Pictures, Page) = (pictures, page);

    public IReadOnlyList<PartPicture> Pictures { get; }
    public SKImage Page { get; }

    public static PartSheet Draw(Figure figure, IEnumerable<Part> parts)
    {
        var cuts = parts.AsParallel().AsOrdered().Select(part => Cut(figure, part)).ToArray();
        var pictures = new List<PartPicture>();
        foreach (var cut in cuts.OrderByDescending(cut => cut.Box.Height))
        {
            // As far up as the parts above leave room, at the page's edge or beside another part.
            var place = pictures.Select(other => other.Place.X + other.Cut.Width + Gap).Prepend(Gap)
                .Where(x => x + cut.Box.Width + Gap <= MostWidth)
                .Select(x => new SKPointI(x, Below(x, x + cut.Box.Width)))
                .MinBy(place => place.Y);
            pictures.Add(new(cut.Part, cut.Box, place, cut.Net, cut.Triangles));
        }

        // An odd side would give the half-size copy jagged edges.
        var (width, height) = (pictures.Max(picture => picture.Place.X + picture.Cut.Width) + Gap, Below(0, MostWidth));
        using var page = new Sheet(width + width % 2, height + height % 2);
        foreach (var picture in pictures)
        {
            using var image = cuts.First(cut => cut.Part == picture.Part).Image;
            page.Canvas.DrawImage(image, picture.Place.X, picture.Place.Y, new SKSamplingOptions());
        }
        return new PartSheet([.. parts.Select(part => pictures.Find(picture => picture.Part == part)!)], page.Snapshot());

        int Below(int left, int right) =>
            Gap + pictures.Where(other => other.Place.X < right + Gap && left < other.Place.X + other.Cut.Width + Gap)
                .Max(other => (int?)other.Place.Y + other.Cut.Height) ?? Gap;
    }

    public void Save(string path) => SafeFile.Write(path, Page.ToPng());

    public void Dispose() => Page.Dispose();

    private static (Part Part, SKRectI Box, SKImage Image, Net? Net, int[] Triangles) Cut(Figure figure, Part part)
    {
        using var sheet = new Sheet(figure.Width, figure.Height);
        part.Draw(sheet);
        using var whole = sheet.Snapshot();
        using var pixels = whole.PeekPixels();
        var box = Drawn(pixels, new SKRectI(0, 0, figure.Width, figure.Height));
        if (box.IsEmpty)
            throw new InvalidOperationException($"{figure.Name} has an empty part, '{part.Name}'");

        var net = part.Net ?? (part.Pull is null ? null : Net.Over(box));
        var triangles = net?.Triangles(cell => !Drawn(pixels, SKRectI.Intersect(SKRectI.Ceiling(cell, true), box)).IsEmpty).ToArray() ?? [];
        return (part, box, whole.Subset(box), net, triangles);
    }

    /// <summary>The box of what isn't transparent.</summary>
    private static SKRectI Drawn(SKPixmap pixels, SKRectI within)
    {
        var rows = pixels.GetPixelSpan<uint>();
        var box = SKRectI.Empty;
        for (var y = within.Top; y < within.Bottom; y++)
        {
            var row = rows.Slice(y * pixels.Width + within.Left, within.Width);
            var first = row.IndexOfAnyExcept(0u);
            if (first < 0)
                continue;
            var line = new SKRectI(within.Left + first, y, within.Left + row.LastIndexOfAnyExcept(0u) + 1, y + 1);
            box = box.IsEmpty ? line : SKRectI.Union(box, line);
        }
        return box;
    }
}
