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

    private readonly Engine _engine;
    private readonly AutoMode _auto;

    /// <summary>The options that wait for an answer, in their order on the screen.</summary>
    private readonly List<Commands.Choice> _question = [];

    private bool _typingEnabled = true;
    private bool _paused;
    private bool _textShown;
    private bool _textBoxVisible;
    private bool _readyShown;
    private bool _talks;
    private int _openPopups;

    /// <summary>Where the next tap leads.</summary>
    private string? _waitNextID;

    /// <summary>Where a taken option leads as soon as the story plays again.</summary>
    private string? _deferredJumpID;

    private Commands.Text? _currentText;
    private (string? Speaker, string? Text) _shownLine;

    public Content(Engine engine)
    {
        _engine = engine;
        engine.Moved = place => Listener?.OnInput(place);
        _auto = new AutoMode(on => View?.SetAutoIndicator(on));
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

    /// <summary>Changes the face of the character with the given id, as a talk asks for it.</summary>
    public Action<string?, string>? SetExpression { get; set; }

    /// <summary>The names of all who speak in this chapter.</summary>
    public IEnumerable<string> Speakers => _engine.Script
        .Select(command => command is Commands.Text text ? text.speaker : (command as Commands.Content)?.speaker)
        .Distinct().Select(Fill).OfType<string>().Where(name => name != "");

    /// <summary>Whether any tap leads on from a page that has played out. Some pages wait for a tap on an object in the scene.</summary>
    public bool GoesOnWithTap => !_paused && (_talks || _waitNextID is { Length: > 0 });

    /// <summary>Whether auto mode leads on from this page. Some pages wait for a tap on an object all the same.</summary>
    public bool GoesOnByItself => _auto.IsOn && !_engine.Paused && (GoesOnWithTap || !_readyShown);

    /// <summary>Whether the reader talks with a character.</summary>
    public bool IsTalking => _talks;

    public bool IsBusy => _question.Count > 0 && !_talks || _openPopups > 0 || _deferredJumpID is not null;

    /// <summary>Hides the text box, so that the reader can look at the scene, until the next tap.</summary>
    public void Pause()
    {
        if (_engine.IsPlaying)
            SetPaused(true);
    }

    /// <summary>Lets lines go on by themselves. The flags say what a tap and what a question do to it.</summary>
    public void SetAutoMode(bool on, bool tapStopsAuto = true, bool interruptionEndsAuto = true)
    {
        _auto.Set(on);
        _auto.TapStops = tapStopsAuto;
        _auto.InterruptionEnds = interruptionEndsAuto;
    }

    public void Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        foreach (var banner in commands.OfType<Commands.Banner>())
            preloader.Register<TextureLoader>(banner.image ?? "");
    }

    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        // These commands don't name their target, so the section after them gets an id to jump to.
        var after = command is Commands.Popup or Commands.Banner or Commands.AIChat ? Command.NewId() : null;
        Action? effect = command switch
        {
            Commands.Text text => () => Show(text, animator.IsOnTheWay),
            Commands.HideText => () => _textShown = false,
            Commands.WaitInput wait => () => _waitNextID = wait.nextID,
            Commands.Choice choice => () => Offer(choice),
            Commands.Popup popup => () => Open(view => view.ShowPopup(Fill(popup.title), Fill(popup.text), () => Close(after))),
            Commands.PopupYesNo popup => () => Open(view =>
                view.ShowYesNoModal(Fill(popup.title), Fill(popup.text), () => Close(popup.nextYesID), () => Close(popup.nextNoID))),
            Commands.Banner banner => () => Show(banner, resources.Get<Texture>(banner.image ?? ""), after),
            Commands.ChapterEnd => () => Leave(listener => _engine.LeaveLastPage(() => listener.OnChapterEnd(command.id))),
            Commands.JumpToChapter jump => () => Leave(listener => listener.OnJumpToChapter(jump.id, jump.chapterId)),
            Commands.EpisodeEnd => () => Leave(listener => listener.OnEpisodeEnd(command.id)),
            Commands.AIChat chat => () => Start(chat, after),
            _ => null,
        };
        if (View is null || effect is null)
            return false;

        // What a jump or a resumed story passes doesn't happen again, but what it has left must be there. The expression that a talk has
        // left comes after all gestures of the page.
        if (command is Commands.Choice)
            animator.AddEvent(null, command.startTime, _ => Recall(command));

        var kind = command switch
        {
            Commands.ChapterEnd => EventKind.Ends,
            InputCommand => EventKind.Happens,
            _ => EventKind.Sets,
        };
        animator.AddEvent(command.id, command.startTime, _ => effect(), (command as Commands.Choice)?.condition, kind);
        if (command is InputCommand and not Commands.Choice)
            animator.AddSection(after, command is Commands.AIChat ? () => Recall(command) : null);
        return true;
    }

    public void BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources)
    {
        _paused = false;
        _textShown = false;
        _deferredJumpID = null;
        _currentText = null;
        _shownLine = default;
        EndQuestion();
        BeginPage();
    }

    public void BeginPage()
    {
        _waitNextID = null;
        if (_talks && _textShown)
            ShowLineAgain();
        EndTalk();
        if (_question.Exists(choice => _engine.Notes[choice] is null))
            EndQuestion();
        if (_openPopups > 0)
            View?.CloseModals();
        _openPopups = 0;
    }

    public void UpdateModule(CommandAnimator animator, float dt)
    {
        var visible = _textShown && !_paused;
        if (visible != _textBoxVisible)
            SetTextBoxVisible(visible);

        if (_deferredJumpID is { } deferred && _engine.IsPlaying)
        {
            _deferredJumpID = null;
            _engine.Follow(deferred);
            return;
        }

        var ready = animator.RemainingTime < Played && View?.IsTypingDone != false;
        if (ready != _readyShown)
            View?.SetReadyIndicator(ready);
        _readyShown = ready;

        if (!_engine.Paused && _auto.CountDown(_engine.FrameTime) && ready)
            Proceed();
        if (_paused && _engine.Input.TakeBack())
            SetPaused(false);
    }

    public void ApplySettings(EngineSettings settings)
    {
        View?.SetBoxOpacity(settings.textBackgroundAlpha);
        _auto.SetSpeed(settings.autoModeSpeed);
        _typingEnabled = settings.textAnimation;
    }

    /// <summary>Rewrites the line on screen, at once and whole, when the variables in it have changed.</summary>
    public void OnVariablesChanged(IReadOnlyDictionary<string, string> variables)
    {
        if (_currentText is null || !_textShown || Fill(_currentText) == _shownLine)
            return;
        _shownLine = Fill(_currentText);
        ShowLineAgain();
    }

    public bool OnInput(Tap tap)
    {
        if (_paused || !_auto.IsOn || !_auto.TapStops)
            return Proceed();
        _auto.Set(false);
        return true;
    }

    /// <summary>
    /// Goes on as far as one tap does: first whatever still plays or types is finished, only then the story moves. False when there was
    /// nothing to do.
    /// </summary>
    private bool Proceed()
    {
        if (_engine.IsPreparing)
            return false;
        if (_paused)
        {
            SetPaused(false);
            return false;
        }
        if (!_engine.IsPlaying || IsBusy)
            return false;

        var skipped = _engine.SkipToEnd();
        if (View?.IsTypingDone == false)
        {
            View.CompleteTyping();
            return true;
        }
        if (skipped)
            return true;
        if (_waitNextID is not { Length: > 0 } next)
            return false;

        _waitNextID = null;
        return _engine.Jump(next);
    }

    private void SetPaused(bool value)
    {
        _engine.Paused = value;
        Listener?.OnPaused(value);
        _paused = value;
    }

    private void SetTextBoxVisible(bool visible)
    {
        _textBoxVisible = visible;
        View?.SetTextBoxVisible(visible);
    }

    /// <param name="wasRead">Whether the reader has left the line behind, so that it only stays until the next one comes.</param>
    private void Show(Commands.Text text, bool wasRead)
    {
        _textShown = true;
        _currentText = text;
        _shownLine = Fill(text);
        View?.SetText(_shownLine.Speaker, _shownLine.Text);
        SetTextBoxVisible(true);
        _auto.StartLine(_shownLine.Text?.Length ?? 0);
        if (wasRead || text.disableTyping || !_engine.IsPlaying || !_typingEnabled)
            View?.CompleteTyping();
    }

    private void ShowLineAgain()
    {
        View?.SetText(_shownLine.Speaker, _shownLine.Text);
        View?.CompleteTyping();
    }

    private (string? Speaker, string? Text) Fill(Commands.Text text) => (Fill(text.speaker), Fill(text.text));

    private string? Fill(string? text) => _engine.InsertVariables(text);

    private void Offer(Commands.Choice choice)
    {
        if (_question.Contains(choice))
            return;
        _auto.Interrupt();
        _question.Add(choice);
        Show(choice);
    }

    private void Show(Commands.Choice choice) =>
        View?.AddQuestion(Fill(choice.text), choice.purchaseID, choice.label, () => Take(choice));

    private void EndQuestion()
    {
        if (_question.Count > 0)
            View?.ClearQuestions();
        _question.Clear();
    }

    private void Take(Commands.Choice choice)
    {
        if (!_engine.IsPlaying || string.IsNullOrEmpty(choice.nextID)
            || !_engine.LeavePage(choice.nextID, place => Listener?.OnChoice(choice.id, place, choice.purchaseID) != false))
            return;

        _auto.Resume();
        // The listener may have paused the story.
        if (_engine.IsPlaying)
            _engine.Follow(choice.nextID);
        else
            _deferredJumpID = choice.nextID;
    }

    private void Open(Action<IContentView> show)
    {
        if (View is null)
            return;
        _auto.Interrupt();
        _openPopups++;
        show(View);
    }

    private void Close(string? nextID)
    {
        _openPopups--;
        GoOn(nextID);
    }

    /// <summary>Goes on after a dialog or a talk. A question that stands under it still waits for its answer.</summary>
    private void GoOn(string? nextID)
    {
        // A reader who was led back has left others behind.
        _engine.Notes.EndQuestion(option => !_question.Contains(option));
        _question.ForEach(choice => _engine.Notes.Add(choice));
        if (_engine.IsPlaying && !string.IsNullOrEmpty(nextID))
            _engine.Jump(nextID, keepsQuestion: true);
        if (_question.Count == 0)
            _auto.Resume();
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

    /// <summary>Hands the story over to the application.</summary>
    private void Leave(Action<IFlowListener> report)
    {
        _auto.Set(false);
        if (Listener is not null)
            report(Listener);
    }

    private void Start(Commands.AIChat chat, string? after)
    {
        if (Listener is null || !_engine.Notes.Add(chat))
        {
            GoOn(after);
            return;
        }

        _auto.Interrupt();
        _talks = true;
        if (_question.Count > 0)
            View?.ClearQuestions();
        _ = int.TryParse(_engine.EvaluateValue(chat.affection), NumberStyles.Integer, CultureInfo.InvariantCulture, out var affection);
        var request = new AIChatRequest(chat.id, Fill(chat.text), chat.profile, affection, Fill(chat.name));
        if (chat is Commands.AIYesNoChat question)
            Listener.StartAIYesNoChat(request, ShowEmotion, yes => Answer(question.response, yes, after));
        else
            Listener.StartAIChat(request, ShowEmotion, () => EndChat(after));

        void ShowEmotion(string emotion)
        {
            _engine.Notes[chat] = emotion;
            SetExpression?.Invoke(chat.objectID, emotion);
        }
    }

    private void Answer(string? variable, bool yes, string? after)
    {
        if (!string.IsNullOrEmpty(variable))
            _engine.ExecuteOnce(null, $"{variable}={(yes ? 1 : 0)}");
        EndChat(after);
    }

    private void EndChat(string? after)
    {
        // The reader may have gone elsewhere meanwhile, by tapping something in the scene.
        if (!_talks)
            return;
        EndTalk();
        _question.ForEach(Show);
        GoOn(after);
    }

    private void EndTalk()
    {
        // It has shown the text box. The next update hides it if the story has no line to show.
        if (_talks)
            _textBoxVisible = true;
        _talks = false;
    }

    private void Recall(Command command)
    {
        if (_engine.Notes[command] is not { } note)
            return;
        if (command is Commands.Choice choice)
            Offer(choice);
        else if (command is Commands.AIChat { objectID: var partner } && note != "")
            SetExpression?.Invoke(partner, note);
    }
}
