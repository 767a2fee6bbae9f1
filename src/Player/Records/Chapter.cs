namespace Storvane.Player;

/// <summary>A chapter's script: steps that play one after the other.</summary>
public sealed class Chapter
{
    public string? id = Command.NewId();
    public CommandState[] states = [];
}

/// <summary>One step of a chapter: commands that play together on one clock.</summary>
public sealed class CommandState
{
    /// <summary>Names the step as a place that commands can jump to.</summary>
    public string? id = Command.NewId();

    /// <summary>In script order. A stored record that is no command at all leaves a gap.</summary>
    public Command?[] commands = [];
}
