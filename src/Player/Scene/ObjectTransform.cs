using System.Numerics;

namespace Storvane.Player;

/// <summary>The group of one scene object's nodes, with an offset and a stretch on top of its place, for transitions.</summary>
public sealed class ObjectTransform(string id, TransformNode? parent) : TransformNode(id, parent)
{
    /// <summary>
    /// How characters looked when the step began, by the ids of their nodes. Those that are built only now take it up.
    /// </summary>
    public Dictionary<string, CharacterLook> Looks { get; set; } = [];

    public Vector2 ExtraOffset
    {
        get;
        set
        {
            field = value;
            ApplyPosition();
        }
    }

    public Vector2 ExtraScale
    {
        get;
        set
        {
            field = value;
            ApplyScale();
        }
    } = Vector2.One;

    public override void Welcome(Node node, IResources resources)
    {
        if (node is CharacterNode character && Looks.TryGetValue(character.Object.Name, out var look))
            character.TakeUp(look, resources);
    }

    public override void ResetTransform()
    {
        ResetExtras();
        base.ResetTransform();
    }

    public void ResetExtras()
    {
        ExtraOffset = default;
        ExtraScale = Vector2.One;
    }

    protected override Vector3 PositionIn(string layer) => base.PositionIn(layer) + new Vector3(ExtraOffset, 0);

    protected override Vector2 ScaleIn(string layer) => base.ScaleIn(layer) * ExtraScale;
}
