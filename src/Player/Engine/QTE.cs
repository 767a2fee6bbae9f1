using Storvane.Host;

namespace Storvane.Player;

/// <summary>Quick-time events: the reader must press often enough in time, and the story goes one way or the other.</summary>
public sealed class QTE(Engine engine) : IModule
{
    private Challenge? _current;

    public void Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        foreach (var frame in commands.OfType<Commands.Rythm>().SelectMany(rythm => rythm.frames ?? []))
            preloader.Register<TextureLoader>(frame);
    }

    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        Func<Challenge>? start = command switch
        {
            Commands.Count count => () => new(count.count, count.time, count.nextID, count.failID),
            // Nothing shows the marks to press at, so the reader can't miss any.
            Commands.Rythm rythm => () => new(1, null, rythm.nextID, rythm.failID),
            _ => null,
        };
        if (start is null)
            return false;

        animator.AddEvent(command.id, command.startTime, _ => _current = start(), kind: EventKind.Happens);
        animator.AddSection();
        return true;
    }

    public void BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources) => _current = null;

    public void BeginPage() => _current = null;

    public void UpdateModule(CommandAnimator animator, float dt)
    {
        if (_current is not { } challenge || !engine.IsPlaying)
            return;

        // The press that brought the reader here isn't one of the challenge.
        if (challenge.Shown && (engine.Input.Space || engine.Input.WentDown && engine.IsPointerOnScreen))
            challenge.PressesLeft--;
        challenge.Shown = true;
        challenge.SecondsLeft -= dt;
        if (!challenge.IsOver)
            return;

        // The target may lie in the same step: the challenge must be over before the story goes there.
        _current = null;
        var success = challenge.PressesLeft <= 0;
        Log.Info($"finished! {success}");
        if ((success ? challenge.NextID : challenge.FailID) is { } target)
            engine.Jump(target);
    }

    /// <param name="seconds">How long it takes, whatever the reader does; without, it ends with the last press.</param>
    private sealed class Challenge(int presses, float? seconds, string? nextID, string? failID)
    {
        public int PressesLeft = presses;
        public float? SecondsLeft = seconds;
        public bool Shown;
        public bool IsOver => SecondsLeft is { } left ? left <= 0 : PressesLeft <= 0;
        public string? NextID => nextID;
        public string? FailID => failID;
    }
}
