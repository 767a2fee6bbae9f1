namespace Storvane.Player;

/// <summary>Fades images of the same scene object with the camera's zoom.</summary>
public sealed class CameraAlphaNode : Node
{
    private readonly Description _description;
    private readonly TransformNode _root;

    /// <summary>Null until they are searched for again.</summary>
    private List<ImageNode>? _targets;

    private CameraAlphaNode(Description description, TransformNode parent) : base(description.id)
    {
        (_description, _root) = (description, parent.Root);
        SetVisible(true);
    }

    public override void SetVisible(bool visible)
    {
        _targets = null;
        Update(0);
    }

    public override void SetVariables(IReadOnlyDictionary<string, string> variables)
    {
        _targets = null;
        Update(0);
    }

    public override void Update(float dt)
    {
        if (_root.Parent is not { Scale: var zoom })
            return;

        var t = (zoom - _description.scaleFrom) / (_description.scaleTo - _description.scaleFrom);
        // If both scales equal the zoom, t is NaN and the end value counts.
        t = t < 0 ? 0 : t < 1 ? t : 1;
        var alpha = float.Lerp(_description.scaleAlphaFrom, _description.scaleAlphaTo, t);

        foreach (var material in (_targets ??= FindTargets()).SelectMany(image => image.GetMaterials()))
            material.Color = material.Color.WithAlpha(alpha);
    }

    private List<ImageNode> FindTargets() => [.. (_description.targets ?? []).SelectMany(id => _root.FindNode(id) switch
    {
        ImageNode image => [image],
        TransformNode group => group.Children.OfType<ImageNode>(),
        _ => [],
    })];

    public sealed class Description : NodeDescription
    {
        /// <summary>Images, or groups of which the images directly below are meant.</summary>
        public List<string?>? targets;

        /// <summary>The zoom at which the images have <see cref="scaleAlphaFrom"/>; from there they fade steadily.</summary>
        public float scaleFrom;
        public float scaleAlphaFrom;
        public float scaleTo;
        public float scaleAlphaTo;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        protected override Node Create(IResources resources, Description description, TransformNode parent) =>
            new CameraAlphaNode(description, parent);
    }
}
