namespace Storvane.Player;

/// <summary>What an event does, which decides whether it comes again when a jump passes it.</summary>
public enum EventKind
{
    /// <summary>Sets text, picture or music: always comes again, so that the jump's target looks and sounds as if read up to.</summary>
    Sets,

    /// <summary>
    /// Happens to the reader or moves the story, such as a question, a jump or a spoken line: comes again only in the target's own section,
    /// where it is still going on.
    /// </summary>
    Happens,

    /// <summary>Changes story variables: like <see cref="Happens"/>, but a resumed story knows the changes before its target.</summary>
    Counts,

    /// <summary>Notes down what the reader reads: like <see cref="Sets"/>, but not for what a jump forwards leads past.</summary>
    Records,
}
