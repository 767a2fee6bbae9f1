using System.Numerics;
using SkiaSharp;

namespace Storvane.Player;

/// <summary>The particles of one draw, packed into three arrays of vectors.</summary>
internal sealed class ParticleBuffers(int capacity)
{
    private static readonly Vector2[] TemplateCorners = [new(-1, 1), new(1, 1), new(1, -1), new(-1, -1)];

    /// <summary>Half width and half height, centre.</summary>
    public Vector4[] BufferA { get; } = new Vector4[capacity];

    /// <summary>Width, height, x and y in the texture.</summary>
    public Vector4[] BufferB { get; } = new Vector4[capacity];

    /// <summary>Rotation, blend selector, packed colour, alpha.</summary>
    public Vector4[] BufferC { get; } = new Vector4[capacity];

    public void Pack(int slot, Particle particle)
    {
        var quad = particle.Sprite.GetBounds();
        BufferB[slot] = particle.Sprite.GetUVRect(particle.Age, out var rotated);

        var extents = new Vector2(quad.X, quad.Y) * particle.Scale;
        var centre = particle.Position + Turn(new Vector2(quad.Z, quad.W) * particle.Scale, MathF.SinCos(particle.Rotation));
        BufferA[slot] = rotated ? new Vector4(extents.Y, extents.X, centre.X, centre.Y) : new Vector4(extents, centre.X, centre.Y);

        var rotation = rotated ? particle.Rotation + MathF.PI / 2 : particle.Rotation;
        BufferC[slot] = new Vector4(rotation, particle.BlendSelector, PackColor(particle.Color), particle.Color.Alpha);
    }

    /// <summary>Makes the quads that the arrays stand for.</summary>
    public void Expand(int count, QuadMesh quads)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        Span<Vector2> uvs = stackalloc Vector2[4];
        for (var slot = 0; slot < count; slot++)
        {
            var (a, b, c) = (BufferA[slot], BufferB[slot], BufferC[slot]);
            var angle = MathF.SinCos(c.X);
            for (var i = 0; i < 4; i++)
            {
                corners[i] = new Vector2(a.Z, a.W) + Turn(TemplateCorners[i] * new Vector2(a.X, a.Y), angle);
                uvs[i] = (TemplateCorners[i] + Vector2.One) / 2 * new Vector2(b.X, b.Y) + new Vector2(b.Z, b.W);
            }
            quads.Set(slot, corners, uvs, UnpackColor(c.Z, c.W), c.Y);
        }
        quads.Show(count);
    }

    /// <summary>Red, green and blue as one number, which a float holds exactly.</summary>
    private static float PackColor(SKColorF color) => ToByte(color.Red) + 256 * ToByte(color.Green) + 65536 * ToByte(color.Blue);

    private static SKColor UnpackColor(float packed, float alpha)
    {
        var rgb = (int)packed;
        return new SKColor((byte)rgb, (byte)(rgb >> 8), (byte)(rgb >> 16), (byte)ToByte(alpha));
    }

    private static int ToByte(float channel) => (int)MathF.Round(Math.Clamp(channel, 0, 1) * 255);

    private static Vector2 Turn(Vector2 point, (float Sin, float Cos) angle) =>
        new(point.X * angle.Cos - point.Y * angle.Sin, point.X * angle.Sin + point.Y * angle.Cos);
}
