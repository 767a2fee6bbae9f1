/*
 * Picks the frame for a particle's time and takes texture coordinates from it, while shape and
 * bounds come from frame 0, so there must be at least one frame.
 */
using System.Numerics;

namespace Storvane.Player;

/// <summary>Frames of an atlas shown one after another. All are drawn at the first one's size.</summary>
internal sealed class SpriteAnimation(IEnumerable<AtlasData.Frame> frames, Vector2 pivot, float frameDuration, bool loop) : IParticleSprite
{
    private readonly SpriteFrame[] _frames = [.. frames.Select(frame => new SpriteFrame(frame, pivot))];
    /// <summary>
    /// A duration of zero or less gives rate 0, which holds the first frame instead of dividing by
    /// zero.
    /// </summary>
    private readonly float _frameRate = frameDuration > 0 ? 1 / frameDuration : 0;

    public ReadOnlySpan<Vector2> GetVertices() => _frames[0].GetVertices();

    public ReadOnlySpan<Vector2> GetUVs(float time) => _frames[FrameIndexAt(time)].GetUVs(time);

    public Vector4 GetBounds() => _frames[0].GetBounds();

    public Vector4 GetUVRect(float time, out bool rotated) => _frames[FrameIndexAt(time)].GetUVRect(time, out rotated);

    internal int FrameIndexAt(float time)
    {
        var index = (int)Math.Clamp(_frameRate * time, 0, int.MaxValue);
        // With 4 frames of 0.1 seconds, time 0.65 gives index 6: frame 2 when looping, otherwise
        // the last, 3.
        return index < _frames.Length ? index : loop ? index % _frames.Length : _frames.Length - 1;
    }
}
