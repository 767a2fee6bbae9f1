namespace Storvane.Player;

/// <summary>Commands that are being tried out.</summary>
/// <param name="moveTextBox">Gives the in-story text box a new horizontal position, where it stays.</param>
public sealed class Experimental(Action<float> moveTextBox) : IModule
{
    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        if (command is not Commands.TextBoxLeftMargin margin)
            return false;
        animator.AddEvent(margin.id, margin.startTime, _ => moveTextBox(margin.value));
        return true;
    }
}
