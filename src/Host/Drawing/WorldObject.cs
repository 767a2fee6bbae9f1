using System.Numerics;

namespace Storvane.Host;

/// <summary>
/// A named place in the drawn world: plain data in a tree. Positions are relative to the parent, y goes up,
/// turns are degrees counter-clockwise, a larger z is farther away.
/// </summary>
public sealed class WorldObject
{
    private readonly List<WorldObject> _children = [];
    private Drawable? _drawable;

    public WorldObject(string? name = null, WorldObject? parent = null)
    {
        Name = name ?? "";
        SetParent(parent);
    }

    public string Name { get; set; }
    public WorldObject? Parent { get; private set; }

    /// <summary>In the order in which they were attached, which decides between equal depths.</summary>
    public IReadOnlyList<WorldObject> Children => _children;

    /// <summary>The object's own flag; it shows only while all its parents are active too.</summary>
    public bool Active { get; set; } = true;
    public bool ActiveInWorld => Active && (Parent?.ActiveInWorld ?? true);

    /// <summary>Destroyed objects leave the tree at once and must not be used again.</summary>
    public bool Destroyed { get; private set; }

    public Vector3 Position { get; set; }
    public float Turn { get; set; }

    /// <summary>Negative factors mirror, 0 flattens.</summary>
    public Vector2 Scale { get; set; } = Vector2.One;

    /// <summary>What this object shows, if anything. Owned: it is disposed of with the object or when replaced.</summary>
    public Drawable? Drawable
    {
        get => _drawable;
        set
        {
            if (ReferenceEquals(_drawable, value))
                return;
            _drawable?.Dispose();
            _drawable = value;
        }
    }

    /// <summary>The local placement, without depth.</summary>
    public Matrix3x2 LocalMatrix
    {
        get
        {
            var (sin, cos) = Turn == 0 ? (0f, 1f) : MathF.SinCos(Turn * (MathF.PI / 180));
            return new Matrix3x2(cos * Scale.X, sin * Scale.X, -sin * Scale.Y, cos * Scale.Y, Position.X, Position.Y);
        }
    }

    public Matrix3x2 WorldMatrix => Parent is null ? LocalMatrix : LocalMatrix * Parent.WorldMatrix;

    /// <summary>The summed depth, by which everything is painted from far to near.</summary>
    public float WorldDepth => Position.Z + (Parent?.WorldDepth ?? 0);

    /// <summary>The scale along x times that of all parents, negative when mirrored an odd number of times.</summary>
    public float WorldScaleX => Scale.X * (Parent?.WorldScaleX ?? 1);

    public Vector2 ToWorld(Vector2 point) => Vector2.Transform(point, WorldMatrix);

    /// <summary>A world point in this object's own coordinates; its origin when the object is flattened.</summary>
    public Vector2 FromWorld(Vector2 point) =>
        Matrix3x2.Invert(WorldMatrix, out var inverse) ? Vector2.Transform(point, inverse) : Vector2.Zero;

    /// <summary>The box of what this object draws, in world units.</summary>
    public Bounds WorldBounds => (Drawable?.LocalBounds ?? default).Transform(WorldMatrix);

    /// <summary>Moves the object under another parent, at the end of its children.</summary>
    public void SetParent(WorldObject? parent, bool keepWorldPlacement = false)
    {
        for (var above = parent; above is not null; above = above.Parent)
            if (ReferenceEquals(above, this))
                throw new ArgumentException($"'{Name}' can't be placed below itself.", nameof(parent));

        var world = keepWorldPlacement ? (Matrix: WorldMatrix, Depth: WorldDepth) : default;
        Parent?._children.Remove(this);
        Parent = parent;
        parent?._children.Add(this);
        if (keepWorldPlacement)
            Place(world.Matrix, world.Depth);
    }

    /// <summary>Removes the object and all below it, and frees what they draw.</summary>
    public void Destroy()
    {
        if (Destroyed)
            return;
        Parent?._children.Remove(this);
        Parent = null;
        DestroyBelow();
    }

    private void DestroyBelow()
    {
        Destroyed = true;
        Drawable = null;
        foreach (var child in _children)
            child.DestroyBelow();
        _children.Clear();
    }

    private void Place(Matrix3x2 world, float depth)
    {
        var local = Parent is not null && Matrix3x2.Invert(Parent.WorldMatrix, out var inverse) ? world * inverse : world;
        Position = new Vector3(local.Translation, depth - (Parent?.WorldDepth ?? 0));
        var x = new Vector2(local.M11, local.M12);
        Turn = MathF.Atan2(x.Y, x.X) * (180 / MathF.PI);
        var length = x.Length();
        Scale = new Vector2(length, length == 0 ? new Vector2(local.M21, local.M22).Length() : local.GetDeterminant() / length);
    }
}
