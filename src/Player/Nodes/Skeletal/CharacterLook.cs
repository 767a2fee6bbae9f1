using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>What a character wears and plays. It keeps that until it is told otherwise, also in the steps after.</summary>
public sealed record CharacterLook
{
    /// <summary>Which of its own skins it wears.</summary>
    public string? Skin { get; set; }

    /// <summary>The files of other characters whose skins it wears, the last one on top.</summary>
    public List<string[]> Borrowed { get; set; } = [];

    /// <summary>What was chosen for its slots; null for nothing.</summary>
    public Dictionary<string, string?> Displays { get; set; } = [];

    public List<Motion> Motions { get; set; } = [];
}
