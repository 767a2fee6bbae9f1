using System.Xml.Linq;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>Writes the manifest of a drama: the files of each season and chapter, with their hashes.</summary>
internal static class StoryManifest
{
    /// <param name="data">The file that holds the drama.</param>
    /// <param name="hash">Gives the hash of a file.</param>
    public static string Write(string data, DramaData drama, Func<string, string> hash)
    {
        var episodes = drama.episodes!.Select(episode => new XElement("episode",
            Files([data, episode.thumbnail!]),
            new XElement("chapters", episode.chapters!.Select(chapter => new XElement("chapter", Files(chapter.assets!))))));
        return new XElement("manifest", new XAttribute("data", data), new XElement("episodes", episodes)).ToString();

        XElement Files(string[] paths) =>
            new("assets", paths.Select(path => new XElement("asset", new XAttribute("path", path), new XAttribute("hash", hash(path)))));
    }
}
