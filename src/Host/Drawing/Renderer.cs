using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>Paints a part of the world from far to near, and equal depths in tree order.</summary>
public sealed class Renderer
{
    private readonly List<Item> _items = [];
    private readonly HashSet<Drawable> _broken = [];

    /// <summary>
    /// Draws the object and all below it over what the canvas holds. Inactive objects are left out, but inactive parents of the whole don't
    /// matter.
    /// </summary>
    public void Draw(WorldObject subtree, in Camera camera, SKCanvas canvas)
    {
        _items.Clear();
        Collect(subtree, (subtree.Parent?.WorldMatrix ?? Matrix3x2.Identity) * camera.ToCanvas, subtree.Parent?.WorldDepth ?? 0);
        _items.Sort(FarToNear);

        var before = canvas.TotalMatrix;
        foreach (var item in _items)
        {
            canvas.SetMatrix(item.Matrix.ToSkia());
            Draw(item.Drawable, canvas);
        }
        canvas.SetMatrix(before);
        _items.Clear();
    }

    /// <summary>Draws into a texture of its own, cleared first.</summary>
    public void Draw(WorldObject subtree, Vector2 centre, float halfHeight, RenderTarget target, SKColor clear = default)
    {
        var canvas = target.BeginDrawing();
        canvas.Clear(clear);
        Draw(subtree, new Camera(centre, halfHeight, target.Width, target.Height), canvas);
    }

    private void Collect(WorldObject node, in Matrix3x2 parent, float depth)
    {
        if (!node.Active)
            return;
        var matrix = node.LocalMatrix * parent;
        depth += node.Position.Z;
        if (node.Drawable is { } drawable)
            _items.Add(new Item(drawable, matrix, depth, _items.Count));
        var children = node.Children;
        for (var i = 0; i < children.Count; i++)
            Collect(children[i], matrix, depth);
    }

    private static int FarToNear(Item a, Item b) => a.Depth != b.Depth ? b.Depth.CompareTo(a.Depth) : a.Order.CompareTo(b.Order);

    private void Draw(Drawable drawable, SKCanvas canvas)
    {
        try
        {
            drawable.Draw(canvas);
        }
        catch (Exception error) when (_broken.Add(drawable))
        {
            Log.Error("An object can't be drawn", error);
        }
        catch
        {
            // It was logged the first time. The other objects are drawn all the same.
        }
    }

    private readonly record struct Item(Drawable Drawable, Matrix3x2 Matrix, float Depth, int Order);
}
