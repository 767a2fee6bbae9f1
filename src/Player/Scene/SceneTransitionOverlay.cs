using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// A picture of the scene as it was, over the scene as it is. Its look leads from one to the other: at 0 it shows the old picture
/// alone, at 1 the new scene.
/// </summary>
internal sealed class SceneTransitionOverlay : IDisposable
{
    private readonly Scene2D _scene;
    private readonly Material _material;
    private readonly WorldObject _quad;
    private readonly RenderTarget _oldScene;
    private RenderTarget? _newScene;

    public SceneTransitionOverlay(Scene2D scene, WorldObject parent, Material material)
    {
        (_scene, _material) = (scene, material);
        _oldScene = TakePicture();

        var ratio = (float)_oldScene.Width / _oldScene.Height;
        var half = Scene2D.ViewHalfHeight * new Vector2(ratio, 1);
        _quad = new WorldObject("overlay", parent)
        {
            Position = new Vector3(-half, 0),
            Drawable = new Sprite(_oldScene, material) { Width = 2 * half.X, Height = 2 * half.Y },
        };
        material.SetFloat("ratio", ratio);
    }

    /// <summary>A look that draws the new scene itself gets a picture of it as it is now.</summary>
    public void SetProgress(float progress)
    {
        if (_material.HasTexture("_ToTexture"))
        {
            if (_newScene is null)
                _material.SetTexture("_ToTexture", _newScene = TakePicture());
            else
                _scene.RenderInto(_newScene);
        }
        // The looks in "GL-Transitions" call it "progress".
        _material.SetFloat("_k", Math.Clamp(progress, 0, 1));
        _material.SetFloat("progress", Math.Clamp(progress, 0, 1));
    }

    public void Dispose()
    {
        _quad.Destroy();
        _oldScene.Dispose();
        _newScene?.Dispose();
    }

    /// <summary>
    /// Shows the canvas without what a wide window has beside it. Both sides lose the same number of whole pixels, so that the picture's
    /// pixels lie on those of the screen.
    /// </summary>
    private RenderTarget TakePicture()
    {
        var view = _scene.View;
        var canvas = (int)MathF.Ceiling((float)view.PixelHeight * _scene.CanvasWidth / Math.Max(1, _scene.CanvasHeight));
        var beside = Math.Max(0, view.PixelWidth - canvas) / 2;
        var picture = Capture.NewTarget(view.PixelWidth - 2 * beside, view.PixelHeight);
        _scene.RenderInto(picture);
        return picture;
    }
}
