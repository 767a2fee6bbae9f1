using System.Xml.Linq;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>Writes which files a drama has, season by season and chapter by chapter.</summary>
internal static class StoryManifest
{
    /// <param name="data">The file that holds the drama.</param>
    /// <param name="hash">What names the content of a file.</param>
    public static string Write(string data, DramaData drama, Func<string, string> hash)
    {
        // Chapters could name the files they were written in, too. Readers have no use for those.
        return new XElement("manifest", new XAttribute("data", data), new XElement("episodes", drama.episodes!.Select(episode =>
            new XElement("episode",
                Files([data, episode.thumbnail!]),
                new XElement("chapters", episode.chapters!.Select(chapter => new XElement("chapter", Files(chapter.assets!)))))))).ToString();

        XElement Files(string[] paths) =>
            new("assets", paths.Select(path => new XElement("asset", new XAttribute("path", path), new XAttribute("hash", hash(path)))));
    }
}
