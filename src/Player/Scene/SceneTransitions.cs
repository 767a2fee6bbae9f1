using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player.Commands;

namespace Storvane.Player;

/// <summary>
/// The module that leads from one scene to the next. A transition takes a picture of the scene when it begins, and keeps showing it
/// while the commands after it build the new scene underneath.
/// </summary>
public sealed class SceneTransitions(Scene2D scene, WorldObject world) : IModule
{
    /// <summary>Nearer than everything in the scene.</summary>
    private readonly WorldObject _root = new("transitions", world) { Position = new Vector3(0, 0, -10) };

    private readonly List<SceneTransitionOverlay> _running = [];

    void IModule.SetEnabled(bool enabled) => _root.Active = enabled;

    void IModule.Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        foreach (var mask in commands.OfType<Mask>())
        {
            if (mask.maskTexture is not null)
                preloader.Register<TextureLoader>(mask.maskTexture);
        }
    }

    /// <summary>A new step ends the transitions of the last one.</summary>
    void IModule.BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources)
    {
        _running.ForEach(overlay => overlay.Dispose());
        _running.Clear();
    }

    bool IModule.Apply(CommandAnimator animator, Command command, IResources resources)
    {
        if (command is not TransitionCommand transition)
            return false;

        var material = MaterialOf(transition, resources);
        SceneTransitionOverlay? overlay = null;
        animator.AddEvent(null, transition.startTime, lateness =>
        {
            // Nothing can be seen of a transition that a jump or a long frame passes over.
            overlay = lateness < transition.time ? new SceneTransitionOverlay(scene, _root, material) : null;
            if (overlay is not null)
                _running.Add(overlay);
        });
        animator.AddLerp(transition.id, transition.startTime, transition.time, t => overlay?.SetProgress(t), transition.easing);
        animator.AddEvent(null, transition.startTime + transition.time, _ =>
        {
            if (overlay is not null && _running.Remove(overlay))
                overlay.Dispose();
            overlay = null;
        });
        return true;
    }

    /// <summary>A missing mask or an unknown effect becomes a plain blend.</summary>
    private static Material MaterialOf(TransitionCommand command, IResources resources)
    {
        var material = new Material();
        switch (command)
        {
            case Fade fade:
                material.Look = Looks.Get("SceneTransition/Fade");
                material.Color = new SKColorF(fade.r, fade.g, fade.b);
                break;
            case Mask { maskTexture: { } path } mask when resources.Get<Texture>(path) is { } texture:
                material.Look = Looks.Get("SceneTransition/Mask");
                material.SetTexture("_MaskTex", texture);
                material.SetFloat("_Soft", mask.soft);
                break;
            default:
                material.Look = Looks.Find(EffectOf(command)) ?? Looks.Get("SceneTransition/Blend");
                break;
        }
        return material;
    }

    private static string? EffectOf(TransitionCommand command) => command switch
    {
        Shader shader => shader.name,
        PageCurl => "GL-Transitions/InvertedPageCurl",
        WaterDrop => "GL-Transitions/WaterDrop",
        Zoom => "GL-Transitions/SimpleZoom",
        _ => null,
    };
}
