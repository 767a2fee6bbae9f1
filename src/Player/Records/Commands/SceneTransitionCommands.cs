namespace Storvane.Player.Commands;

/// <summary>Leads from the picture of the scene before to the one after.</summary>
public class TransitionCommand : Command
{
    public float time;
    public Easing easing;
}

/// <summary>Fades out to a colour and in again.</summary>
public sealed class Fade : TransitionCommand
{
    public float r, g, b;
}

public sealed class Blend : TransitionCommand;

public sealed class Mask : TransitionCommand
{
    public string? maskTexture;
    public float soft;
}

public sealed class PageCurl : TransitionCommand;

public sealed class WaterDrop : TransitionCommand;

public sealed class Zoom : TransitionCommand;

public sealed class Shader : TransitionCommand
{
    public string? name;
}
