using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Plays a chapter, one step at a time. A step is prepared in one go: every module asks for its resources, they load, every module
/// schedules its commands on a fresh timeline, and that timeline replaces the old one. Then it advances with the frames.
/// </summary>
/// <param name="input">What the reader does; modules read it too.</param>
public sealed class Engine(Input input)
{
    /// <summary>Frames after a jump in which time stands still, so that a slow start isn't skipped over.</summary>
    private const int HeldFrames = 2;

    /// <summary>A story that jumps in a circle must not hold up the frame.</summary>
    private const int StepsPerFrame = 20;

    private readonly StoryVariables variables = new();
    private readonly HashSet<Command> executed = [];

    /// <summary>How each module failed last: said once, not in every frame.</summary>
    private readonly Dictionary<IModule, string> failures = [];

    // Replaced as a whole, so that a walk goes on undisturbed when a module leaves during it.
    private IModule[] modules = [];

    private Chapter? chapter;
    private CommandAnimator animator = new();
    private Preparation? pending;
    private ResourceSet? resources;
    private ResourceProvider? resourceSource;
    private Dictionary<string, string> reportedVariables = [];
    private bool variablesTouched;
    private bool running;
    private bool advancing;
    private int heldFrames;
    private float storyTime;
    private Action<IModule>? updateModule;

    /// <summary>The command at which the present step is to start as soon as the story runs.</summary>
    private string? startAt;

    public Input Input => input;

    /// <summary>The window's size in pixels.</summary>
    public (int Width, int Height) Screen { get; set; }

    /// <summary>Whether a control lies under the pointer. The story gets only the taps that no control takes.</summary>
    public Func<bool> IsPointerOverControls { get; set; } = () => false;

    /// <summary>The real length of this frame in seconds, also while the story's time is held.</summary>
    public float FrameTime { get; private set; }

    /// <summary>A step is being prepared; until it is, the engine refuses to go elsewhere.</summary>
    public bool IsPreparing => pending is not null;

    public bool IsPlaying => running && !IsPreparing;

    /// <summary>Holds the timeline; the modules live on.</summary>
    public bool Paused
    {
        get => !running;
        set => running = !value;
    }

    public bool Enabled
    {
        get;
        set
        {
            field = value;
            Notify(module => module.SetEnabled(value));
        }
    } = true;

    /// <summary>The pointer lies inside the window.</summary>
    public bool IsPointerOnScreen =>
        input.Pointer is { X: >= 0, Y: >= 0 } pointer && pointer.X < Screen.Width && pointer.Y < Screen.Height;

    /// <summary>The story's variables, to read and to change. Listeners hear of changes in the next frame.</summary>
    public Dictionary<string, string> Variables
    {
        get
        {
            variablesTouched = true;
            return variables.Values;
        }
    }

    /// <summary>What the application knows, such as the products the reader owns. Comes before story variables of the same name.</summary>
    public Dictionary<string, string> VariableOverrides => variables.Overrides;

    /// <summary>Adds a module at the end. Each class can be registered once: the earlier one stays, unless it is to be replaced.</summary>
    public void RegisterModule(IModule module, bool replace = false)
    {
        var earlier = Array.Find(modules, other => other.GetType() == module.GetType());
        if (earlier is null || replace)
            modules = [.. modules.Where(other => other != earlier), module];
    }

    public void UnregisterModule(IModule module) => modules = [.. modules.Where(other => other != module)];

    /// <summary>The registered module of this class, if any.</summary>
    public T? Find<T>() where T : class, IModule => modules.OfType<T>().FirstOrDefault();

    /// <summary>
    /// Handles one kind of command with two calls instead of a module: one while a step is prepared, one when the story gets there,
    /// at most once for each command and start of its step. Replaces an earlier registration for the same kind.
    /// </summary>
    public void RegisterExtraCommand<T>(Action<T>? onPrepare, Action<T>? onApply) where T : Command =>
        RegisterModule(new ExtraCommandModule<T>(onPrepare, onApply), replace: true);

    /// <summary>Lets the shell take taps that no module wants, one function at a time. It returns whether it took the tap.</summary>
    public void RegisterExtraInput(Func<Tap, bool> onInput)
    {
        UnregisterExtraInput(onInput);
        RegisterModule(new ExtraInputModule(onInput));
    }

    public void UnregisterExtraInput(Func<Tap, bool> onInput)
    {
        if (Find<ExtraInputModule>() is { } module && module.Handler == onInput)
            UnregisterModule(module);
    }

    public void ApplySettings(EngineSettings settings) => Notify(module => module.ApplySettings(settings));

    /// <summary>Makes this the chapter to play, from a clean state. Nothing plays before <see cref="Load"/>.</summary>
    public void SetChapter(Chapter? newChapter)
    {
        Reset();
        chapter = newChapter;
        if (chapter is not null)
            NameChoices(chapter);
    }

    /// <summary>Stops everything and forgets the chapter and its variables.</summary>
    public void Reset()
    {
        StopAll();
        if (pending is not null)
            pending.Cancelled = true;
        chapter = null;
        running = false;
        animator.Reset();
        variables.Values.Clear();

        // An empty step, in which all modules return to their empty state.
        Prepare([], null, null, null);
    }

    /// <summary>
    /// Starts playing at a step, at a command inside one, or at the beginning of the chapter. An unknown id changes nothing but stops the
    /// sound; a story that is just being prepared goes on. <paramref name="onReady"/> runs in any case.
    /// </summary>
    public void Load(string? id, Action? onReady = null)
    {
        if (IsPreparing)
        {
            onReady?.Invoke();
            return;
        }

        StopAll();
        if (FindStep(id) is >= 0 and var step)
            PlayStep(step, play: true, null, onReady);
        else if (FindStepOf(id) is >= 0 and var holder)
            PlayStep(holder, play: true, id, onReady);
        else
            onReady?.Invoke();
    }

    /// <summary>Moves the story to another step, or to a command of the present one. Refused while a step is being prepared.</summary>
    public void Jump(string? id, bool play = true)
    {
        if (IsPreparing)
            return;

        if (FindStep(id) is >= 0 and var step)
        {
            PlayStep(step, play, null, null);
            return;
        }
        running = play;
        startAt = null;
        heldFrames = HeldFrames;
        animator.Jump(id, play);
    }

    /// <summary>Plays the rest of the current section at once. False when there was none, or the story doesn't run.</summary>
    public bool SkipToEnd() => running && animator.SkipToEnd();

    /// <summary>Whether the id names a place in the story.</summary>
    public bool HasId(string? id) => chapter is null ? animator.HasEvent(id) : FindStep(id) >= 0 || FindStepOf(id) >= 0;

    public bool EvaluateCondition(string? condition) => variables.Compare(condition);

    public string? EvaluateValue(string? expression) => variables.Eval(expression);

    /// <summary>Replaces the variable tags of a story text by their values.</summary>
    public string? InsertVariables(string? text) => variables.Insert(text);

    /// <summary>
    /// Runs a story statement, only once for each command until the next step, however often the timeline passes it. Without a command it
    /// always runs.
    /// </summary>
    public void ExecuteOnce(Command? command, string? statement)
    {
        if (command is null || executed.Add(command))
            variables.Execute(statement);
    }

    /// <summary>Moves the story on by one frame.</summary>
    public void Update(float seconds)
    {
        if (!Enabled)
            return;

        FrameTime = seconds;
        storyTime = heldFrames > 0 ? 0 : seconds;
        heldFrames = Math.Max(0, heldFrames - 1);

        Advance(storyTime);
        if (variablesTouched)
            ReportVariables();
        if (input.WentDown && IsPointerOnScreen && !IsPointerOverControls())
            PassOn(new Tap((int)input.Pointer.X, (int)input.Pointer.Y, Screen.Width, Screen.Height));

        // Kept, so that a frame in which nothing happens allocates nothing.
        updateModule ??= module => module.UpdateModule(animator, storyTime);
        Notify(updateModule);
    }

    /// <summary>Moves the timeline. Where its events lead to another step, that begins at once, so that no frame is empty.</summary>
    private void Advance(float seconds)
    {
        if (advancing)
            return;

        advancing = true;
        CommandAnimator? played = null;
        for (var steps = 0; running && played != animator && steps < StepsPerFrame; steps++)
        {
            played = animator;
            if (startAt is not null)
                played.Jump(startAt, isPlaying: true);
            startAt = null;
            played.Tick(steps == 0 ? seconds : 0);
        }
        advancing = false;
    }

    private void ReportVariables()
    {
        variablesTouched = false;
        var values = variables.Values;
        if (values.Count == reportedVariables.Count && !values.Except(reportedVariables).Any())
            return;
        reportedVariables = new(values);
        Notify(module => module.OnVariablesChanged(values));
    }

    /// <summary>Offers a tap to one module after another, until one takes it.</summary>
    private void PassOn(Tap tap)
    {
        if (Array.Exists(modules, module => module.IsBusy))
            return;
        foreach (var module in modules)
            if (module.OnInput(tap))
                return;
    }

    private int FindStep(string? id) => chapter is null ? -1 : Array.FindIndex(chapter.states, step => id is null || step.id == id);

    private int FindStepOf(string? commandID) => chapter is null
        ? -1
        : Array.FindIndex(chapter.states, step => Array.Exists(step.commands, command => command?.id == commandID));

    private void PlayStep(int index, bool play, string? commandID, Action? onReady)
    {
        running = play;
        animator.Reset();
        var next = index + 1 < chapter!.states.Length ? chapter.states[index + 1].id : null;
        Prepare(chapter.states[index].commands, next, commandID, onReady);
    }

    /// <summary>Prepares commands and lets them take over once their resources have loaded, which can be at once.</summary>
    private void Prepare(Command?[] script, string? nextStepID, string? commandID, Action? onReady)
    {
        var preparation = pending = new Preparation();
        var commands = LegacyCommandConverter.Convert(script, nextStepID);
        var loading = new ResourceSet();
        Notify(module => module.Preload(commands, loading));

        // What both steps need moves over; what is left is freed once nothing shows it any more.
        var outdated = resources;
        if (resourceSource == ResourceProvider.Current)
            loading.TakeOver(outdated, keepRecent: true);
        resourceSource = ResourceProvider.Current;

        loading.Load(() =>
        {
            if (preparation.Cancelled)
            {
                loading.UnloadAll();
                onReady?.Invoke();
                return;
            }

            Begin(Schedule(commands, loading), commandID);
            resources = loading;
            pending = null;
            outdated?.UnloadAll();
            Advance(0);
            onReady?.Invoke();
        });
    }

    private CommandAnimator Schedule(Command[] commands, ResourceSet loaded)
    {
        var timeline = new CommandAnimator(EvaluateCondition);
        timeline.AddEvent(null, 0, _ => Notify(module => module.BeginCommands(timeline, commands, loaded)));
        foreach (var command in commands)
        {
            var handled = false;
            Notify(module => handled |= module.Apply(timeline, command, loaded));
            if (!handled && !string.IsNullOrEmpty(command.id))
                timeline.AddEvent(command.id, command.startTime, _ => { });
        }
        return timeline;
    }

    private void Begin(CommandAnimator timeline, string? commandID)
    {
        executed.Clear();
        animator = timeline;
        startAt = commandID;
        heldFrames = HeldFrames;

        // Runs the first event only. The first tick runs it again, which modules count on.
        animator.Jump(null, isPlaying: false);
    }

    /// <summary>Gives choices without a key one that stays the same as long as the chapter does.</summary>
    private static void NameChoices(Chapter chapter)
    {
        var group = 0;
        foreach (var step in chapter.states)
        {
            var unnamed = step.commands.OfType<Commands.Choice>().Where(choice => string.IsNullOrEmpty(choice.purchaseID)).ToArray();
            for (var i = 0; i < unnamed.Length; i++)
                unnamed[i].purchaseID = $"choice_{chapter.id}_{group}_{i}";
            if (unnamed.Length > 0)
                group++;
        }
    }

    private void StopAll() => Notify(module => module.StopAll());

    /// <summary>Calls every module. One that fails doesn't keep the others from their work.</summary>
    private void Notify(Action<IModule> call)
    {
        foreach (var module in modules)
            try
            {
                call(module);
            }
            catch (Exception exception)
            {
                if (failures.GetValueOrDefault(module) != exception.Message)
                    Log.Error($"The story's {module.GetType().Name} module failed", exception);
                failures[module] = exception.Message;
            }
    }

    private sealed class Preparation
    {
        public bool Cancelled;
    }
}
