using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A picture that slides on within its rectangle and repeats: clouds, rain, a passing street. It ignores tints.</summary>
public sealed class ImageScrollNode : Node
{
    private readonly ImageNode _image;
    private readonly Vector2 _speed;
    private float _elapsed;

    private ImageScrollNode(Description description, ImageNode image) : base(description.id)
    {
        _image = image;
        _speed = new Vector2(description.speedx, description.speedy);
    }

    public override void SetDepth(float depth) => _image.SetDepth(depth);

    public override void SetVisible(bool visible) => _image.SetVisible(visible);

    public override Bounds? GetBounds() => _image.GetBounds();

    public override bool HitTest(Vector2 point) => _image.HitTest(point);

    public override IReadOnlyList<string>? GetLayers() => _image.GetLayers();

    public override void Destroy() => _image.Destroy();

    public override void Update(float dt)
    {
        _elapsed += dt;
        var offset = new Vector4(Wrap(_elapsed * _speed.X), Wrap(_elapsed * _speed.Y), 0, 0);
        foreach (var material in _image.GetMaterials())
            material.SetVector("_Offset", offset);
    }

    private static float Wrap(float value) => value - MathF.Floor(value);

    public sealed class Description : ImageNode.Description
    {
        /// <summary>Picture widths and heights in a second.</summary>
        public float speedx, speedy;

        /// <summary>By how much the picture recedes towards its right and upper edge, or its left and lower one when negative.</summary>
        public float perspx, perspy;

        /// <summary>Size of the picture as a share of the rectangle; below 1 it repeats.</summary>
        public float scalex = 1, scaley = 1;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        private static readonly ImageNode.Builder Images = new();

        public override void Preload(IPreloader preloader, Description description) => Images.Preload(preloader, description);

        protected override Node? Create(IResources resources, Description description, TransformNode parent)
        {
            if (ImageNode.Builder.CreateImage(resources, description, parent) is not { } image)
                return null;

            image.ReplaceLook(Looks.Get("Scroll"));
            foreach (var material in image.GetMaterials())
            {
                material.Wrap = TextureWrap.Repeat;
                material.SetVector("_Scale", new Vector4(AwayFromZero(description.scalex), AwayFromZero(description.scaley), 0, 0));
                material.SetVector("_Perspective", new Vector4(
                    1 + Math.Min(description.perspy, 0), 1 + Math.Min(description.perspx, 0),
                    1 - Math.Max(description.perspy, 0), 1 - Math.Max(description.perspx, 0)));
            }
            return new ImageScrollNode(description, image);
        }

        private static float AwayFromZero(float scale) => Math.Abs(scale) >= 0.001f ? scale : scale < 0 ? -0.001f : 0.001f;
    }
}
