namespace Storvane.Player;

/// <summary>The structure of a drama: its episodes, their chapters and the files each chapter needs.</summary>
public sealed class DramaData
{
    public string? id = Command.NewId();

    /// <summary>The content package that holds the drama's files.</summary>
    public string? package;

    public string? lang;
    public string? defaultPlayerName;
    public Orientation orientation;
    public Episode[]? episodes;

    public enum Orientation
    {
        Portrait,
        Landscape,
    }

    public sealed class Episode
    {
        public string? id = Command.NewId();
        public string? name;

        /// <summary>Path of the episode's picture.</summary>
        public string? thumbnail;

        public Chapter[]? chapters;
    }

    public sealed class Chapter
    {
        public string? id = Command.NewId();

        /// <summary>Path of the chapter's script.</summary>
        public string? path;

        /// <summary>Path of each module's own data; "Scene2D" names the scene the chapter plays in.</summary>
        public Dictionary<string, string>? modules;

        /// <summary>Files to download before the chapter can play.</summary>
        public string[]? assets;
    }
}
