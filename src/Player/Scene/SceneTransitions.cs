using System.Numerics;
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
    private readonly WorldObject root = new("transitions", world) { Position = new Vector3(0, 0, -10) };

    private readonly List<SceneTransitionOverlay> running = [];

    void IModule.SetEnabled(bool enabled) => root.Active = enabled;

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
        running.ForEach(overlay => overlay.Dispose());
        running.Clear();
    }

    bool IModule.Apply(CommandAnimator animator, Command command, IResources resources)
    {
        if (command is not TransitionCommand transition)
            return false;

        var named = Looks.Find(NameOf(transition));
        SceneTransitionOverlay? overlay = null;
        animator.AddEvent(null, transition.startTime, lateness =>
        {
            // Nothing can be seen of a transition that a jump or a long frame passes over.
            if (lateness >= transition.time)
                return;
            overlay = named is null
                ? new SceneTransitionOverlay(scene, root, MaterialOf(transition, resources), "_k")
                : new SceneTransitionOverlay(scene, root, new Material { Look = named }, "progress");
            running.Add(overlay);
        });
        animator.AddLerp(transition.id, transition.startTime, transition.time, t => overlay?.SetProgress(t), transition.easing);
        animator.AddEvent(null, transition.startTime + transition.time, _ =>
        {
            if (overlay is not null && running.Remove(overlay))
                overlay.Dispose();
            overlay = null;
        });
        return true;
    }

    /// <summary>The effect that a command asks for by name; none for those with a look of their own.</summary>
    private static string? NameOf(TransitionCommand command) => command switch
    {
        Shader shader => shader.name,
        PageCurl => "GL-Transitions/InvertedPageCurl",
        WaterDrop => "GL-Transitions/WaterDrop",
        Zoom => "GL-Transitions/SimpleZoom",
        _ => null,
    };

    /// <summary>What can't be had as asked for, a mask or a named effect, becomes a blend.</summary>
    private static Material MaterialOf(TransitionCommand command, IResources resources)
    {
        if (command is Fade fade)
        {
            var material = new Material { Look = Looks.Get("SceneTransition/Fade") };
            material.Color = new(fade.r, fade.g, fade.b);
            return material;
        }
        if (command is Mask { maskTexture: { } path } mask && resources.Get<Texture>(path) is { } texture)
        {
            var material = new Material { Look = Looks.Get("SceneTransition/Mask") };
            material.SetTexture("_MaskTex", texture);
            material.SetFloat("_Soft", mask.soft);
            return material;
        }
        return new Material { Look = Looks.Get("SceneTransition/Blend") };
    }
}
