namespace Storvane.Player;

/// <summary>Dresses a DragonBones character of the same scene object in the default skin of another.</summary>
public sealed class DragonbonesSkinNode : TriggerNode
{
    private readonly Description _description;
    private readonly DragonBonesData _data;

    private DragonbonesSkinNode(Description description, DragonBonesData data, TransformNode parent) : base(description.id, parent)
    {
        (_description, _data) = (description, data);
        SetVisible(true);
    }

    protected override void Act() => Find<DragonbonesNode>(_description.dragonbonesID)?.ReplaceSkin(_data);

    public sealed class Description : NodeDescription
    {
        public string? dragonbonesID;
        public string? path;
        public string?[]? atlasPaths;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        public override void Preload(IPreloader preloader, Description description) =>
            preloader.Register<DragonbonesLoader>(DragonbonesLoader.Paths(description.path, description.atlasPaths));

        protected override Node? Create(IResources resources, Description description, TransformNode parent) =>
            resources.Get<DragonBonesData>(DragonbonesLoader.Paths(description.path, description.atlasPaths)) is { } data
                ? new DragonbonesSkinNode(description, data, parent)
                : null;
    }
}
