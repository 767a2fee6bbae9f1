using SkiaSharp;

namespace Storvane.Host;

/// <summary>A list of rows of one height that has controls only for the rows in view.</summary>
public sealed class ScrollList<TRow>(float rowHeight, Func<TRow> make, Action<TRow, int> fill) : Scroller where TRow : Control
{
    private readonly List<int> _indexes = [];

    /// <summary>Where the space above each row begins, and where the last row ends.</summary>
    private float[] _edges = [0];

    /// <summary>How many rows the list has.</summary>
    public int Count { get; private set; }

    /// <summary>The space between a row and the one before it.</summary>
    public Func<int, float>? SpaceAbove { get; init; }

    /// <summary>Takes a new number of rows and fills those in view again.</summary>
    public void Load(int count)
    {
        Count = count;
        _edges = new float[count + 1];
        for (var index = 0; index < count; index++)
            _edges[index + 1] = _edges[index] + (SpaceAbove?.Invoke(index) ?? 0) + rowHeight;
        Clear();
        _indexes.Clear();
    }

    protected override SKSize MeasureChildren(SKSize room) => new(room.Width, Math.Min(_edges[^1], room.Height));

    protected override void PlaceChildren(SKRect room)
    {
        Settle(_edges[^1], room.Height);
        var found = Array.BinarySearch(_edges, Position);
        var first = found >= 0 ? found : ~found - 1;
        var inView = (int)MathF.Ceiling(room.Height / rowHeight) + 1;
        while (_indexes.Count < inView)
        {
            Add(make());
            _indexes.Add(-1);
        }
        // A row keeps its control while it is in view, so nothing is filled again by scrolling a little.
        for (var index = first; index < first + _indexes.Count; index++)
        {
            var slot = index % _indexes.Count;
            var row = Children[slot];
            row.Visible = index < Count;
            if (!row.Visible)
                continue;
            if (_indexes[slot] != index)
            {
                fill((TRow)row, index);
                _indexes[slot] = index;
            }
            var place = SKRect.Create(room.Left, room.Top + _edges[index + 1] - rowHeight - Position, room.Width, rowHeight);
            row.Measure(place.Size);
            row.Place(place);
        }
    }
}
