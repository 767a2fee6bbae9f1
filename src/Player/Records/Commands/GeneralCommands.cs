namespace Storvane.Player.Commands;

public sealed class Jump : Command
{
    public string? nextID;
}

public sealed class Expression : Command
{
    public string? expression;
}

public sealed class Condition : Command
{
    public string? condition;
    public string? nextID;
    public string? elseID;
}

/// <summary>A spoken line in the older script form: text and the wait for the reader in one.</summary>
public sealed class Content : MetaCommand
{
    public string? speaker;
    public string? text;
}

/// <summary>Tries out a layout of the text box.</summary>
public sealed class TextBoxLeftMargin : Command
{
    public float value;
}
