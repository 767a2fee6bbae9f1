using Storvane.Host;

namespace Storvane.Player;

/// <summary>A character that moves on bones, in either of the two formats.</summary>
public abstract class CharacterNode : DrawnNode
{
    private readonly SkeletonView _view;
    private readonly HashSet<string> _missed = [];

    private protected CharacterNode(string? id, string layer, SkeletonView view) : base(id, layer, view.Object) => _view = view;

    public abstract CharacterLook Look { get; }

    /// <summary>Makes a new character look like one of an earlier time.</summary>
    public void TakeUp(CharacterLook look, IResources resources)
    {
        Restore(look, resources);
        if (look.Motions.Exists(motion => motion.Stopped))
            Animate(null, 0);
    }

    /// <summary>Starts an animation that a description names.</summary>
    public void Play(string? animation)
    {
        if (!string.IsNullOrEmpty(animation) && !Animate(animation, -1))
            MissAnimation(animation);
    }

    public override Bounds? GetBounds() => Object.ActiveInWorld ? _view.Bounds : null;

    protected abstract void Restore(CharacterLook look, IResources resources);

    protected void MissAnimation(string name) => Miss($"The character '{Object.Name}' has no animation '{name}'");

    /// <summary>Logs once what the character is asked for and doesn't have.</summary>
    protected void Miss(string message)
    {
        if (_missed.Add(message))
            Log.Info(message);
    }
}
