namespace Storvane.Player;

/// <summary>
/// One instruction of the story's script. Commands are plain stored data: the engine's modules know what they do.
/// A bare command does nothing but mark a place to jump to.
/// </summary>
public class Command
{
    /// <summary>Names the command as a place in the script that others can jump to.</summary>
    public string? id = NewId();

    /// <summary>Seconds from the start of the command's step.</summary>
    public float startTime;

    /// <summary>A fresh identifier, for records and for the events that modules schedule for themselves.</summary>
    public static string NewId()
    {
        // A random GUID, but without asking the system for each: reading a chapter makes thousands, and none is a secret.
        Span<byte> bytes = stackalloc byte[16];
        Random.Shared.NextBytes(bytes);
        bytes[6] = (byte)(bytes[6] & 0x0F | 0x40);
        bytes[8] = (byte)(bytes[8] & 0x3F | 0x80);
        return new Guid(bytes, bigEndian: true).ToString();
    }
}

/// <summary>A command that is rewritten into others before any module sees it.</summary>
public class MetaCommand : Command;

/// <summary>A command at which the reader's page ends and the story waits.</summary>
public abstract class InputCommand : Command;

/// <summary>Stands in for a command this version doesn't know, so that the rest of its chapter stays playable.</summary>
public sealed class UnknownCommand : Command;

/// <summary>A command of an older script form that knows its present-day equivalent.</summary>
public interface LegacyCommand
{
    /// <summary>The command to play in place of this one.</summary>
    Command LegacyFix();
}
