/*
 * Holds the commands of the user interface as plain records, with data and no behaviour.
 * ObjectWriter stores their public fields and properties by name and ObjectReader matches those
 * names exactly, so a renamed member no longer finds its value in stored files. StorableRecords
 * registers the classes under a namespace ending in UI, which differs from the one here.
 */
namespace Storvane.Player.Commands;

public sealed class Text : Command
{
    public string? speaker;
    public string? text;
    public bool disableTyping;
}

public sealed class HideText : Command;

public sealed class WaitInput : InputCommand
{
    public string? nextID;
}

public class Choice : InputCommand
{
    public string? condition;
    public string? nextID;
    public string? label;

    // Properties, not fields: stored files list them after all fields.
    public string? text { get; set; }

    /// <summary>The key by which the application knows the choice's price and whether it was bought.</summary>
    public string? purchaseID { get; set; }
}

/// <summary>
/// Adds no members: only the class name in the file tells it from a Choice.
/// </summary>
public sealed class PremiumChoice : Choice;

public sealed class Popup : InputCommand
{
    public string? title;
    public string? text;
}

public sealed class PopupYesNo : InputCommand
{
    public string? title;
    public string? text;
    public string? nextYesID;
    public string? nextNoID;
}

public sealed class Banner : InputCommand
{
    public string? image;
    public string? url;
}

public sealed class ChapterEnd : InputCommand;

public sealed class JumpToChapter : InputCommand
{
    public string? chapterId;
}

public sealed class EpisodeEnd : InputCommand;

public sealed class TextArrow : InputCommand
{
    public List<Pair>? characters;

    public sealed class Pair
    {
        public string? Key;
        public string? Value;
    }
}

public class AIChat : InputCommand
{
    public string? text;
    public string? profile;
    public string? affection;
    public string? name;
    public string? objectID;
}

public sealed class AIYesNoChat : AIChat
{
    public string? response;
}
