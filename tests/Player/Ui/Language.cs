namespace Storvane.Player.Tests.Ui;

/// <summary>Texts of the interface and of a story in one language, for pictures of the screens.</summary>
internal sealed record Language(
    Dictionary<string, string?> Interface,
    string Speaker,
    string Line,
    string LongLine,
    string[] Choices,
    string Popup,
    string Backlog)
{
    private static readonly string[] Keys =
    [
        MessageKeys.Ok, MessageKeys.Yes, MessageKeys.No, MessageKeys.Submit, MessageKeys.Continue, MessageKeys.StoryList,
        MessageKeys.ChapterEnd, MessageKeys.RestartFree, MessageKeys.RestartTicket,
        MessageKeys.GameEnd, MessageKeys.RestartChapter, MessageKeys.RestartEpisode, MessageKeys.SelectSeason, MessageKeys.Seasons,
    ];

    public static readonly Language English = new(
        Table("OK", "Yes", "No", "Send", "Continue", "All stories",
            "The chapter ends here. The next tram leaves when you do.", "Read it again", "Read it again",
            "You have read to the end. Thank you for the company.", "Read the chapter again", "Start the story over",
            "Choose a season", "Seasons"),
        "Mira",
        "Last stop. <i>Somebody</i> forgot a letter.",
        "The last tram smelled of rain and oranges. On the back seat lay a letter — no stamp, no name, only three words in a hurried "
            + "hand: <b>Lantern Hill, before dawn</b>. I should have handed it in at the depot. I really should have.",
        ["Open it", "Leave it on the seat and pretend that the night is over", "Ask the man with the umbrella about it"],
        "The letter is sealed with candle wax. It looks as if it has waited for a long time.",
        "Mira: Last stop. Everybody out, please.\nNobody answered. The rain did, a little.\nMira: Hello? You forgot your… letter.\n"
            + "The last tram smelled of rain and oranges. On the back seat lay a letter — no stamp, no name, only three words in a "
            + "hurried hand.\nMira: Lantern Hill, before dawn. Well. That is not an address, that is a dare.\n");

    public static readonly Language Russian = new(
        Table("Хорошо", "Да", "Нет", "Отправить", "Продолжить", "Все истории",
            "Глава окончена. Следующий трамвай отправится вместе с вами.", "Прочитать ещё раз", "Прочитать ещё раз",
            "Вы дочитали до конца. Спасибо, что были рядом.", "Прочитать главу ещё раз", "Начать историю сначала",
            "Выбрать сезон", "Сезоны"),
        "Мира",
        "Конечная. <i>Кто-то</i> забыл письмо.",
        "Последний трамвай пах дождём и апельсинами. На заднем сиденье лежало письмо — без марки, без имени, только три слова "
            + "торопливым почерком: <b>Фонарный холм, до рассвета</b>. Надо было сдать его в депо. Честное слово, надо было.",
        ["Открыть", "Оставить на сиденье и сделать вид, что ночь уже закончилась", "Спросить о нём человека с зонтом"],
        "Письмо запечатано свечным воском. Похоже, оно ждало очень долго.",
        "Мира: Конечная. Просьба освободить вагон.\nНикто не ответил. Разве что дождь, немного.\nМира: Эй! Вы забыли… письмо.\n"
            + "Последний трамвай пах дождём и апельсинами. На заднем сиденье лежало письмо — без марки, без имени, только три слова "
            + "торопливым почерком.\nМира: Фонарный холм, до рассвета. Это не адрес. Это вызов.\n");

    public static readonly Language Japanese = new(
        Table("OK", "はい", "いいえ", "送る", "つづける", "ものがたり一覧",
            "この章はここまで。次の電車は、あなたといっしょに出発します。", "もう一度読む", "もう一度読む",
            "最後まで読んでくれて、ありがとう。", "この章をもう一度読む", "最初から読む", "シーズンを選ぶ", "シーズン"),
        "ミラ",
        "終点です。だれかの忘れもの。",
        "最終の路面電車は、雨とみかんの匂いがした。うしろの席に、手紙がひとつ。切手も名前もなく、急いだ字で「夜明け前に、灯籠の丘で」とだけ。車庫に届けるべきだった。本当に、そうするべきだった。",
        ["開けてみる", "席に置いたまま、今夜はもう終わったことにして、家に帰る", "傘の男の人に聞いてみる"],
        "手紙はろうそくの蝋で封をされている。ずいぶん長いあいだ、待っていたようだ。",
        string.Join("\n\n", new[]
        {
            "午前一時半。港には、雨とあなただけ。",
            "時刻表の最終は一時十二分。その下に鉛筆で「だいたい」と書いてある。",
            "ミラ: 終点です。お忘れもののないように。",
            "だれも答えない。雨だけが、すこし。",
            "ミラ: あの、お手紙、忘れてますよ。",
            "最終の路面電車は、雨とみかんの匂いがした。うしろの席に、手紙がひとつ。切手も名前もなく、急いだ字で三つの言葉だけ。",
            "ミラ: 夜明け前に、灯籠の丘で。住所じゃなくて、挑戦状みたい。",
        }.Select(entry => JpLineBreaker.BreakLines(entry, 18))));

    public static Language For(string code) => code switch { "ru" => Russian, "ja" => Japanese, _ => English };

    private static Dictionary<string, string?> Table(params string?[] texts) =>
        Keys.Zip(texts).ToDictionary(pair => pair.First, pair => pair.Second);
}
