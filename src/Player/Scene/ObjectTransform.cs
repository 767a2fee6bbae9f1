using System.Numerics;

namespace Storvane.Player;

/// <summary>The group of one scene object's nodes, with an offset and a stretch on top of its place, for transitions.</summary>
public sealed class ObjectTransform(string id, TransformNode? parent) : TransformNode(id, parent)
{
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
