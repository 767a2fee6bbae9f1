using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// A picture of the scene as it was, over the scene as it is. Its look leads from one to the other: at 0 it shows the old picture
/// alone, at 1 the new scene.
/// </summary>
internal sealed class SceneTransitionOverlay : IDisposable
{
    private readonly Scene2D scene;
    private readonly Material material;
    private readonly WorldObject quad;
    private readonly RenderTarget oldScene;
    private RenderTarget? newScene;

    public SceneTransitionOverlay(Scene2D scene, WorldObject parent, Material material)
    {
        (this.scene, this.material) = (scene, material);
        oldScene = TakePicture();

        var ratio = (float)oldScene.Width / oldScene.Height;
        var half = Scene2D.ViewHalfHeight * new Vector2(ratio, 1);
        quad = new WorldObject("overlay", parent)
        {
            Position = new Vector3(-half, 0),
            Drawable = new Sprite(oldScene, material) { Width = 2 * half.X, Height = 2 * half.Y },
        };
        material.SetFloat("ratio", ratio);
        SetProgress(0);
    }

    /// <summary>A look that draws the new scene itself gets a picture of it as it is now.</summary>
    public void SetProgress(float progress)
    {
        if (material.HasTexture("_ToTexture"))
        {
            if (newScene is null)
                material.SetTexture("_ToTexture", newScene = TakePicture());
            else
                scene.RenderInto(newScene);
        }
        // Looks that come from elsewhere know it by its long name.
        material.SetFloat("_k", Math.Clamp(progress, 0, 1));
        material.SetFloat("progress", Math.Clamp(progress, 0, 1));
    }

    public void Dispose()
    {
        quad.Destroy();
        oldScene.Dispose();
        newScene?.Dispose();
    }

    /// <summary>As the canvas is seen: what a wide window shows beside it takes no part.</summary>
    private RenderTarget TakePicture()
    {
        var (width, height) = (scene.View.PixelWidth, scene.View.PixelHeight);
        var picture = Capture.NewTarget(Math.Min(width, height * scene.CanvasWidth / Math.Max(1, scene.CanvasHeight)), height);
        scene.RenderInto(picture);
        return picture;
    }
}
