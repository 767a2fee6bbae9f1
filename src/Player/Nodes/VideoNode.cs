using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A video in a scene. There is nothing to see of it until its first picture has come.</summary>
public sealed class VideoNode : DrawnNode
{
    /// <summary>A side shorter than this (canvas pixels) is computed from the other one and the shape of the video.</summary>
    private const float NoSize = 0.01f;

    private readonly Description _description;
    private readonly NativeVideoPlayer _video;
    private readonly Material _material = new() { Look = Looks.Get("Video") };

    private VideoNode(Description description, VideoBackends videos, WorldObject root) : base(description.id, description.layer!, root)
    {
        _video = new NativeVideoPlayer(videos);
        _description = description;
        _material.Color = new SKColorF(description.r, description.g, description.b, description.a);
        BlendFactors.Set(_material, BlendFactors.SourceAlpha, BlendFactors.OneMinusSourceAlpha, BlendFactors.Add);
        if (description.separateAlpha == SeparateAlpha.Interleaved)
            return;
        _material.Enable("SEPARATE_ALPHA");
        _material.SetVector(
            "_AlphaOffset",
            description.separateAlpha == SeparateAlpha.AlphaOnBottom ? new(1, 0.5f, 0, 0.5f) : new(0.5f, 1, 0.5f, 0));
    }

    /// <summary>Where each frame holds its transparency.</summary>
    public enum SeparateAlpha
    {
        /// <summary>Nowhere: the video is opaque.</summary>
        Interleaved,
        AlphaOnRight,
        AlphaOnBottom,
    }

    public override void SetVisible(bool visible)
    {
        base.SetVisible(visible);
        if (visible)
            _video.Play();
        else
            _video.Pause();
    }

    public override Bounds? GetBounds() => Object.Drawable is null ? null : base.GetBounds();

    public override void Destroy()
    {
        base.Destroy();
        _video.Release();
    }

    protected override void SetTint(SKColorF color, float saturation) => _material.SetTint(
        color * Tint.Saturate(new SKColorF(_description.r, _description.g, _description.b), saturation), saturation);

    private bool Load(VideoResource resource)
    {
        var accepted = resource.FilePath is null
            ? _video.Load(resource.Data, _description.loop, Show)
            : _video.Load(resource.FilePath, _description.loop, Show);
        _video.Play();
        return accepted;
    }

    private void Show()
    {
        if (_video.Width == 0 || _video.Height == 0 || Object.Destroyed)
            return;

        var (x, y, w, h) = (_description.x, _description.y, _description.w, _description.h);
        if (Math.Abs(w) < NoSize)
        {
            w = h / _video.Height * _video.Width;
            x -= w / 2;
        }
        if (Math.Abs(h) < NoSize)
        {
            h = _description.w / _video.Width * _video.Height;
            y -= h / 2;
        }

        // Decoders work in blocks of 16 pixels. Where a side isn't a multiple of that, its last pixels are blurred: cut them off.
        var right = _video.Width % 16 == 0 ? 1 : 1 - (1.5f / _video.Width);
        var bottom = _video.Height % 16 == 0 ? 0 : 1.5f / _video.Height;

        _material.MainTexture = _video.Texture;
        Object.Drawable = new MeshDrawable(QuadMeshBuilder.CreateQuad(w, h, Vector2.Zero, new(0, bottom), new(right, 1)), _material);
        Object.Position = new Vector3(x, y, Object.Position.Z);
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

    public sealed class Builder(VideoBackends videos) : NodeBuilder<Description>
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
            var node = new VideoNode(description, videos, new WorldObject(description.id, place));
            if (node.Load(resource))
                return node;
            node.Destroy();
            return null;
        }
    }
}
