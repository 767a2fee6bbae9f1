using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>The reader's pointer as nodes see it: where it is in the world, and what it did in this frame.</summary>
public sealed class ScenePointer
{
    /// <summary>World units, y up.</summary>
    public Vector2 Position { get; set; }

    /// <summary>Went down in this frame, inside the screen and on no control.</summary>
    public bool WentDown { get; set; }

    public bool WentUp { get; set; }

    /// <param name="taken">A control has the pointer.</param>
    public void Read(Input input, Camera view, bool taken)
    {
        Position = view.ScreenToWorld(input.Pointer);
        WentDown = input.WentDown && !taken && Bounds.OfSize(view.PixelWidth, view.PixelHeight).Contains(input.Pointer);
        WentUp = input.WentUp;
    }
}
