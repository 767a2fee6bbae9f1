namespace Storvane.Player;

/// <summary>
/// Does the work of some kinds of commands. The engine itself doesn't know what any command means: it asks its modules,
/// always in the order in which they were registered. A module implements what it needs.
/// </summary>
public interface IModule
{
    /// <summary>The player was switched on or off: show or hide.</summary>
    void SetEnabled(bool enabled) { }

    /// <summary>A step is being prepared: ask for the resources that its commands will need.</summary>
    void Preload(IReadOnlyList<Command> commands, IPreloader preloader) { }

    /// <summary>
    /// Schedules the effect of one command at its <see cref="Command.startTime"/>; nothing may happen before the timeline gets there.
    /// Every module is offered every command. False when it was none of this module's.
    /// </summary>
    bool Apply(CommandAnimator animator, Command command, IResources resources) => false;

    /// <summary>
    /// The step's timeline is at its start: clear what belonged to the last one. Comes more than once for a step, when its
    /// timeline plays from the start again, and with no commands when the story is reset.
    /// </summary>
    void BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources) { }

    /// <summary>
    /// The reader leaves for another step, or for a place from which the step's timeline plays from the start again: note what the next
    /// <see cref="BeginCommands"/> has to know. It may be a save that brings the reader there.
    /// </summary>
    void EndCommands() { }

    /// <summary>
    /// A jump leads to another page of the step, whose commands follow. What still waits for the reader on the last one is over.
    /// </summary>
    void BeginPage() { }

    /// <summary>Comes every frame, after the timeline has moved. The seconds are 0 while the engine holds time after a jump.</summary>
    void UpdateModule(CommandAnimator animator, float dt) { }

    /// <summary>The story is about to be reset or loaded: fall silent at once.</summary>
    void StopAll() { }

    void ApplySettings(EngineSettings settings) { }

    /// <summary>Story variables have changed since the last report.</summary>
    void OnVariablesChanged(IReadOnlyDictionary<string, string> variables) { }

    /// <summary>While any module is busy, taps go to no module.</summary>
    bool IsBusy => false;

    /// <summary>Offers a tap that no control took. True when this module took it; later modules then don't get it.</summary>
    bool OnInput(Tap tap) => false;
}
