using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>
/// Plays the drama of a folder, chapter after chapter, and answers what the story asks of the application meanwhile:
/// prices and purchases, chapter ends, names and chats. The application's own start-up will take its place.
/// </summary>
internal sealed class Opener : IFlowListener, IGameUIListener
{
    public const int DramaId = 1, EpisodeId = 1;
    private const int SaveSlot = 1;

    private readonly StoryPlayer _player;
    private readonly DramaData _drama;
    private readonly StoryFolder _story;
    private readonly ApiClient _service;
    private readonly IReadOnlyDictionary<string, string> _texts;
    private readonly LocalStore _store;
    private readonly Action _close;
    private Dictionary<string, string> _variables;
    private Backlog _backlog;
    private int _chapter;
    private int _rubies;
    private bool _asking;
    private LocalProduct[] _products = [];

    public Opener(
        StoryPlayer player, DramaData drama, StoryFolder story, ApiClient service, IReadOnlyDictionary<string, string> texts,
        LocalStore store, Action close)
    {
        (_player, _drama, _story, _service, _texts, _store, _close) = (player, drama, story, service, texts, store, close);
        _variables = AtFirst();
        _backlog = NewBacklog();
        player.Content.Listener = this;
        player.Ui.Listener = this;
        player.Ui.JapaneseLayout = drama.lang == "ja";
        player.Engine.ApplySettings(new EngineSettings { textBackgroundAlpha = .75f });
    }

    private DramaData.Chapter[] Chapters => _drama.episodes![0].chapters!;

    /// <summary>Asks the service what the reader owns, then begins a chapter.</summary>
    public async Task Start(int chapter)
    {
        var progress = await _service.LoadGameProgress(DramaId, EpisodeId, chapter + 1, SaveSlot);
        Account(progress.Status, progress.LocalProducts);
        await Play(chapter);
    }

    private void Account(UserStatus? status, IReadOnlyList<LocalProduct?>? products)
    {
        _rubies = status?.Ruby ?? _rubies;
        _products = [.. (products ?? []).OfType<LocalProduct>()];
    }

    private async Task Play(int chapter)
    {
        _chapter = chapter;
        var file = Chapters[chapter];
        await _story.WhenMade(file);
        StoryDataLoader.LoadScene2DData(file.modules!["Scene2D"], scene => StoryDataLoader.LoadChapter(file.path, script =>
        {
            if (scene is null || script is null)
            {
                _player.Ui.ShowPopup(null, "chapter data load error", _close);
                return;
            }
            _player.Scene.SetCanvasSize(scene.width, scene.height);
            _player.Scene.SetLayers(scene.layers);
            _player.Scene.SetDescriptions(scene.descriptions);
            _player.Engine.SetChapter(script);
            foreach (var (name, value) in _variables)
                _player.Engine.Variables[name] = value;
            _backlog = NewBacklog();
            _player.Engine.Load(null);
        }));
    }

    private Backlog NewBacklog()
    {
        var backlog = new Backlog(_player.Engine, _store, _drama.lang == "ja");
        _player.Engine.RegisterModule(backlog, replace: true);
        return backlog;
    }

    /// <summary>What the reader did goes on with them into the next chapter.</summary>
    private void GoOn(int chapter)
    {
        _player.Ui.CloseModals();
        _variables = new Dictionary<string, string>(_player.Engine.Variables);
        Begin(Play(chapter));
    }

    private void Restart(int chapter)
    {
        _player.Ui.CloseModals();
        Begin(Play(chapter));
    }

    /// <summary>Whoever reads the story anew has done nothing in it yet.</summary>
    private void StartOver()
    {
        _variables = AtFirst();
        Restart(0);
    }

    private Dictionary<string, string> AtFirst() => new() { ["player"] = _drama.defaultPlayerName ?? "" };

    private async Task Buy(string key, Action onPurchased)
    {
        var reply = await _service.RequestLocalPurchase(key, 1, DramaId, EpisodeId, _chapter + 1);
        Account(reply.Status, reply.LocalProducts);
        onPurchased();
    }

    private async Task AskName(AIChatRequest chat, Action onDone)
    {
        if (await Ask(chat.Name, chat.Text) is { Length: > 0 } name)
            _player.Engine.Variables["player"] = name;
        onDone();
    }

    /// <summary>Takes turns with a character until it has said its last word.</summary>
    private async Task Chat(AIChatRequest chat, Action<string> onEmotion, Action onDone)
    {
        var conversation = Guid.NewGuid().ToString();
        var line = chat.Text;
        for (var finished = false; !finished;)
        {
            var said = await Ask(chat.Name, line);
            var reply = await _service.RequestAIChat(
                DramaId, conversation, chat.CommandId ?? "", chat.Profile, ChatMessageType.Chat, chat.Affection, said);
            var answer = reply.Answer;
            if (!string.IsNullOrEmpty(answer?.Emotion))
                onEmotion(answer.Emotion);
            line = answer?.Message?.Replace("[MC]", _player.Engine.Variables["player"]);
            finished = answer?.Finished ?? true;
        }
        await Say(chat.Name, line);
        onDone();
    }

    /// <summary>Shows a line and waits for what the reader types under it.</summary>
    private async Task<string> Ask(string? speaker, string? text)
    {
        var answered = new TaskCompletionSource<string>();
        _asking = true;
        _player.Ui.SubmitHandler = typed => answered.TrySetResult(typed.Trim());
        _player.Ui.SetText(speaker, text);
        _player.Ui.SetTextBoxVisible(true);
        var answer = await answered.Task;
        _asking = false;
        _player.Ui.SubmitHandler = null;
        return answer;
    }

    /// <summary>Shows a line until the reader taps it away.</summary>
    private async Task Say(string? speaker, string? text)
    {
        var read = new TaskCompletionSource();
        bool OnTap(Tap tap) => read.TrySetResult();
        _player.Ui.SetText(speaker, text);
        _player.Engine.RegisterExtraInput(OnTap);
        await read.Task;
        _player.Engine.UnregisterExtraInput(OnTap);
    }

    /// <summary>Lets a conversation with the service run; when it fails, the reader is told and the story stays where it is.</summary>
    private async void Begin(Task work)
    {
        try
        {
            await work;
        }
        catch (Exception error)
        {
            Log.Error("The story's opener failed", error);
            _player.Ui.ShowPopup(null, (error as ServiceException)?.Message ?? error.GetType().Name, () => { });
        }
    }

    void IFlowListener.OnInput(string nextCommandId) { }

    bool IFlowListener.OnChoice(string? commandId, string nextCommandId, string? purchaseId) => true;

    void IFlowListener.OnChapterEnd(string? commandId) =>
        _player.Ui.ShowChapterEnd(freeRestart: true, () => Restart(_chapter), () => GoOn(_chapter + 1), _close);

    void IFlowListener.OnJumpToChapter(string? commandId, string? nextChapterId) =>
        GoOn(Math.Max(0, Array.FindIndex(Chapters, chapter => chapter.id == nextChapterId)));

    void IFlowListener.OnEpisodeEnd(string? commandId) =>
        _player.Ui.ShowGameEnd(() => Restart(_chapter), StartOver, null, _close);

    void IFlowListener.OnPaused(bool paused) { }

    void IFlowListener.StartAIChat(AIChatRequest chat, Action<string> onEmotion, Action onDone) =>
        Begin(chat.Profile == "name" ? AskName(chat, onDone) : Chat(chat, onEmotion, onDone));

    void IFlowListener.StartAIYesNoChat(AIChatRequest chat, Action<string> onEmotion, Action<bool> onResult) =>
        _player.Ui.ShowYesNoModal(chat.Name, chat.Text, () => onResult(true), () => onResult(false));

    int IGameUIListener.GetQuestionPrice(string? purchaseId) =>
        _products.FirstOrDefault(product => product.Key == purchaseId) is { PurchasedCount: 0 } product ? product.RubyPrice : 0;

    void IGameUIListener.PurchaseQuestion(string? purchaseId, Action onPurchased) =>
        _player.Ui.ShowYesNoModal(null, string.Format(_texts["PAID_CHOICE"], _rubies),
            () => Begin(Buy(purchaseId!, onPurchased)), () => { });

    string? IGameUIListener.GetBacklogText() => _backlog.GetText();

    void IGameUIListener.OnTextBoxVisible(bool visible)
    {
        // The story hides it where it has no line to show, but the reader answers there.
        if (!visible && _asking && !_player.Engine.Paused)
            _player.Ui.SetTextBoxVisible(true);
    }

    void IGameUIListener.OnQuestionsVisible(bool visible) { }

    void IGameUIListener.OnBacklogVisible(bool visible) => _player.Engine.Paused = visible;
}
