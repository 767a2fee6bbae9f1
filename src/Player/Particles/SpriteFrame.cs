using System.Numerics;

namespace Storvane.Player;

/// <summary>One frame of an atlas.</summary>
internal sealed class SpriteFrame : IParticleSprite
{
    private readonly Vector2[] vertices;
    private readonly Vector2[] uvs;
    private readonly Vector4 bounds;
    private readonly Vector4 uvRect;
    private readonly bool rotated;

    public SpriteFrame(AtlasData.Frame frame, Vector2 pivot)
    {
        var size = new Vector2(frame.spriteSourceSize.w, frame.spriteSourceSize.h);
        var min = -(pivot + new Vector2(frame.pivot.x, frame.pivot.y) - new Vector2(0.5f)) * size;
        var max = min + size;
        vertices = [new(min.X, max.Y), max, new(max.X, min.Y), min];
        bounds = new Vector4(size / 2, min.X + size.X / 2, min.Y + size.Y / 2);

        var (x, y, w, h) = (frame.frame.x, frame.frame.y, frame.frame.w, frame.frame.h);
        uvRect = new Vector4(w, h, x, y);
        rotated = frame.rotated;
        uvs = rotated
            ? [new(x + w, y + h), new(x + w, y), new(x, y), new(x, y + h)]
            : [new(x, y + h), new(x + w, y + h), new(x + w, y), new(x, y)];
    }

    public ReadOnlySpan<Vector2> GetVertices() => vertices;

    public ReadOnlySpan<Vector2> GetUVs(float time) => uvs;

    public Vector4 GetBounds() => bounds;

    public Vector4 GetUVRect(float time, out bool rotated)
    {
        rotated = this.rotated;
        return uvRect;
    }
}
