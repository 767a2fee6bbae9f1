namespace Storvane.Player;

/// <summary>What an event does. This decides whether it runs again when a jump passes it.</summary>
public enum EventKind
{
    /// <summary>Sets text, picture or music: always runs again, so that the jump's target looks and sounds as usual.</summary>
    Sets,

    /// <summary>
    /// Happens to the reader or moves the story, such as a question, a jump or a spoken line: runs again only in the target's own section,
    /// where it isn't over yet.
    /// </summary>
    Happens,

    /// <summary>
    /// Changes story variables: like <see cref="Happens"/>, but it also runs when the reader leaves the section early for a later one of
    /// the same step.
    /// </summary>
    Counts,

    /// <summary>Ends the chapter: like <see cref="Happens"/>. Who comes back there has seen all that leads to it.</summary>
    Ends,
}
