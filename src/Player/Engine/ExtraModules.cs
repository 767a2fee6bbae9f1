namespace Storvane.Player;

/// <summary>Passes taps to a function of the application.</summary>
internal sealed class ExtraInputModule(Func<Tap, bool> handler) : IModule
{
    public Func<Tap, bool> Handler => handler;

    bool IModule.OnInput(Tap tap) => handler(tap);
}

/// <summary>Handles one kind of command, subclasses included, with two functions.</summary>
internal sealed class ExtraCommandModule<T>(Action<T>? onPrepare, Action<T>? onApply) : IModule where T : Command
{
    private readonly HashSet<string> _applied = [];

    void IModule.Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        if (onPrepare is not null)
            foreach (var command in commands.OfType<T>())
                onPrepare(command);
    }

    bool IModule.Apply(CommandAnimator animator, Command command, IResources resources)
    {
        if (command is not T own)
            return false;
        if (onApply is not null)
            animator.AddEvent(own.id, own.startTime, _ => Reach(own));
        return true;
    }

    void IModule.BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources) => _applied.Clear();

    private void Reach(T command)
    {
        if (command.id is not null && _applied.Contains(command.id))
            return;
        onApply!(command);
        if (command.id is not null)
            _applied.Add(command.id);
    }
}
