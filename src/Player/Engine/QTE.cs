using Storvane.Host;

namespace Storvane.Player;

/// <summary>Quick-time events: whether the reader presses often enough in time decides where the story goes on.</summary>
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
            // The marks to press at aren't drawn, so a single press is enough and there is no time limit.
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
        // Whoever comes back sees the page only when the loading screen has gone.
        if (_current is not { } challenge || !engine.IsPlaying || engine.IsCovered())
            return;

        // The press that led to the challenge doesn't count.
        if (challenge.Shown && (engine.Input.Space || engine.Input.WentDown && engine.IsPointerOnScreen))
            challenge.PressesLeft--;
        challenge.Shown = true;
        challenge.SecondsLeft -= dt;
        if (!challenge.IsOver)
            return;

        // Cleared first, because the jump may lead to another challenge in the same step.
        _current = null;
        var success = challenge.PressesLeft <= 0;
        Log.Info($"finished! {success}");
        if ((success ? challenge.NextID : challenge.FailID) is { } target)
            engine.Jump(target);
    }

    /// <param name="seconds">The challenge always takes this long. With null it ends with the last press.</param>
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
