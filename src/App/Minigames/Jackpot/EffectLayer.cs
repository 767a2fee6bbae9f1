using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Shows particle effects among the controls. They are placed from the control's middle, y up.</summary>
internal sealed class EffectLayer : Control
{
    private readonly WorldObject _world = new("effects");
    private readonly Renderer _renderer = new();
    private readonly List<ParticleEffect> _effects = [];

    public void Start(ParticleEffect? effect)
    {
        if (effect is not null)
            _effects.Add(effect);
    }

    public WorldObject World => _world;

    public void Clear()
    {
        _effects.ForEach(effect => effect.Destroy());
        _effects.Clear();
    }

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void Tick(Input input, float seconds) => _effects.ForEach(effect => effect.Update(seconds));

    protected override void DrawContent(SKCanvas canvas)
    {
        // The camera is told of a picture of 2×2 pixels whose middle is at (1, 1); the rest follows from the canvas.
        var (scale, middle) = (canvas.TotalMatrix.ScaleX, canvas.TotalMatrix.MapPoint(Box.MidX, Box.MidY));
        _renderer.Draw(_world, new Camera(new Vector2(1 - middle.X, middle.Y - 1) / scale, 1 / scale, 2, 2), canvas);
    }
}
