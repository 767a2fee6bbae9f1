using System.Numerics;

namespace Storvane.Player;

/// <summary>The picture of an emitter's particles. All of them share it, each at its own age.</summary>
internal interface IParticleSprite
{
    /// <summary>Corners from the top left, clockwise.</summary>
    ReadOnlySpan<Vector2> GetVertices();

    /// <summary>The texture coordinates of those corners.</summary>
    ReadOnlySpan<Vector2> GetUVs(float time);

    /// <summary>Half width, half height and centre of the quad.</summary>
    Vector4 GetBounds();

    /// <summary>Width, height, x and y in the texture, and whether the picture lies turned in it.</summary>
    Vector4 GetUVRect(float time, out bool rotated);
}
