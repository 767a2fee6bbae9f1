using System.Numerics;

namespace Storvane.Player;

/// <summary>A place on the canvas and a scale: where an object stands, or what the camera frames and how closely.</summary>
public readonly record struct Placement(Vector2 Position, float Scale)
{
    public static readonly Placement Origin = new(default, 1);

    /// <summary>The placement a share of the way to another; shares beyond 0 and 1 overshoot.</summary>
    public Placement Towards(Placement end, float t) => new(
        Position + (end.Position - Position) * t,
        Scale + (end.Scale - Scale) * t);
}
