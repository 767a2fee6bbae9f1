using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Storvane.Service;

namespace Storvane.Samples.Story;

internal sealed partial class LocalAccount
{
    /// <summary>The reader's place in the season, slot and language of a call.</summary>
    private SaveRecord? Place(Call call) => state.Places.Find(place =>
        place.DramaId == Number(call, "drama_id") && place.EpisodeId == Number(call, "episode_id") &&
        place.SaveSlot == Number(call, "save_slot") && place.LanguageId == state.Language);

    private SaveRecord[] Places(Call call) => [.. state.Places.Where(place => place.DramaId == Number(call, "drama_id"))];

    private void Save(Call call, string data)
    {
        var (episode, chapter, earlier) = (Number(call, "episode_id"), Number(call, "chapter_id"), Place(call));
        state.Places.Remove(earlier!);
        state.Places.Add(new(
            Number(call, "drama_id"),
            episode,
            Language.Drama.EpisodeList!.First(known => known!.EpisodeId == episode)!.StoryId,
            state.Language,
            chapter,
            call.ContainsKey("command_id") ? Number(call, "command_id") : earlier?.CommandId ?? 0,
            Number(call, "save_slot"),
            chapter - 1,
            time.UtcDateTime.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture),
            (earlier?.Serial ?? 0) + 1,
            "1",
            data));
    }

    /// <summary>Moves the place to another chapter and keeps its data until the client sends that of the new chapter.</summary>
    private void Move(Call call) => Save(call, Place(call)?.Data ?? "");

    /// <summary>
    /// Moves on to the next chapter for a ticket. The first chapter is free, because the client asks for it whenever it opens a season.
    /// </summary>
    private void GoOn(Call call)
    {
        var chapter = Number(call, "chapter_id");
        if (chapter == 1 || Place(call) is not { } place || place.ChapterId == chapter && !story.ChargesEachTime)
            return;
        Add(AssetGroup.Ticket, -Offers.TicketsForNextChapter);
        Move(call);
    }

    private void Restart(Call call)
    {
        if (Number(call, "chapter_id") > 1)
            Add(AssetGroup.Ticket, -Offers.TicketsForRestart);
        Move(call);
    }

    /// <summary>Ignores an empty name, which clients send before the reader has chosen one.</summary>
    private void SaveNickname(int drama, string name)
    {
        if (name.Length > 0)
            state.Nicknames[drama] = name;
    }

    private ChapterEndResult EndChapter(Call call)
    {
        var isFirstTime = state.FinishedChapters.Add($"{Number(call, "episode_id")}/{Number(call, "chapter_id")}");
        var rubies = isFirstTime ? Offers.RubiesForAChapter : 0;
        Add(AssetGroup.Ruby, rubies);
        return new(new CurrencyAmounts(0, rubies));
    }

    /// <summary>The paid choices of a season, or with 0 of all of them.</summary>
    private LocalProduct[] Choices(int episode) =>
    [
        .. from choice in Offers.Choices.Index()
           let season = Language.Drama.EpisodeList!.FirstOrDefault(known => known!.StoryId == choice.Item.Season)
           where season is not null && episode is 0 || season?.EpisodeId == episode
           select new LocalProduct(
               choice.Index + 1, choice.Item.Key, 0, season.DramaId, season.EpisodeId, choice.Item.Chapter, choice.Item.Rubies, 0,
               state.OwnedChoices.Contains(choice.Item.Key) ? 1 : 0),
    ];

    /// <summary>Sells a choice only once, because a client whose answer got lost asks again.</summary>
    private void Own(string key)
    {
        var choice = Offers.Choices.First(choice => choice.Key == key);
        if (state.OwnedChoices.Add(key))
            Add(AssetGroup.Ruby, -choice.Rubies);
    }

    /// <summary>
    /// Characters say the lines that the texts have for their profile in order, whatever the reader writes. In a yes-or-no chat they
    /// repeat the question until they find a yes or a no.
    /// </summary>
    private AIChatMessage Chat(Call call)
    {
        var (id, profile) = (Text(call, "conversation_id"), Text(call, "profile_id").ToUpperInvariant());
        if (Number(call, "type") == (int)ChatMessageType.YesNo)
        {
            var answer = FindAnswer(Text(call, "message"), Language.Texts);
            return new(id, Language.Texts[$"{profile}_CHAT_{answer}"], "", answer == "YES", answer != "AGAIN");
        }

        var turn = state.Chats[id] = state.Chats.GetValueOrDefault(id) + 1;
        var isLast = !Language.Texts.ContainsKey($"{profile}_CHAT_{turn + 1}");
        if (isLast)
            state.Chats.Remove(id);
        return new(id, Language.Texts[$"{profile}_CHAT_{turn}"], isLast ? "smile" : "", false, isLast);
    }

    /// <summary>
    /// "YES" or "NO"; "AGAIN" for a message with a doubt or a question, with both or with neither. What the texts join with "_" is heard
    /// first and as a whole, so that "why_not" is no "not"; "*" stands for any letters.
    /// </summary>
    public static string FindAnswer(string message, IReadOnlyDictionary<string, string> texts)
    {
        var said = $" {string.Join("  ", Word().Matches(Plain(message)))} ";
        // A no comes last, as «не_*» would also take the words of the others.
        var known = from answer in new[] { "AGAIN", "YES", "NO" }
                    from words in Plain(texts[$"CHAT_WORDS_FOR_{answer}"]).Split(' ')
                    orderby words.Count(letter => letter == '_') descending
                    select (answer, $" {Regex.Escape(words).Replace("_", "  ").Replace(@"\*", @"\p{L}*")} ");
        var heard = new HashSet<string>();
        foreach (var (answer, words) in known)
        {
            if (Regex.IsMatch(said, words))
                heard.Add(answer);
            said = Regex.Replace(said, words, "");
        }
        return heard.Count == 1 && !said.Contains('?') ? heard.Single() : "AGAIN";
    }

    /// <summary>Without capitals, apostrophes and the wide letters of Japanese keyboards.</summary>
    private static string Plain(string text) =>
        text.Normalize(NormalizationForm.FormKC).ToLowerInvariant().Replace("’", "").Replace("'", "");

    [GeneratedRegex(@"\?(?!\?)|\p{L}+")]
    private static partial Regex Word();
}
