using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Makes an image of the same scene object breathe: parts of it sway as far as a height texture says.</summary>
public sealed class BreathNode : Node
{
    private readonly Description _description;
    private readonly TransformNode _root;
    private readonly Texture _heights;
    private readonly Vector4 _phases;
    private ImageNode? _image;
    private IReadOnlyList<Material> _materials = [];
    private float _time;

    private BreathNode(Description description, TransformNode parent, Texture heights) : base(description.id)
    {
        (_description, _root, _heights) = (description, parent.Root, heights);
        var random = Random.Shared;
        _phases = new Vector4(random.Between(0, 10), random.Between(0, 10), random.Between(0, 10), random.Between(0, 10));
        SetVisible(true);
    }

    /// <summary>Looks for the image each time, since a later step of the story may have built a new one.</summary>
    public override void SetVisible(bool visible)
    {
        if (!visible || _root.FindNode(_description.target) is not ImageNode found || found == _image)
            return;

        _image = found;
        _image.ReplaceLook(Looks.Get("Breath"));
        _materials = _image.GetMaterials();
        foreach (var material in _materials)
            material.SetTexture("_HeightTex", _heights);
    }

    public override void Update(float dt)
    {
        if (_image is null)
            return;

        _time += dt;
        var d = _description;
        // The speeds belong to the components of the vectors, not to the channels: speedG drives the red channel's y.
        var swing = Vector4.Sin(_phases + _time * 2 * new Vector4(d.speedR, d.speedG, d.speedB, d.speedA));
        foreach (var material in _materials)
        {
            material.SetVector("_OffsetRG", swing * new Vector4(d.weightRX, d.weightRY, d.weightGX, d.weightGY));
            material.SetVector("_OffsetBA", swing * new Vector4(d.weightBX, d.weightBY, d.weightAX, d.weightAY));
        }
    }

    /// <summary>Weights are shares of the picture's size, one pair for each channel of the height texture.</summary>
    public sealed class Description : NodeDescription
    {
        public string? target;
        public string? heightmap;
        public float weightRX, weightRY;
        public float speedR = 1;
        public float weightGX, weightGY;
        public float speedG = 1;
        public float weightBX, weightBY;
        public float speedB = 1;
        public float weightAX, weightAY;
        public float speedA = 1;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        public override void Preload(IPreloader preloader, Description description)
        {
            if (!string.IsNullOrEmpty(description.heightmap))
                preloader.Register<Loader>(description.heightmap);
        }

        protected override Node? Create(IResources resources, Description description, TransformNode parent) =>
            resources.Get<Texture>(description.heightmap ?? "") is { } heights
                ? new BreathNode(description, parent, heights)
                : null;
    }

    /// <summary>Loads a height texture. Unlike a picture it keeps what the other channels say where alpha is 0.</summary>
    public sealed class Loader : TypedResourceLoader<Texture>
    {
        public override void Load(string[] args, Action onComplete) => ResourceProvider.LoadDecoded(
            ResourceProvider.Current, args[0], file => Decode(args[0], file), heights =>
            {
                Resource = heights;
                onComplete();
            });

        public override void Unload() => TextureLoader.Unload(Resource);

        private static Texture? Decode(string name, byte[] file)
        {
            var heights = TextureLoader.DecodeExactly(name, file);
            heights?.IsData = true;
            return heights;
        }
    }
}
