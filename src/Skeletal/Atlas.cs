using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>One image of an atlas. The player pairs it with a texture.</summary>
/// <param name="Name">The image's file name.</param>
/// <param name="Premultiplied">Its colours are already multiplied by their alpha.</param>
public sealed record AtlasPage(string Name, float Width, float Height, bool Premultiplied = false)
{
    // Pages are told apart as objects: two data sets may well have pages of equal names.
    public bool Equals(AtlasPage? other) => ReferenceEquals(this, other);

    public override int GetHashCode() => System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(this);
}

/// <summary>A picture within a page, possibly turned, with its empty edges cut away.</summary>
/// <param name="Page">The image that holds it.</param>
/// <param name="X">Left edge in the page, in pixels.</param>
/// <param name="Y">Top edge in the page, in pixels.</param>
/// <param name="Width">Of what was kept, before turning.</param>
/// <param name="Height">Of what was kept, before turning.</param>
/// <param name="Left">Pixels cut away at the left.</param>
/// <param name="Top">Pixels cut away at the top.</param>
/// <param name="FullWidth">Of the whole picture.</param>
/// <param name="FullHeight">Of the whole picture.</param>
/// <param name="Turn">Degrees counter-clockwise by which it is stored turned: 0, 90, 180 or 270.</param>
internal sealed record AtlasRegion(
    AtlasPage Page, float X, float Y, float Width, float Height, float Left, float Top, float FullWidth, float FullHeight, int Turn)
{
    public Vector2 FullSize => new(FullWidth, FullHeight);

    /// <summary>The kept part as shares of the whole picture, from the top left.</summary>
    public (Vector2 From, Vector2 To) Kept =>
        (new Vector2(Left, Top) / FullSize, new Vector2(Left + Width, Top + Height) / FullSize);

    /// <summary>The pixel of the page, from its top left, that shows a point of the whole picture.</summary>
    public Vector2 PagePixel(Vector2 share)
    {
        var (i, j) = (share.X * FullWidth - Left, share.Y * FullHeight - Top);
        return new Vector2(X, Y) + Turn switch
        {
            90 => new(j, Width - i),
            180 => new(Width - i, Height - j),
            270 => new(Height - j, i),
            _ => new Vector2(i, j)
        };
    }

    /// <summary>The same as a texture coordinate, v upwards.</summary>
    public Vector2 TexCoord(Vector2 share)
    {
        var pixel = PagePixel(share);
        return new(pixel.X / Page.Width, 1 - pixel.Y / Page.Height);
    }
}

/// <summary>Pictures packed into pages, found by name.</summary>
public sealed class Atlas
{
    private readonly Dictionary<string, AtlasRegion> _regions = [];

    internal Atlas(IReadOnlyList<AtlasPage> pages, IEnumerable<(string Name, AtlasRegion Region)> regions)
    {
        Pages = pages;
        foreach (var (name, region) in regions)
            _regions.TryAdd(name, region);
    }

    public IReadOnlyList<AtlasPage> Pages { get; }

    internal AtlasRegion? Find(string name) => _regions.GetValueOrDefault(name);
}
