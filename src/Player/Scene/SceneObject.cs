using System.Numerics;
using Storvane.Host;
using Storvane.Player.Commands;

namespace Storvane.Player;

/// <summary>All that the scene knows about one object that the story has placed.</summary>
public sealed class SceneObject(string id, LayerInfluence camera)
{
    private bool _failed;

    /// <summary>The group of the object's nodes.</summary>
    public ObjectTransform Transform { get; } = new($"Object<{id}>", camera);

    /// <summary>What the nodes are built from, perhaps in an earlier step; none while there are no nodes.</summary>
    public NodeDescription? Description { get; set; }

    /// <summary>Whether the present step has placed the object. Until then nothing shows or changes it.</summary>
    public bool IsPlaced { get; private set; }

    public Dictionary<string, string> Variables { get; } = [];

    /// <summary>The changes of variables that the current step brings, so that a new description can load their pictures too.</summary>
    public IReadOnlyList<SetObjectVars> VariableChanges { get; set; } = [];

    /// <summary>Larger is nearer.</summary>
    public int Order { get; set; }

    /// <summary>The place that the next move starts from.</summary>
    public Placement BasePlacement { get; set; } = Placement.Origin;

    /// <summary>The tint that the object has now; each layer adds its own.</summary>
    public Tint Tint { get; set; } = Tint.None;

    /// <summary>The tint that the next change of colour starts from.</summary>
    public Tint BaseTint { get; set; } = Tint.None;

    /// <summary>The command that lets the reader tap the object.</summary>
    public SetObjectClickable? Clickable { get; set; }

    /// <summary>Where a tap on the object leads in the story.</summary>
    public string? ClickTarget => Clickable?.nextID;

    /// <summary>The picture that stands in for the object during a transition.</summary>
    public Imposter? Imposter { get; private set; }

    /// <summary>The running transition, which still decides where the object is and whether it is seen.</summary>
    public object? Transition { get; private set; }

    public bool Visible => Transform.Visible;

    /// <summary>How the characters look now; none without characters.</summary>
    public ObjectLook? Look
    {
        get
        {
            var looks = new Dictionary<string, CharacterLook>(Transform.Looks);
            foreach (var character in Transform.Leaves.OfType<CharacterNode>())
                looks[character.Object.Name] = character.Look;
            return looks.Count == 0 ? null : new ObjectLook { Description = Description?.id, Characters = looks };
        }
    }

    /// <summary>Shows the object as new. Nodes of the same description are used again.</summary>
    public void Place(NodeDescription description)
    {
        if (Description != description)
            Destroy();
        Reset();
        Description = description;
        IsPlaced = true;
        Show(true);
    }

    /// <summary>Makes the object as it was before it was placed, out of sight. Its nodes stay, to be used again.</summary>
    public void Reset()
    {
        IsPlaced = false;
        Show(false);
        Transform.ResetTransform();
        BasePlacement = Placement.Origin;
        Tint = BaseTint = Tint.None;
        Clickable = null;
        Variables.Clear();
    }

    /// <summary>
    /// Shows or hides the object; one that isn't placed stays hidden. This ends the running transition, and may begin another.
    /// </summary>
    public void Show(bool visible, object? transition = null)
    {
        if (Transition is not null)
            StandIn(null);
        Transition = transition;
        Transform.ResetExtras();
        Transform.SetVisible(visible && IsPlaced);
    }

    public void Update(float dt)
    {
        try
        {
            Transform.Update(dt);
            Imposter?.Follow();
        }
        catch (Exception failure)
        {
            Report(failure);
        }
    }

    /// <summary>Whether the object shows something at a point of the world.</summary>
    public bool IsHit(Vector2 point)
    {
        try
        {
            return Visible && Transform.HitTest(point);
        }
        catch (Exception failure)
        {
            Report(failure);
            return false;
        }
    }

    /// <summary>Puts a picture in the object's place, or removes it again with null.</summary>
    public void StandIn(Imposter? imposter)
    {
        Imposter?.Destroy();
        Imposter = imposter;
    }

    /// <summary>Frees the object's nodes. The object can be filled again.</summary>
    public void Destroy()
    {
        StandIn(null);
        Description = null;
        try
        {
            Transform.Looks = [];
            Transform.Destroy();
        }
        catch (Exception failure)
        {
            Report(failure);
        }
    }

    /// <summary>One object's failure stops none of the others, and is said once, not every frame.</summary>
    private void Report(Exception failure)
    {
        if (!_failed)
            Log.Error($"The object '{id}' of the scene fails", failure);
        _failed = true;
    }
}
