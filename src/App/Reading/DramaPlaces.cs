using Storvane.Player;

namespace Storvane.App;

/// <summary>Finds places in a drama's structure.</summary>
public static class DramaPlaces
{
    /// <summary>The chapter of an episode, or its first one for no id; null when the drama has no such place.</summary>
    public static DramaData.Chapter? FindChapter(this DramaData drama, string? episodeId, string? chapterId) =>
        (drama.episodes ?? [])
            .Where(episode => episodeId is null || episode.id == episodeId)
            .SelectMany(episode => episode.chapters ?? [])
            .FirstOrDefault(chapter => chapterId is null || chapter.id == chapterId);

    /// <summary>The path of the scene that a chapter plays in.</summary>
    public static string? Scene(this DramaData.Chapter chapter) => chapter.modules?.GetValueOrDefault(nameof(Scene2D));
}
