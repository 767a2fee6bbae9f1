using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>Degrees, counter-clockwise, y up.</summary>
internal static class Angles
{
    public const float Radians = MathF.PI / 180;

    /// <summary>The same turn, within half a circle either way.</summary>
    public static float Short(float degrees) => MathF.IEEERemainder(degrees, 360);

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

internal static class MatrixParts
{
    public static Vector2 AxisX(this in Matrix3x2 m) => new(m.M11, m.M12);

    public static Vector2 AxisY(this in Matrix3x2 m) => new(m.M21, m.M22);

    public static bool Mirrors(this in Matrix3x2 m) => m.M11 * m.M22 - m.M12 * m.M21 < 0;

    public static Matrix3x2 From(Vector2 axisX, Vector2 axisY, Vector2 origin) =>
        new(axisX.X, axisX.Y, axisY.X, axisY.Y, origin.X, origin.Y);

    public static Vector2 Linear(this in Matrix3x2 m, Vector2 direction) => Vector2.TransformNormal(direction, m);
}
