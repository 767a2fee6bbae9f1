/*
 * Script records for the objects, camera, particles and videos of a scene. They only carry data,
 * apart from ObjectTransition, which can rewrite itself into its present form. Stored files name
 * classes and members, so renaming one here cuts it off from existing files. A member that a file
 * lacks keeps its initial value, which makes the initial values below part of how old scripts
 * play.
 */
namespace Storvane.Player.Commands;

public sealed class AddObject : Command
{
    public string? objectID;
    public string? descriptionID;
    public string? condition;
}

public sealed class RemoveObject : Command
{
    public string? objectID;
}

public class MoveObject : Command
{
    public string? objectID;
    public float time;
    public Easing easing;
}

public sealed class MoveObjectXY : MoveObject
{
    public float x, y;
    public float scale = 1;
}

public sealed class MoveObjectID : MoveObject
{
    public string? targetID;
    public string? anchor;
}

public sealed class FollowObject : Command
{
    public string? objectID;
    public string? targetID;
    public string? anchor;
    public float time;
}

public sealed class AnimateObject : Command
{
    public string? objectID;
    public string? animation;
    public float weight = 1;
    public int track;
    public float time;
}

public sealed class SetObjectVars : Command
{
    public string? objectID;
    /// <summary>
    /// Starts empty rather than null, so a file without this member yields a map with no entries.
    /// </summary>
    public Dictionary<string, string> variables = [];
}

public sealed class SetObjectColor : Command
{
    public string? objectID;
    /// <summary>
    /// Without these initial values, a file that leaves out a channel would set it to 0.
    /// </summary>
    public float r = 1, g = 1, b = 1;
    public float saturation = 1;
    public float time;
}

public sealed class FlipObject : Command
{
    public string? objectID;
}

public sealed class PushObjectFront : Command
{
    public string? objectID;
}

public sealed class ObjectTransition : Command, LegacyCommand
{
    public string? objectID;
    public float time;
    /// <summary>
    /// Set explicitly because the enum's zero value is FadeIn, one of the older forms.
    /// </summary>
    public Type type = Type.Fade;

    /// <summary>The object leaves the scene instead of entering it.</summary>
    public bool outTransition;

    /// <summary>The two one-way fades of older scripts are one fade with a direction today.</summary>
    public Command LegacyFix()
    {
        // Must come before the type is replaced, or the direction would be lost. FadeOut becomes
        // Fade with outTransition set; FadeIn becomes Fade and leaves outTransition as it was.
        if (type == Type.FadeOut)
            outTransition = true;
        if (type is Type.FadeIn or Type.FadeOut)
            type = Type.Fade;
        // The same record, changed in place, so its id and start time stay. A second call changes
        // nothing more.
        return this;
    }

    /// <summary>
    /// Values are numbered by position, so a kind inserted in the middle would shift those after
    /// it; Blur, for example, is 3.
    /// </summary>
    public enum Type
    {
        FadeIn,
        FadeOut,
        Fade,
        Blur,
        Flip,
        PopBottom,
        PopLeft,
        PopRight,
        WipeBottom,
        WipeLeft,
        WipeRight,
    }
}

public sealed class SetObjectClickable : Command
{
    public string? objectID;
    public string? nextID;
}

public class MoveCamera : Command
{
    public float time;
    public Easing easing;
}

public sealed class MoveCameraXY : MoveCamera
{
    public float x, y;
    public float scale = 1;
}

public class MoveCameraID : MoveCamera
{
    public string? targetID;
    public string? anchor;
}

/// <summary>
/// Also matches a type test for MoveCameraID, so code that tells the two apart must test for this
/// one first.
/// </summary>
public sealed class MoveCameraIDS : MoveCameraID
{
    public float scale = 1;
}

public sealed class CameraFollow : Command
{
    public string? targetID;
    public string? anchor;
    public float time;
}

public sealed class ShakeCamera : Command
{
    /// <summary>
    /// Stays null when the file names no layers, unlike an empty list.
    /// </summary>
    public List<string>? layers;
    public float amountX, amountY;
    public float time;
}

public sealed class CameraColor : Command
{
    public List<string>? layers;
    public float r = 1, g = 1, b = 1;
    public float saturation = 1;
    public float time;
}

public sealed class Particles : Command
{
    public string? path;
    public string? atlasPath;
    public string? emitter;
    public string? layer;
    public float x, y;
    public float scale = 1;
    public float rotation;
}

public sealed class Video : Command
{
    public string? path;
    public string? layer;
}
