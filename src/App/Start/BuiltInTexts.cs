using System.Globalization;
using Storvane.Player;

namespace Storvane.App;

/// <summary>
/// The program's own texts. They are used before the service has sent its texts, and for those that it lacks.
/// </summary>
public static class BuiltInTexts
{
    private static readonly (string Key, string English, string Russian, string Japanese)[] Texts =
    [
        (MessageKeys.Ok, "OK", "Хорошо", "OK"),
        (MessageKeys.Yes, "Yes", "Да", "はい"),
        (MessageKeys.No, "No", "Нет", "いいえ"),
        (MessageKeys.Submit, "Send", "Отправить", "送る"),
        (MessageKeys.Continue, "Continue", "Продолжить", "つづける"),
        (MessageKeys.StoryList, "More stories", "Другие истории", "ほかの物語"),
        (MessageKeys.ChapterEnd, "The chapter ends here.", "Глава окончена.", "この章はここまでです。"),
        (MessageKeys.RestartFree, "Read it again", "Прочитать ещё раз", "もう一度読む"),
        (MessageKeys.RestartTicket, "Read it again", "Прочитать ещё раз", "もう一度読む"),
        (MessageKeys.GameEnd, "You have read to the end.", "Вы дочитали до конца.", "最後まで読みました。"),
        (MessageKeys.RestartChapter, "Read the chapter again", "Прочитать главу ещё раз", "この章をもう一度読む"),
        (MessageKeys.RestartEpisode, "Start over", "Начать сначала", "最初から読む"),
        (MessageKeys.SelectSeason, "Choose a season", "Выбрать сезон", "シーズンを選ぶ"),
        (MessageKeys.Seasons, "Seasons", "Сезоны", "シーズン"),
        ("BUTTON_CANCEL", "Cancel", "Отмена", "キャンセル"),
        ("NETWORK_DEFAULT_ERROR", "Something went wrong. Please try again later.",
            "Что-то пошло не так. Попробуйте ещё раз чуть позже.", "うまくいきませんでした。しばらくしてから、もう一度お試しください。"),
        ("NOT_ENOUGH_AVAILABLE_SPACE", "The disk is too full for the story. Free some space, then try again.",
            "На диске не хватает места для истории. Освободите немного и попробуйте ещё раз.",
            "空き容量が足りません。容量を空けてから、もう一度お試しください。"),
        ("CHOOSE_LANGUAGE", "Choose your language.", "Выберите язык.", "言語を選んでください。"),
        ("MAINTENANCE_MESSAGE", "Sorry, We are under maintenance.", "Извините, сейчас идут технические работы.", "ただいまメンテナンス中です。"),
        ("MAINTENANCE_TITLE", "Maintenance Underway!", "Идут технические работы", "メンテナンス中"),
        ("MAINTENANCE_MESSAGE2",
            "We’re currently performing maintenance to improve the performance of our games! We’ll be back online by {0}. " +
            "We deeply apologize for the trouble and appreciate your patience.",
            "Мы улучшаем наши игры и вернёмся к {0}. Просим прощения за неудобства и благодарим за терпение.",
            "ゲームをより快適にするため、メンテナンスを行っています。{0}ごろに再開します。ご不便をおかけしますが、もう少々お待ちください。"),
        ("FORCE_UPDATE_MESSAGE", "Seems like you are using an older app version. Update now for an improved new version!",
            "Похоже, у вас старая версия приложения. Обновите её: новая лучше!", "お使いのアプリは古いバージョンのようです。新しいバージョンに更新してください。"),
        ("BUTTON_NOT_NOW", "Not now", "Не сейчас", "あとで"),
        ("BUTTON_GET_MORE", "Get more", "Пополнить", "手に入れる"),
        ("TXT_CONFIRM_EXIT", "Leave now? Your place is kept.", "Выйти? Ваше место сохранится.", "終了しますか？　続きの場所は保存されます。"),
        ("SERVICE_IS_SLOW", "The answer is taking a while. You can wait, try again, or leave: your place is kept.",
            "Ответа долго нет. Можно подождать, попробовать ещё раз или выйти: ваше место сохранится.",
            "応答に時間がかかっています。このまま待つか、もう一度試すか、終了してください。続きの場所は保存されます。"),
        ("BUTTON_TRY_AGAIN", "Try again", "Ещё раз", "もう一度"),
        ("BUTTON_LEAVE", "Leave", "Выйти", "終了"),
        ("CDN_ERROR", "The story didn’t arrive. Please check your connection and try again.",
            "История не загрузилась. Проверьте соединение и попробуйте ещё раз.",
            "物語を読み込めませんでした。通信環境を確かめて、もう一度お試しください。"),
        ("MENU_SHOP", "Shop", "Магазин", "ショップ"),
        ("MENU_PROFILE", "Profile", "Профиль", "プロフィール"),
        ("MENU_SETTINGS", "Settings", "Настройки", "設定"),
        ("MENU_MINIGAME", "Minigame", "Мини-игра", "ミニゲーム"),
        ("MENU_MORE_STORIES", "More stories", "Другие истории", "ほかの物語"),
        ("SETTING_VOLUME", "Volume", "Громкость", "音量"),
        ("SETTING_TEXT_BACKGROUND", "Text background", "Фон текста", "テキストの背景"),
        ("SETTING_AUTO_SPEED", "Auto-play speed", "Скорость авточтения", "オート再生の速さ"),
        ("SETTING_TEXT_ANIMATION", "Text animation", "Анимация текста", "文字のアニメーション"),
        ("SETTING_ID_COPIED", "Copied", "Скопировано", "コピーしました"),
        ("SETTING_CHANGE_NAME", "Change name", "Изменить имя", "名前を変える"),
        ("SETTING_LANGUAGE", "Language", "Язык", "言語"),
        ("SHOP_TAB_RUBIES", "Rubies", "Рубины", "ルビー"),
        ("SHOP_TAB_TICKETS", "Tickets", "Билеты", "チケット"),
        ("SHOP_TAB_EXCHANGE", "Exchange", "Обмен", "交換"),
        ("SHOP_POINTS", "Points: {0}", "Очки: {0}", "ポイント：{0}"),
        ("SHOP_EARN_POINTS", "Earn points", "Получить очки", "ポイントを貯める"),
        ("SHOP_EMPTY", "There is nothing here at the moment.", "Сейчас здесь ничего нет.", "今は何もありません。"),
        ("JACKPOT_PLAY", "Tap to play", "Нажмите, чтобы сыграть", "タップしてあそぶ"),
        ("JACKPOT_STOP", "Tap to stop a reel", "Нажмите, чтобы остановить барабан", "タップしてリールを止める"),
        ("JACKPOT_LOSS", "Next time!", "Повезёт в другой раз!", "残念、また次回！"),
        ("JACKPOT_NEXT_PLAY", "The next play is ready in {0}", "Следующая игра через {0}", "次にあそべるまで {0}"),
        ("JACKPOT_NO_PLAY", "No more plays for now", "Пока игр больше нет", "今はもうあそべません"),
        ("REVIEW_TITLE", "How do you like it?", "Вам нравится?", "いかがですか？"),
        ("REVIEW_MESSAGE", "Your stars help us keep writing.", "Ваши звёзды помогают нам писать дальше.", "星をつけて、感想を教えてください。"),
    ];

    /// <summary>Sets the language by the name that its speakers give it; null stands for the language of the machine.</summary>
    public static void SetLanguage(string? name)
    {
        name ??= CultureInfo.CurrentUICulture.NativeName;
        var isJapanese = name.StartsWith("日本");
        var isRussian = name.StartsWith("рус", StringComparison.OrdinalIgnoreCase);
        LocalizedText.SetBuiltIn(Texts.ToDictionary(
            text => text.Key,
            text => isJapanese ? text.Japanese : isRussian ? text.Russian : text.English));
    }
}
