using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A picture of the story's content, or a plain rectangle of colour.</summary>
public sealed class ImageNode : DrawnNode
{
    private readonly Description _description;

    /// <summary>The picture, and a second sprite of it for blend modes that need two passes.</summary>
    private readonly Sprite[] _passes;

    private Material[] _materials;

    private ImageNode(Description description, WorldObject root, Sprite[] passes) : base(description.id, description.layer!, root)
    {
        _description = description;
        _passes = passes;
        _materials = [.. passes.Select(pass => pass.Material)];
    }

    private SKColorF OwnColor => new(_description.r, _description.g, _description.b);

    /// <summary>One for each pass, for other nodes to change. <see cref="ReplaceLook"/> makes new ones.</summary>
    public IReadOnlyList<Material> GetMaterials() => _materials;

    /// <summary>Draws the image with another look, blended as before. Tints and what other nodes have set are lost.</summary>
    public void ReplaceLook(Look look)
    {
        foreach (var pass in _passes)
        {
            var old = pass.Material;
            pass.Material = new Material { Look = look, Color = OwnColor };
            BlendFactors.Copy(old, pass.Material);
        }
        _materials = [.. _passes.Select(pass => pass.Material)];
    }

    /// <summary>Whether something of the picture can be seen at the point, if the image is shown.</summary>
    public override bool HitTest(Vector2 point)
    {
        var pixel = Object.FromWorld(point);
        var sprite = _passes[0];
        return Object.WorldBounds.Contains(point) && sprite.LocalBounds.Contains(pixel)
            && (sprite.Texture == Texture.White || sprite.Texture.ReadPixel((int)pixel.X, (int)pixel.Y).Alpha > 0);
    }

    protected override void SetTint(SKColorF color, float saturation)
    {
        var tint = color * Tint.Saturate(OwnColor, saturation);
        foreach (var material in _materials)
            material.SetTint(tint, saturation);
    }

    /// <summary>How an image is blended with what lies behind it, named as in image editors. Content stores the numbers.</summary>
    public enum BlendMode
    {
        Normal,
        Darken,
        Multiply,
        ColorBurn,
        LinearBurn,
        Lighten,
        Screen,
        ColorDodge,
        LinearDodge,
        Overlay,
        SoftLight,
        HardLight,
        VividLight,
        LinearLight,
    }

    public class Description : NodeDescription
    {
        /// <summary>None gives a rectangle of colour.</summary>
        public string? path;

        public string? layer;

        /// <summary>The lower left corner and the size, in pixels of the canvas.</summary>
        public float x, y, w, h;

        public BlendMode blendMode;
        public float r = 1, g = 1, b = 1, a = 1;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        /// <summary>Pictures that stay loaded for the steps after.</summary>
        private const int RetainedPictures = 3;

        /// <summary>How far the second pass lies in front of the image.</summary>
        private const float SecondPassDepth = -0.001f;

        public override void Preload(IPreloader preloader, Description description)
        {
            preloader.SetCacheSize<TextureLoader>(RetainedPictures);
            if (!string.IsNullOrEmpty(description.path))
                preloader.Register<TextureLoader>(description.path);
        }

        protected override Node? Create(IResources resources, Description description, TransformNode parent) =>
            CreateImage(resources, description, parent);

        internal static ImageNode? CreateImage(IResources resources, Description description, TransformNode parent)
        {
            var texture = string.IsNullOrEmpty(description.path) ? Texture.White : resources.Get<Texture>(description.path);
            if (texture is null || parent.GetOrAdd(description.layer) is not { } place)
                return null;

            // The colour goes to the material, where tints multiply it; the alpha goes to the sprite, where they leave it alone.
            var passes = ImageBlend.MaterialsFor(description.blendMode).Select(material =>
            {
                material.Color = new SKColorF(description.r, description.g, description.b);
                return new Sprite(texture, material) { Color = new SKColorF(1, 1, 1, description.a) };
            }).ToArray();
            var image = new WorldObject(description.id, place)
            {
                Position = new Vector3(description.x, description.y, 0),
                Scale = new Vector2(description.w / texture.Width, description.h / texture.Height),
                Drawable = passes[0],
            };
            if (passes is [_, var second])
            {
                _ = new WorldObject(description.id + "_add_blend", image)
                {
                    Position = new Vector3(0, 0, SecondPassDepth),
                    Drawable = second,
                };
            }
            return new ImageNode(description, image, passes);
        }
    }
}
