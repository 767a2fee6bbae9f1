namespace Storvane.Player;

/// <summary>Steers the story: jumps, conditions and statements.</summary>
public sealed class General(Engine engine) : IModule
{
    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        Action? effect = command switch
        {
            Commands.Jump jump => () => engine.Jump(jump.nextID),
            Commands.Condition condition => () =>
                engine.Jump(engine.EvaluateCondition(condition.condition) ? condition.nextID : condition.elseID),
            Commands.Expression expression => () => engine.ExecuteOnce(command, expression.expression),
            _ => null,
        };
        if (effect is null)
            return false;

        var counts = command is Commands.Expression;
        animator.AddEvent(command.id, command.startTime, _ =>
        {
            if (engine.IsPlaying)
                effect();
        }, kind: counts ? EventKind.Counts : EventKind.Happens);

        // Playback doesn't go on past a jump: what follows it can only be reached by another jump.
        if (!counts)
            animator.AddSection();
        return true;
    }
}
