namespace Storvane.Player;

/// <summary>The keys of the texts that the in-story screen takes from the language's table.</summary>
public static class MessageKeys
{
    public const string Ok = "BUTTON_OK";
    public const string Yes = "BUTTON_YES";
    public const string No = "BUTTON_NO";
    public const string Submit = "BUTTON_SUBMIT";
    public const string Continue = "BUTTON_CONTINUE";
    public const string StoryList = "BUTTON_STORY_LIST";
    public const string ChapterEnd = "CHAPTER_END_MESSAGE";
    public const string RestartFree = "RESTART_CHAPTER_FREE";
    public const string RestartTicket = "RESTART_CHAPTER_TICKET";
    public const string GameEnd = "GAME_END_MESSAGE";

    // Services call a chapter an episode here, and an episode a chapter.
    public const string RestartChapter = "RESTART_EPISODE";
    public const string RestartEpisode = "RESTART_CHAPTER";

    public const string SelectSeason = "BUTTON_SELECT_SEASON";
    public const string Seasons = "SEASON_SELECTION_TITLE";
}
