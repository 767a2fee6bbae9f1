using System.Numerics;

namespace Storvane.Player;

/// <summary>The reader's pointer as nodes see it: where it is in the world, and what it did in this frame. The scene sets it.</summary>
public sealed class ScenePointer
{
    /// <summary>World units, y up.</summary>
    public Vector2 Position { get; set; }

    /// <summary>Went down in this frame, inside the screen.</summary>
    public bool WentDown { get; set; }

    public bool WentUp { get; set; }
}
