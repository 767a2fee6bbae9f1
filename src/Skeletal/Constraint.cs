namespace Storvane.Skeletal;

/// <summary>Moves bones after the animations, depending on a target bone. Animations can change its strength.</summary>
/// <param name="Mix">Place of its numbers in the pose.</param>
internal abstract record Constraint(int[] Bones, int Target, int Mix)
{
    /// <summary>The skins that it belongs to; null when it always works.</summary>
    public IReadOnlySet<string>? Skins { get; init; }

    public abstract void Apply(Skeleton skeleton, ReadOnlySpan<float> pose);
}
