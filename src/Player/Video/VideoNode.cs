using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A video in a scene. There is nothing to see of it until its first picture has come.</summary>
public sealed class VideoNode : DrawnNode
{
    /// <summary>A side shorter than this (canvas pixels) follows from the other one.</summary>
    private const float NoSize = 0.01f;

    private readonly Description description;
    private readonly NativeVideoPlayer video = new();
    private readonly Material material = new() { Look = Looks.Get("Video") };

    private VideoNode(Description description, WorldObject root) : base(description.id, description.layer!, root)
    {
        this.description = description;
        BlendFactors.Set(material, BlendFactors.SourceAlpha, BlendFactors.OneMinusSourceAlpha, BlendFactors.Add);
        if (description.separateAlpha == SeparateAlpha.Interleaved)
            return;
        material.Enable("SEPARATE_ALPHA");
        material.SetVector(
            "_AlphaOffset",
            description.separateAlpha == SeparateAlpha.AlphaOnBottom ? new(1, 0.5f, 0, 0.5f) : new(0.5f, 1, 0.5f, 0));
    }

    /// <summary>Where a frame holds how much of it is seen.</summary>
    public enum SeparateAlpha
    {
        /// <summary>Nowhere: all of it is seen.</summary>
        Interleaved,
        AlphaOnRight,
        AlphaOnBottom,
    }

    public override void SetVisible(bool visible)
    {
        base.SetVisible(visible);
        if (visible)
            video.Play();
        else
            video.Pause();
    }

    public override Bounds? GetBounds() => Object.Drawable is null ? null : base.GetBounds();

    public override void Destroy()
    {
        base.Destroy();
        video.Release();
    }

    protected override void SetTint(SKColorF color, float saturation) => material.SetTint(
        color * Tint.Saturate(new SKColorF(description.r, description.g, description.b), saturation), saturation);

    private bool Load(VideoResource resource)
    {
        var accepted = resource.FilePath is null
            ? video.Load(resource.Data, description.loop, Show)
            : video.Load(resource.FilePath, description.loop, Show);
        video.Play();
        return accepted;
    }

    /// <summary>Tint and depth start from the description again, whatever the scene has set meanwhile.</summary>
    private void Show()
    {
        if (video.Width == 0 || video.Height == 0 || Object.Destroyed)
            return;

        var (x, y, w, h) = (description.x, description.y, description.w, description.h);
        if (Math.Abs(w) < NoSize)
        {
            w = h / video.Height * video.Width;
            x -= w / 2;
        }
        if (Math.Abs(h) < NoSize)
        {
            h = description.w / video.Width * video.Height;
            y -= h / 2;
        }

        // Sides that don't come out even in the decoder's blocks lose their last, blurred pixels.
        var right = video.Width % 16 == 0 ? 1 : 1 - (1.5f / video.Width);
        var bottom = video.Height % 16 == 0 ? 0 : 1.5f / video.Height;

        material.MainTexture = video.Texture;
        material.Color = new SKColorF(description.r, description.g, description.b, description.a);
        Object.Drawable = new MeshDrawable(QuadMeshBuilder.CreateQuad(w, h, Vector2.Zero, new(0, bottom), new(right, 1)), material);
        Object.Position = new Vector3(x, y, 0);
    }

    public sealed class Description : NodeDescription
    {
        public string? path;
        public string? layer;
        public bool loop;

        /// <summary>
        /// The lower left corner and the size, in pixels of the canvas. Where a side is 0, the corner's place is the middle.
        /// </summary>
        public float x, y, w, h;

        public float r = 1, g = 1, b = 1, a = 1;
        public SeparateAlpha separateAlpha;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        public override void Preload(IPreloader preloader, Description description)
        {
            if (description.loop)
                preloader.Register<VideoDataLoader>(description.path ?? "");
            else
                preloader.Register<VideoFileLoader>(description.path ?? "");
        }

        protected override Node? Create(IResources resources, Description description, TransformNode parent)
        {
            if (parent.GetOrAdd(description.layer) is not { } place
                || resources.Get<VideoResource>(description.path ?? "") is not { } resource)
                return null;
            var node = new VideoNode(description, new WorldObject(description.id, place));
            if (node.Load(resource))
                return node;
            node.Destroy();
            return null;
        }
    }
}
