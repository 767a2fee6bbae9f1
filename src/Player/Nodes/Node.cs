using System.Collections.Concurrent;
using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// One thing in a scene at run time: a picture, a text, a character, or a group of them. A kind overrides only what concerns it.
/// </summary>
public abstract class Node(string? id)
{
    private static readonly ConcurrentDictionary<string, int> Rids = new();
    private static int _lastRid = -1;

    /// <summary>The id as a number, so that searches of deep trees compare integers; -1 without an id.</summary>
    public int Rid { get; } = ToRid(id, create: true);

    /// <summary>The number of an id, the same in every scene; -1 for no id, and for an unknown one that isn't to get a number.</summary>
    public static int ToRid(string? id, bool create)
    {
        if (string.IsNullOrEmpty(id))
            return -1;
        if (Rids.TryGetValue(id, out var rid))
            return rid;
        return create ? Rids.GetOrAdd(id, _ => Interlocked.Increment(ref _lastRid)) : -1;
    }

    /// <summary>Larger is farther away.</summary>
    public virtual void SetDepth(float depth)
    {
    }

    public virtual void SetVisible(bool visible)
    {
    }

    /// <summary>Tints what the node draws in that layer, and nothing else.</summary>
    public virtual void SetColor(string layer, SKColorF color, float saturation)
    {
    }

    /// <summary>
    /// Plays an animation from its start when <paramref name="t"/> is negative, otherwise shows it frozen at that share of its
    /// length. Without a name, the running animation stops. False when there is no such animation.
    /// </summary>
    public virtual bool Animate(string? animation, float t) => false;

    /// <summary>The variables of the scene object have changed.</summary>
    public virtual void SetVariables(IReadOnlyDictionary<string, string> variables)
    {
    }

    /// <summary>The box of what is drawn, in world units; none while there is nothing to see.</summary>
    public virtual Bounds? GetBounds() => null;

    /// <summary>Whether a point of the world lies on what is drawn.</summary>
    public virtual bool HitTest(Vector2 point) => false;

    /// <summary>The layers that the node draws in; none for a node that draws nothing itself.</summary>
    public virtual IReadOnlyList<string>? GetLayers() => null;

    public virtual void Update(float dt)
    {
    }

    /// <summary>Frees what the node made in the world.</summary>
    public virtual void Destroy()
    {
    }
}
