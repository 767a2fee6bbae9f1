using System.Numerics;
using Storvane.Host;

namespace Storvane.Player.Tests;

/// <summary>Plays a chapter without a screen: what would be shown is in its properties. Time passes only by its calls.</summary>
internal sealed class Reader : IContentView, IFlowListener
{
    private readonly Input _input = new() { Pointer = new Vector2(10, 20) };
    private readonly Surroundings _surroundings = new();

    public Reader(Chapter chapter, params Func<Engine, IModule>[] modules)
    {
        Engine = new Engine(_input) { Screen = (100, 100) };
        Content = new Content(Engine) { View = this, Listener = this };
        IModule[] all = [Content, new QTE(Engine), .. modules.Select(make => make(Engine)), _surroundings, new General(Engine)];
        foreach (var module in all)
            Engine.RegisterModule(module);
        Engine.SetChapter(chapter);
    }

    public Engine Engine { get; }
    public Content Content { get; }

    public string? Line { get; private set; }
    public bool TextBox { get; private set; }
    public bool Ready { get; private set; }
    public bool Auto { get; private set; }
    public bool Typing { get; private set; }

    /// <summary>Whether lines are typed letter by letter. Typing then only ends when it is completed.</summary>
    public bool TypesLines { get; set; }

    public List<(string? Text, Action Take)> Questions { get; } = [];
    public List<Action<bool>> Popups { get; } = [];

    /// <summary>What the last dialog or talk said.</summary>
    public string? Heard { get; private set; }

    public Action<bool>? Chat { get; private set; }
    private Action<string>? _showEmotion;

    /// <summary>What the story has reported, except for new positions.</summary>
    public List<string> Reports { get; } = [];

    /// <summary>The last saved position and its variables.</summary>
    public (string Position, Dictionary<string, string> Variables)? Save { get; private set; }

    /// <summary>Refuses options while set.</summary>
    public bool RefusesChoices { get; set; }

    /// <summary>Pauses the story with each option, as for a dialog of the application.</summary>
    public bool PausesAtChoices { get; set; }

    /// <summary>All that can be seen and heard, and what the story knows: line, options, popups, objects, music, variables.</summary>
    public string Sight => string.Join(" | ",
        TextBox ? Line : "",
        string.Join(",", Questions.Select(question => question.Text)),
        $"popups {Popups.Count}",
        _surroundings.Sight,
        string.Join(",", Engine.Variables.Where(pair => pair.Key != StepNotes.Variable)
            .OrderBy(pair => pair.Key, StringComparer.Ordinal).Select(pair => $"{pair.Key}={pair.Value}")));

    public Reader Start(string? position = null, Dictionary<string, string>? variables = null)
    {
        foreach (var (name, value) in variables ?? [])
            Engine.Variables[name] = value;
        Engine.Load(position);
        return Wait();
    }

    /// <summary>Lets time pass in steps of a tenth of a second, at least until the engine stops holding it.</summary>
    public Reader Wait(float seconds = 0.3f)
    {
        for (var frame = 0; frame < MathF.Round(seconds * 10); frame++)
            Frame(0.1f);
        return this;
    }

    public Reader Frame(float seconds = 0)
    {
        Engine.Update(seconds);
        _input.NextFrame();
        return this;
    }

    public Reader Tap()
    {
        _input.WentDown = true;
        return Frame();
    }

    /// <summary>Taps until the page has been read and left.</summary>
    public Reader GoOn()
    {
        var saved = Save;
        for (var taps = 0; taps < 5 && Save == saved; taps++)
            Tap();
        return Wait();
    }

    public Reader Back()
    {
        _input.PressBack();
        return Frame();
    }

    /// <summary>Ends the talk, which may leave a trace in a face.</summary>
    public Reader Talk(bool yes, string? emotion = null)
    {
        var end = Chat!;
        Chat = null;
        if (emotion is not null)
            _showEmotion!(emotion);
        end(yes);
        return Wait();
    }

    public Reader Choose(string text)
    {
        Questions.Single(question => question.Text == text).Take();
        return Wait();
    }

    public Reader Answer(bool yes = true)
    {
        var popup = Popups[^1];
        Popups.Remove(popup);
        popup(yes);
        return Wait();
    }

    void IContentView.SetTextBoxVisible(bool visible) => TextBox = visible;

    void IContentView.SetText(string? speaker, string? text)
    {
        Line = string.IsNullOrEmpty(speaker) ? text : $"{speaker}: {text}";
        Typing = TypesLines;
    }

    void IContentView.SetBoxOpacity(float opacity) { }
    void IContentView.CompleteTyping() => Typing = false;
    bool IContentView.IsTypingDone => !Typing;
    void IContentView.SetAutoIndicator(bool auto) => Auto = auto;
    void IContentView.SetReadyIndicator(bool ready) => Ready = ready;
    void IContentView.ClearQuestions() => Questions.Clear();
    void IContentView.AddQuestion(string? text, string? purchaseID, string? label, Action onChoice) => Questions.Add((text, onChoice));
    void IContentView.CloseModals() => Popups.Clear();
    void IContentView.ShowPopup(string? title, string? text, Action onClose) => Open($"{title}: {text}", _ => onClose());
    void IContentView.ShowYesNoModal(string? title, string? text, Action onYes, Action onNo) =>
        Open($"{title}: {text}", yes => (yes ? onYes : onNo)());
    void IContentView.ShowBannerModal(Texture texture, Action onOK, Action onCancel) => Popups.Add(ok => (ok ? onOK : onCancel)());

    void IFlowListener.OnInput(string nextCommandId) => Keep(nextCommandId);

    bool IFlowListener.OnChoice(string? commandId, string nextCommandId, string? purchaseId)
    {
        if (!RefusesChoices)
            Keep(nextCommandId);
        Engine.Paused |= PausesAtChoices;
        return !RefusesChoices;
    }

    void IFlowListener.OnChapterEnd(string? commandId)
    {
        Reports.Add("chapter end");
        Keep(commandId!);
    }

    void IFlowListener.OnJumpToChapter(string? commandId, string? nextChapterId) => Reports.Add($"chapter {nextChapterId}");
    void IFlowListener.OnEpisodeEnd(string? commandId) => Reports.Add("episode end");
    void IFlowListener.OnPaused(bool paused) => Reports.Add(paused ? "paused" : "goes on");

    void IFlowListener.StartAIChat(AIChatRequest chat, Action<string> onEmotion, Action onDone)
    {
        Reports.Add($"chat {chat.Affection}");
        (Chat, _showEmotion, Heard) = (_ => onDone(), onEmotion, $"{chat.Name}: {chat.Text}");
    }

    void IFlowListener.StartAIYesNoChat(AIChatRequest chat, Action<string> onEmotion, Action<bool> onResult)
    {
        Reports.Add($"question {chat.Affection}");
        (Chat, _showEmotion) = (onResult, onEmotion);
    }

    private void Open(string words, Action<bool> answered)
    {
        Heard = words;
        Popups.Add(answered);
    }

    private void Keep(string position) => Save = (position, new(Engine.Variables));

    /// <summary>Stands for the scene and the sound: what is placed and which music plays.</summary>
    private sealed class Surroundings : IModule
    {
        private readonly SortedSet<string> _objects = [];
        private string? _music;

        public string Sight => $"{string.Join(",", _objects)} | {_music}";

        void IModule.BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources)
        {
            _objects.Clear();
            _music = null;
        }

        bool IModule.Apply(CommandAnimator animator, Command command, IResources resources)
        {
            if (command is Commands.CameraColor fade)
            {
                animator.AddLerp(fade.id, fade.startTime, fade.time, _ => { });
                return true;
            }

            Action? effect = command switch
            {
                Commands.AddObject add => () => _objects.Add(add.objectID!),
                Commands.RemoveObject remove => () => _objects.Remove(remove.objectID!),
                Commands.PlayBGM play => () => _music = play.name,
                _ => null,
            };
            if (effect != null)
                animator.AddEvent(command.id, command.startTime, _ => effect());
            return effect != null;
        }
    }
}
