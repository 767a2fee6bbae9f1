using System.Globalization;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Shows the reader the story's lines and asks for taps, choices and answers. It draws nothing itself: the view shows, the listener
/// hears where the story goes.
/// </summary>
public sealed class Content : IModule
{
    /// <summary>A section with less left than this (seconds) has played out.</summary>
    private const float Played = 0.01f;

    private readonly Engine engine;
    private readonly AutoMode auto;
    private readonly HashSet<Command> startedChats = [];
    private bool typingEnabled = true;
    private bool paused;
    private bool textShown;
    private bool textBoxVisible;
    private bool readyShown;
    private bool choiceShown;
    private int openPopups;

    /// <summary>Where the next tap leads.</summary>
    private string? waitNextID;

    /// <summary>Where a taken option leads as soon as the story plays again.</summary>
    private string? deferredJumpID;

    private Commands.Text? currentText;
    private (string? Speaker, string? Text) shownLine;

    public Content(Engine engine)
    {
        this.engine = engine;
        auto = new AutoMode(on => View?.SetAutoIndicator(on));
    }

    /// <summary>Where the story is read. Without one, commands of this module do nothing.</summary>
    public IContentView? View
    {
        get;
        set
        {
            field = value;
            value?.SetTextBoxVisible(false);
            value?.SetReadyIndicator(false);
        }
    }

    public IFlowListener? Listener { get; set; }

    public bool IsBusy => choiceShown || openPopups > 0 || deferredJumpID is not null;

    /// <summary>Hides the text box, so that the reader can look at the scene, until the next tap.</summary>
    public void Pause()
    {
        if (engine.IsPlaying)
            SetPaused(true);
    }

    /// <summary>Lets lines go on by themselves. The flags say what a tap and what a question do to it.</summary>
    public void SetAutoMode(bool on, bool tapStopsAuto = true, bool interruptionEndsAuto = true)
    {
        auto.Set(on);
        auto.TapStops = tapStopsAuto;
        auto.InterruptionEnds = interruptionEndsAuto;
    }

    public void Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        foreach (var banner in commands.OfType<Commands.Banner>())
            preloader.Register<TextureLoader>(banner.image ?? "");
        startedChats.Clear();
    }

    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        // Leads on after commands that don't say themselves where the story goes next.
        var after = command is Commands.Popup or Commands.Banner or Commands.AIChat ? Command.NewId() : null;
        Action? effect = command switch
        {
            Commands.Text text => () => Show(text),
            Commands.HideText => () => textShown = false,
            Commands.WaitInput wait => () => waitNextID = wait.nextID,
            Commands.Choice choice => () => Offer(choice),
            Commands.Popup popup => () => Open(view => view.ShowPopup(popup.title, popup.text, () => Close(after))),
            Commands.PopupYesNo popup => () => Open(view =>
                view.ShowYesNoModal(popup.title, popup.text, () => Close(popup.nextYesID), () => Close(popup.nextNoID))),
            Commands.Banner banner => () => Show(banner, resources.Get<Texture>(banner.image ?? ""), after),
            Commands.ChapterEnd => () => Leave(listener => listener.OnChapterEnd(command.id)),
            Commands.JumpToChapter jump => () => Leave(listener => listener.OnJumpToChapter(jump.id, jump.chapterId)),
            Commands.EpisodeEnd => () => Leave(listener => listener.OnEpisodeEnd(command.id)),
            Commands.AIChat chat => () => Start(chat, after),
            _ => null,
        };
        if (View is null || effect is null)
            return false;

        var kind = command is InputCommand ? EventKind.Happens : EventKind.Sets;
        animator.AddEvent(command.id, command.startTime, _ => effect(), (command as Commands.Choice)?.condition, kind);
        if (command is InputCommand and not Commands.Choice)
            animator.AddSection(after);
        return true;
    }

    public void BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources)
    {
        paused = false;
        textShown = false;
        waitNextID = null;
        deferredJumpID = null;
        currentText = null;
        shownLine = default;
        ClearQuestions();
        if (openPopups > 0)
            View?.CloseModals();
        openPopups = 0;
    }

    public void UpdateModule(CommandAnimator animator, float dt)
    {
        var visible = textShown && !paused;
        if (visible != textBoxVisible)
            SetTextBoxVisible(visible);

        if (deferredJumpID is not null && engine.IsPlaying)
        {
            Choose(deferredJumpID);
            return;
        }

        var ready = animator.RemainingTime < Played && View?.IsTypingDone != false;
        if (ready != readyShown)
            View?.SetReadyIndicator(ready);
        readyShown = ready;

        if (!engine.Paused && auto.CountDown(engine.FrameTime) && ready)
            Proceed();
        if (paused && engine.Input.TakeBack())
            SetPaused(false);
    }

    public void ApplySettings(EngineSettings settings)
    {
        View?.SetBoxOpacity(settings.textBackgroundAlpha);
        auto.SetSpeed(settings.autoModeSpeed);
        typingEnabled = settings.textAnimation;
    }

    /// <summary>Rewrites the line on screen, at once and whole, when the variables in it have changed.</summary>
    public void OnVariablesChanged(IReadOnlyDictionary<string, string> variables)
    {
        if (currentText is null || !textShown || Fill(currentText) == shownLine)
            return;
        shownLine = Fill(currentText);
        View?.SetText(shownLine.Speaker, shownLine.Text);
        View?.CompleteTyping();
    }

    public bool OnInput(Tap tap)
    {
        if (!auto.IsOn || !auto.TapStops)
            return Proceed();
        auto.Set(false);
        return true;
    }

    /// <summary>
    /// Goes on as far as one tap does: first whatever still plays or types is finished, only then the story moves. False when there was
    /// nothing to do.
    /// </summary>
    private bool Proceed()
    {
        if (engine.IsPreparing)
            return false;
        if (paused)
        {
            SetPaused(false);
            return false;
        }
        if (!engine.IsPlaying || choiceShown || openPopups > 0)
            return false;

        var skipped = engine.SkipToEnd();
        if (View?.IsTypingDone == false)
        {
            View.CompleteTyping();
            return true;
        }
        if (skipped)
            return true;
        if (waitNextID is not { } next)
            return false;

        Listener?.OnInput(next);
        waitNextID = null;
        engine.Jump(next);
        return true;
    }

    private void SetPaused(bool value)
    {
        engine.Paused = value;
        Listener?.OnPaused(value);
        paused = value;
    }

    private void SetTextBoxVisible(bool visible)
    {
        textBoxVisible = visible;
        View?.SetTextBoxVisible(visible);
    }

    private void Show(Commands.Text text)
    {
        textShown = true;
        currentText = text;
        shownLine = Fill(text);
        View?.SetText(shownLine.Speaker, shownLine.Text);
        SetTextBoxVisible(true);
        auto.StartLine(shownLine.Text?.Length ?? 0);
        if (text.disableTyping || !engine.IsPlaying || !typingEnabled)
            View?.CompleteTyping();
    }

    private (string? Speaker, string? Text) Fill(Commands.Text text) =>
        (engine.InsertVariables(text.speaker), engine.InsertVariables(text.text));

    private void Offer(Commands.Choice choice)
    {
        auto.Interrupt();
        choiceShown = true;
        View?.AddQuestion(engine.InsertVariables(choice.text), choice.purchaseID, choice.label, () => Take(choice));
    }

    private void Take(Commands.Choice choice)
    {
        if (!engine.IsPlaying || string.IsNullOrEmpty(choice.nextID))
            return;
        if (Listener?.OnChoice(choice.id, choice.nextID, choice.purchaseID) == false)
            return;

        // The listener may have paused the story.
        if (engine.IsPlaying)
            Choose(choice.nextID);
        else
            deferredJumpID = choice.nextID;
    }

    private void Choose(string nextID)
    {
        deferredJumpID = null;
        waitNextID = null;
        ClearQuestions();
        auto.Resume();
        engine.Jump(nextID);
    }

    private void ClearQuestions()
    {
        if (choiceShown)
            View?.ClearQuestions();
        choiceShown = false;
    }

    private void Open(Action<IContentView> show)
    {
        if (View is null)
            return;
        auto.Interrupt();
        openPopups++;
        show(View);
    }

    private void Close(string? nextID)
    {
        openPopups--;
        GoOn(nextID);
    }

    private void GoOn(string? nextID)
    {
        if (engine.IsPlaying && !string.IsNullOrEmpty(nextID))
            engine.Jump(nextID);
        if (!choiceShown)
            auto.Resume();
    }

    private void Show(Commands.Banner banner, Texture? picture, string? after) => Open(view =>
    {
        if (picture is null)
            Close(after);
        else
            view.ShowBannerModal(picture, () => Follow(banner.url, after), () => Close(after));
    });

    private void Follow(string? url, string? after)
    {
        if (!string.IsNullOrEmpty(url))
            Desktop.OpenAddress(url);
        Close(after);
    }

    /// <summary>The shell takes over the story.</summary>
    private void Leave(Action<IFlowListener> report)
    {
        auto.Set(false);
        if (Listener is not null)
            report(Listener);
    }

    private void Start(Commands.AIChat chat, string? after)
    {
        if (Listener is null || !startedChats.Add(chat))
        {
            GoOn(after);
            return;
        }

        auto.Interrupt();
        _ = int.TryParse(engine.EvaluateValue(chat.affection), NumberStyles.Integer, CultureInfo.InvariantCulture, out var affection);
        var request = new AIChatRequest(chat.id, chat.text, chat.profile, affection, chat.name);
        if (chat is Commands.AIYesNoChat question)
            Listener.StartAIYesNoChat(request, ShowEmotion, yes => Answer(question.response, yes, after));
        else
            Listener.StartAIChat(request, ShowEmotion, () => GoOn(after));

        void ShowEmotion(string emotion) => engine.Find<Scene2D>()?.SetObjectVariable(chat.objectID, "expression", emotion);
    }

    private void Answer(string? variable, bool yes, string? after)
    {
        if (!string.IsNullOrEmpty(variable))
            engine.ExecuteOnce(null, $"{variable}={(yes ? 1 : 0)}");
        GoOn(after);
    }
}
