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

    /// <summary>Changes story variables: like <see cref="Happens"/>, but a reader who leaves early doesn't get around it.</summary>
    Counts,
}
