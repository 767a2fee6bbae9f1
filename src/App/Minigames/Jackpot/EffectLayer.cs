using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Shows coins and stars among the controls.</summary>
internal sealed class EffectLayer : Control
{
    private readonly WorldObject _world = new("effects");
    private readonly Renderer _renderer = new();
    private readonly List<ParticleEffect> _effects = [];

    /// <summary>Starts an effect in the middle of the screen, upside down as <see cref="CoinEffects"/> needs it.</summary>
    /// <param name="y">Its distance from the upper edge.</param>
    public void Start(EffectAssets? assets, string name, float y)
    {
        if (assets?.Spawn(name, _world) is not { } effect)
            return;
        (effect.Position, effect.Rotation) = (new Vector3(0, Box.MidY - y, 0), MathF.PI);
        _effects.Add(effect);
    }

    public void Clear()
    {
        _effects.ForEach(effect => effect.Destroy());
        _effects.Clear();
    }

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void Tick(Input input, float seconds) => _effects.ForEach(effect => effect.Update(seconds));

    protected override void DrawContent(SKCanvas canvas)
    {
        // The canvas has its own position and scale, and the camera has to match them. It assumes a picture of 2×2 pixels, with its middle
        // at (1, 1).
        var (scale, middle) = (canvas.TotalMatrix.ScaleX, canvas.TotalMatrix.MapPoint(Box.MidX, Box.MidY));
        _renderer.Draw(_world, new Camera(new Vector2(1 - middle.X, middle.Y - 1) / scale, 1 / scale, 2, 2), canvas);
    }
}
