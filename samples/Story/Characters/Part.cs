using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>
/// A piece of a character that moves with a joint. With a net it can bend: each point may follow several joints or move by itself.
/// </summary>
internal sealed class Part(string slot, string name, string joint, Action<Sheet> draw)
{
    public string Slot => slot;
    public string Name => name;
    public string Joint => joint;
    public Action<Sheet> Draw => draw;

    /// <summary>The outfit that it belongs to; null for what is always there.</summary>
    public string? Outfit { get; private set; }

    public Net? Net { get; private set; }

    /// <summary>How strongly the joints pull on a point; the shares add up to one.</summary>
    public Func<SKPoint, IEnumerable<(string Joint, float Share)>>? Pull { get; private set; }

    /// <summary>Moves a point to its place in the part's other form.</summary>
    public Func<SKPoint, SKPoint>? Morph { get; private set; }

    public Part In(string outfit)
    {
        Outfit = outfit;
        return this;
    }

    /// <summary>Lets the part bend between joints.</summary>
    public Part Bend(Func<SKPoint, IEnumerable<(string Joint, float Share)>> pull, Net? net = null)
    {
        (Pull, Net) = (pull, net ?? Net);
        return this;
    }

    /// <summary>Lets the part hang from a chain of joints: points between two of them follow both.</summary>
    public Part Hang(params (string Joint, float Y)[] chain) => Bend(point =>
    {
        var next = Array.FindIndex(chain, link => link.Y > point.Y);
        if (next <= 0)
            return [(next == 0 ? chain[0].Joint : chain[^1].Joint, 1)];
        var share = (point.Y - chain[next - 1].Y) / (chain[next].Y - chain[next - 1].Y);
        share = share * share * (3 - 2 * share);
        return [(chain[next - 1].Joint, 1 - share), (chain[next].Joint, share)];
    });

    public Part Becomes(Func<SKPoint, SKPoint> morph, Net net)
    {
        (Morph, Net) = (morph, net);
        return this;
    }
}

/// <summary>The points at which a part can bend, in rows.</summary>
internal sealed record Net(SKPoint[] Points, int Columns)
{
    /// <summary>A net over a rectangle with cells of about the given size.</summary>
    public static Net Over(SKRect box, float cell = 56)
    {
        var (columns, rows) = ((int)MathF.Ceiling(box.Width / cell) + 1, (int)MathF.Ceiling(box.Height / cell) + 1);
        return Of(columns, rows, (x, y) => new(box.Left + box.Width * x, box.Top + box.Height * y));
    }

    /// <summary>A net of any form; the function gets shares from left to right and from top to bottom.</summary>
    public static Net Of(int columns, int rows, Func<float, float, SKPoint> place) => new(
        [
            .. from y in Enumerable.Range(0, rows)
            from x in Enumerable.Range(0, columns)
            select place(x / (columns - 1f), y / (rows - 1f))
        ], columns);

    /// <summary>Two triangles a cell, without the cells that show nothing.</summary>
    public IEnumerable<int> Triangles(Func<SKRect, bool> shows)
    {
        for (var i = 0; i + Columns + 1 < Points.Length; i++)
        {
            int[] cell = [i, i + 1, i + Columns + 1, i + Columns];
            if (i % Columns == Columns - 1)
                continue;
            var corners = Array.ConvertAll(cell, corner => Points[corner]);
            var box = new SKRect(corners.Min(p => p.X), corners.Min(p => p.Y), corners.Max(p => p.X), corners.Max(p => p.Y));
            if (!shows(box))
                continue;
            foreach (var corner in new[] { 0, 1, 2, 0, 2, 3 })
                yield return cell[corner];
        }
    }
}
