/*
 * Plain records that start and stop sounds; they hold a name, a fade time or both, and no
 * behaviour.
 */
namespace Storvane.Player.Commands;

/// <summary>A command that names a sound.</summary>
public class PlayCommand : Command
{
    public string? name;
}

public sealed class PlayBGM : PlayCommand
{
    public float fadeTime;
}

public sealed class StopBGM : Command
{
    public float fadeTime;
}

public sealed class PlayAmbient : PlayCommand
{
    public float fadeTime;
}

public sealed class StopAmbient : Command
{
    public float fadeTime;
}

public sealed class PlaySFX : PlayCommand;

/// <summary>
/// Derives from PlayCommand, so it carries a name too, and a type test for PlayCommand also matches
/// it.
/// </summary>
public sealed class StopAllSFX : PlayCommand;

public sealed class PlayVoice : PlayCommand;

public sealed class StopAllVoices : PlayCommand;
