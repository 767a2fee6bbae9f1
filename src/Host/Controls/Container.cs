using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>A control with others in it, the first one lowest, and perhaps a surface behind them.</summary>
public abstract class Container : Control
{
    private readonly List<Control> _children = [];

    public IReadOnlyList<Control> Children => _children;
    public Edges Padding { get; set; }
    public Surface? Background { get; set; }

    /// <summary>Of the background alone.</summary>
    public float BackgroundOpacity { get; set; } = 1;

    /// <summary>Hides what lies outside its box.</summary>
    public bool Clips { get; set; }

    /// <summary>The same as <see cref="Children"/>, for going through them each frame without allocating.</summary>
    private protected List<Control> Items => _children;

    public void Add(Control child) => Insert(_children.Count, child);

    public void Insert(int index, Control child)
    {
        (child.Parent as Container)?.Remove(child);
        (child.Parent, child.Leaves) = (this, false);
        child.Appear();
        _children.Insert(Math.Min(index, _children.Count), child);
    }

    public void Add(params ReadOnlySpan<Control> children)
    {
        foreach (var child in children)
            Add(child);
    }

    public void Remove(Control child)
    {
        if (_children.Remove(child))
            child.Parent = null;
    }

    public void Clear()
    {
        foreach (var child in _children)
            child.Parent = null;
        _children.Clear();
    }

    /// <summary>Where its background is, and where it takes taps.</summary>
    private protected virtual SKRect BackgroundBox => Box;

    internal sealed override bool Contains(Vector2 point) => BackgroundBox.Contains(point.X, point.Y);

    protected sealed override SKSize MeasureContent(SKSize room)
    {
        var size = MeasureChildren(Padding.Shrink(room));
        return new SKSize(size.Width + Padding.Across, size.Height + Padding.Down);
    }

    protected sealed override void PlaceContent(SKRect box) => PlaceChildren(Padding.Shrink(box));

    protected abstract SKSize MeasureChildren(SKSize room);

    protected abstract void PlaceChildren(SKRect room);

    protected override void DrawContent(SKCanvas canvas)
    {
        Background?.Draw(canvas, BackgroundBox, BackgroundOpacity);
        if (Clips)
            canvas.ClipRect(Box);
        foreach (var child in _children)
            child.Draw(canvas);
    }

    protected override void Tick(Input input, float seconds)
    {
        // By index, because a click may add or remove children meanwhile.
        for (var i = 0; i < _children.Count; i++)
            _children[i].Advance(input, seconds);
        for (var i = _children.Count - 1; i >= 0; i--)
            if (_children[i] is { Leaves: true, IsGone: true } gone)
                gone.TakeOff();
    }

    /// <summary>Asks the uppermost children first, as they are what the reader sees in front.</summary>
    protected internal override bool GoBack()
    {
        for (var i = _children.Count - 1; i >= 0; i--)
            if (_children[i].Visible && _children[i].GoBack())
                return true;
        return false;
    }

    protected internal override Control? HitContent(Vector2 point)
    {
        if (Clips && !Contains(point))
            return null;
        for (var i = _children.Count - 1; i >= 0; i--)
            if (_children[i].Hit(point) is { } hit)
                return hit;
        return null;
    }
}
