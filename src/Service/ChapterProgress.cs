namespace Storvane.Service;

/// <summary>
/// A place in a drama and the save made there. Drama and episode are the service's ids;
/// story and chapter count the episode and the chapter from 1.
/// </summary>
public sealed record ChapterProgress(int DramaId, int EpisodeId, int StoryId, int ChapterId, int CommandId, int SaveSlot, string? Data);
