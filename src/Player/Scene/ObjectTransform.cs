using System.Numerics;

namespace Storvane.Player;

/// <summary>The group of one scene object's nodes, with an offset and a stretch on top of its place, for transitions.</summary>
public sealed class ObjectTransform(string id, TransformNode? parent) : TransformNode(id, parent)
{
    private Vector2 extraOffset;
    private Vector2 extraScale = Vector2.One;

    public Vector2 ExtraOffset
    {
        get => extraOffset;
        set
        {
            extraOffset = value;
            ApplyPosition();
        }
    }

    public Vector2 ExtraScale
    {
        get => extraScale;
        set
        {
            extraScale = value;
            ApplyScale();
        }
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

    protected override Vector3 PositionIn(string layer) => base.PositionIn(layer) + new Vector3(extraOffset, 0);

    protected override Vector2 ScaleIn(string layer) => base.ScaleIn(layer) * extraScale;
}
