using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// A flat picture of a whole object, taken once and shown in its place, in every layer that the object draws in. It goes where the
/// object goes. An object that shows nothing has an empty imposter.
/// </summary>
public sealed class Imposter
{
    private readonly SceneObject _original;
    private readonly TransformNode _handle;
    private readonly List<Sprite> _pictures = [];

    /// <param name="template">
    /// How to show the picture; each layer gets a copy. Its "margin" is the room around the object that its look needs, as a share of
    /// the object's height.
    /// </param>
    public Imposter(Scene2D scene, SceneObject original, Material template)
    {
        _original = original;
        _handle = new TransformNode(null, original.Transform.Parent);
        Follow();

        original.Transform.Update(0);
        if (original.Transform.GetBounds() is not { } box)
            return;
        var pixels = PixelsAround(box, template.GetFloat("margin"), scene.View);
        if (pixels.Size is not { X: >= 1, Y: >= 1 })
            return;

        // A light or a shadow of its own stays one. In company it has met the others in the picture already.
        template = new Material(template);
        if (original.Transform.Leaves.ToList() is [ImageNode alone])
            BlendFactors.Copy(alone.GetMaterials()[0], template);

        var area = new Bounds(scene.View.ScreenToWorld(pixels.Min), scene.View.ScreenToWorld(pixels.Max));
        foreach (var layer in original.Transform.GetLayers() ?? [])
        {
            if (original.Transform.GetLayerTransform(layer) is not { } drawn || _handle.GetOrAdd(layer) is not { } place)
                continue;
            var picture = Capture.NewTarget((int)pixels.Size.X, (int)pixels.Size.Y);
            scene.Renderer.Draw(drawn, area.Centre, area.Extents.Y, picture);
            Show(picture, area, place, new Material(template));
        }
    }

    public void SetProgress(float share)
    {
        foreach (var picture in _pictures)
            picture.Material.SetFloat("_k", Math.Clamp(share, 0, 1));
    }

    /// <summary>Takes the place that the object has now.</summary>
    public void Follow()
    {
        _handle.Place(new Placement(_original.Transform.Position, _original.Transform.Scale));
        _handle.SetDepth(_original.Transform.Depth);
    }

    public void Destroy()
    {
        _handle.Destroy();
        foreach (var picture in _pictures)
            picture.Texture.Dispose();
        _pictures.Clear();
    }

    private void Show(RenderTarget target, Bounds area, WorldObject place, Material material)
    {
        material.SetFloat("ratio", (float)target.Width / target.Height);
        var corner = place.FromWorld(area.Min);
        var size = place.FromWorld(area.Max) - corner;
        var picture = new Sprite(target, material) { Width = size.X, Height = size.Y };
        _ = new WorldObject("imposter", place) { Position = new Vector3(corner, 0), Drawable = picture };
        _pictures.Add(picture);
    }

    /// <summary>The pixels of the screen that a box touches; whole ones, so that the picture is as sharp as the object.</summary>
    private static Bounds PixelsAround(Bounds box, float share, Camera view)
    {
        var margin = new Vector2(share * box.Size.Y);
        var (low, high) = (view.WorldToScreen(box.Min - margin), view.WorldToScreen(box.Max + margin));
        return new Bounds(new(MathF.Floor(low.X), MathF.Floor(low.Y)), new(MathF.Ceiling(high.X), MathF.Ceiling(high.Y)));
    }
}
