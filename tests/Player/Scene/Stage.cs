using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player.Commands;

namespace Storvane.Player.Tests;

/// <summary>A scene of 270×480 canvas pixels with two layers, "back" and "front", whose steps a test plays by hand.</summary>
internal sealed class Stage : IPreloader, IResources
{
    public const int Width = 270, Height = 480;

    private static readonly Dictionary<string, Texture> Drawn = new()
    {
        ["hill"] = Art.Hill(),
        ["room"] = Art.Room(),
        ["person"] = Art.Person(),
        ["rays"] = Art.Rays(),
    };

    private readonly WorldObject _world = new("world");
    private readonly Renderer _renderer = new();
    private readonly HashSet<string> _requested = [];
    private CommandAnimator _animator = new();

    public Stage(params NodeDescription[] descriptions)
    {
        Engine = new Engine(new Input()) { Screen = (Width, Height) };
        Scene = new Scene2D(Engine, _world);
        Transitions = new SceneTransitions(Scene, _world);
        Scene.SetCanvasSize(Width, Height);
        Scene.SetLayers([new LayerDescription { name = "back", influence = 0.5f }, new LayerDescription { name = "front" }]);
        Scene.SetDescriptions(descriptions);
    }

    public Engine Engine { get; }

    public Scene2D Scene { get; }

    public SceneTransitions Transitions { get; }

    /// <summary>All pictures by path. A step gets only those that it has asked for.</summary>
    public Dictionary<string, Texture> Textures { get; } = new(Drawn);

    private IModule[] Modules => [Scene, Transitions];

    /// <summary>The command that places an object under the name of its description.</summary>
    public static AddObject Add(string name) => new() { objectID = name, descriptionID = name };

    void IPreloader.Register<TLoader>(params string[] args) => _requested.Add(args[0]);

    void IPreloader.SetCacheSize<TLoader>(int capacity)
    {
    }

    T? IResources.Get<T>(params string[] args) where T : class =>
        _requested.Contains(args[0]) ? Textures.GetValueOrDefault(args[0]) as T : null;

    /// <summary>Starts a step with these commands, as the engine does.</summary>
    public Stage Play(params Command[] commands)
    {
        _requested.Clear();
        Array.ForEach(Modules, module => module.Preload(commands, this));
        _animator = new CommandAnimator(Engine.EvaluateCondition);
        _animator.AddEvent(null, 0, _ => Array.ForEach(Modules, module => module.BeginCommands(_animator, commands, this)));
        foreach (var command in commands)
            Array.ForEach(Modules, module => module.Apply(_animator, command, this));
        return Advance(0);
    }

    public Stage Advance(float seconds)
    {
        _animator.Tick(seconds);
        Array.ForEach(Modules, module => module.UpdateModule(_animator, seconds));
        return this;
    }

    /// <summary>Shows the scene on a screen that may be wider than the canvas.</summary>
    public Stage Widen(int screenWidth)
    {
        Engine.Screen = (screenWidth, Height);
        return this;
    }

    /// <summary>What the reader sees.</summary>
    public Texture Draw()
    {
        // In a window it lies on the graphics card, where the finalizer mustn't free it beside the drawing.
        using var picture = new RenderTarget(Engine.Screen.Width, Height);
        _renderer.Draw(_world, Vector2.Zero, Scene2D.ViewHalfHeight, picture, SKColors.Black);
        return Texture.FromPixels(picture.Width, picture.Height, picture.ReadPixels());
    }
}
