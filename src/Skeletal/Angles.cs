using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>Degrees, counter-clockwise, y up.</summary>
internal static class Angles
{
    public const float Radians = MathF.PI / 180;

    /// <summary>The same angle between −180 and 180.</summary>
    public static float Short(float degrees) => MathF.IEEERemainder(degrees, 360);

    /// <summary>The same for a turn that goes to one side, 1 or −1, when it is half a circle: rounding doesn't decide then.</summary>
    public static float Short(float degrees, int side) => Short(degrees - side) + side;

    public static float Of(Vector2 direction) => MathF.Atan2(direction.Y, direction.X) / Radians;

    public static Vector2 Direction(float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * Radians);
        return new(cos, sin);
    }

    /// <summary>Shear turns each axis on its own.</summary>
    public static Matrix3x2 Matrix(float x, float y, float rotation, float scaleX, float scaleY, float shearX, float shearY)
    {
        var alongX = Direction(rotation + shearX) * scaleX;
        var alongY = Direction(rotation + 90 + shearY) * scaleY;
        return new(alongX.X, alongX.Y, alongY.X, alongY.Y, x, y);
    }
}

/// <summary>A matrix taken apart into position, rotation, scale and shear.</summary>
internal readonly record struct BoneParts(Vector2 Place, float Rotation, Vector2 Scale, float Shear)
{
    /// <param name="backwards">Takes the x scale as negative: the matrix alone can't tell that from half a turn.</param>
    public static BoneParts Of(in Matrix3x2 matrix, bool backwards = false)
    {
        var sign = backwards ? -1 : 1;
        var rotation = Angles.Of(matrix.AxisX() * sign);
        var flipped = matrix.Mirrors() ? -sign : sign;
        return new(
            matrix.Translation, rotation, new(matrix.AxisX().Length() * sign, matrix.AxisY().Length() * flipped),
            Angles.Short(Angles.Of(matrix.AxisY() * flipped) - rotation - 90));
    }

    public Matrix3x2 Matrix => Angles.Matrix(Place.X, Place.Y, Rotation, Scale.X, Scale.Y, 0, Shear);
}

internal static class MatrixParts
{
    public static Vector2 AxisX(this in Matrix3x2 m) => new(m.M11, m.M12);

    public static Vector2 AxisY(this in Matrix3x2 m) => new(m.M21, m.M22);

    public static bool Mirrors(this in Matrix3x2 m) => m.M11 * m.M22 - m.M12 * m.M21 < 0;

    /// <summary>The same matrix with its origin somewhere else.</summary>
    public static Matrix3x2 At(this Matrix3x2 m, Vector2 origin) => m with { Translation = origin };

    public static Vector2 Linear(this in Matrix3x2 m, Vector2 direction) => Vector2.TransformNormal(direction, m);
}
