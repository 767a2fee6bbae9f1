using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A picture of the story's content, or a plain rectangle of colour.</summary>
public sealed class ImageNode : DrawnNode
{
    private readonly Description description;
    private readonly Sprite sprite;

    private ImageNode(Description description, WorldObject root, Sprite sprite) : base(description.id, description.layer!, root)
    {
        this.description = description;
        this.sprite = sprite;
    }

    private SKColorF OwnColor => new(description.r, description.g, description.b);

    /// <summary>The image's material, and that of the second pass where its way of blending has one.</summary>
    public IReadOnlyList<Material> GetMaterials() => [.. Drawables.Select(drawable => drawable.Material)];

    /// <summary>Shows the image through another look, blended as before. Tints and what others have set are gone.</summary>
    public void ReplaceLook(Look look)
    {
        foreach (var drawable in Drawables)
        {
            var old = drawable.Material;
            drawable.Material = new Material { Look = look, Color = OwnColor };
            foreach (var keyword in old.Keywords)
                drawable.Material.Enable(keyword);
            foreach (var factor in new[] { "_SrcBlend", "_DstBlend", "_BlendOp" })
                drawable.Material.SetInt(factor, old.GetInt(factor));
        }
    }

    /// <summary>Whether something of the picture can be seen at the point, if the image is shown.</summary>
    public override bool HitTest(Vector2 point)
    {
        var pixel = Object.FromWorld(point);
        return Object.WorldBounds.Contains(point) && sprite.LocalBounds.Contains(pixel)
            && (sprite.Texture == Texture.White || sprite.Texture.ReadPixel((int)pixel.X, (int)pixel.Y).Alpha > 0);
    }

    protected override void SetTint(SKColorF color, float saturation)
    {
        foreach (var material in GetMaterials())
            material.SetTint(Tint.Multiply(color, Tint.Saturate(OwnColor, saturation)), saturation);
    }

    private IEnumerable<Drawable> Drawables =>
        Object.Children.Select(child => child.Drawable).Prepend(sprite).OfType<Drawable>();

    /// <summary>How an image meets what lies behind it, named as in image editors. Content stores the numbers.</summary>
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

            // The description's colour is the material's, where a tint joins it; its alpha is the sprite's, which tints leave alone.
            var (first, second) = ImageBlend.MaterialsFor(description.blendMode);
            var image = new WorldObject(description.id, place)
            {
                Position = new Vector3(description.x, description.y, 0),
                Scale = new Vector2(description.w / texture.Width, description.h / texture.Height),
                Drawable = NewSprite(first),
            };
            if (second is not null)
            {
                _ = new WorldObject(description.id + "_add_blend", image)
                {
                    Position = new Vector3(0, 0, SecondPassDepth),
                    Drawable = NewSprite(second),
                };
            }
            return new ImageNode(description, image, (Sprite)image.Drawable);

            Sprite NewSprite(Material material)
            {
                material.Color = new SKColorF(description.r, description.g, description.b);
                return new Sprite(texture, material) { Color = new SKColorF(1, 1, 1, description.a) };
            }
        }
    }
}
