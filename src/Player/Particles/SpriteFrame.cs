/*
 * Works out the corners, bounds and texture coordinates of an atlas frame once, in the
 * constructor; the methods only hand them out, whatever the time.
 */
using System.Numerics;

namespace Storvane.Player;

/// <summary>One frame of an atlas.</summary>
internal sealed class SpriteFrame : IParticleSprite
{
    private readonly Vector2[] _vertices;
    private readonly Vector2[] _uvs;
    private readonly Vector4 _bounds;
    private readonly Vector4 _uvRect;
    private readonly bool _rotated;

    public SpriteFrame(AtlasData.Frame frame, Vector2 pivot)
    {
        var size = new Vector2(frame.spriteSourceSize.w, frame.spriteSourceSize.h);
        // The two pivots add up around 0.5: if both are 0.5, a frame of 100 by 40 starts at (-50,
        // -20) and is centred on the particle.
        var min = -(pivot + new Vector2(frame.pivot.x, frame.pivot.y) - new Vector2(0.5f)) * size;
        var max = min + size;
        _vertices = [new(min.X, max.Y), max, new(max.X, min.Y), min];
        // Half the size, then the centre.
        _bounds = new Vector4(size / 2, min.X + size.X / 2, min.Y + size.Y / 2);

        var (x, y, w, h) = (frame.frame.x, frame.frame.y, frame.frame.w, frame.frame.h);
        _uvRect = new Vector4(w, h, x, y);
        _rotated = frame.rotated;
        // Same corner order as the vertices, from the top left clockwise. For a rotated frame the
        // list starts one corner later, which turns the picture by a quarter.
        _uvs = _rotated
            ? [new(x + w, y + h), new(x + w, y), new(x, y), new(x, y + h)]
            : [new(x, y + h), new(x + w, y + h), new(x + w, y), new(x, y)];
    }

    public ReadOnlySpan<Vector2> GetVertices() => _vertices;

    public ReadOnlySpan<Vector2> GetUVs(float time) => _uvs;

    public Vector4 GetBounds() => _bounds;

    public Vector4 GetUVRect(float time, out bool rotated)
    {
        rotated = _rotated;
        return _uvRect;
    }
}
