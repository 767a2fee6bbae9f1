using System.Numerics;
using System.Text.Json;
using SkiaSharp;
using Storvane.Player.Commands;

namespace Storvane.Player;

/// <summary>
/// Puts scene commands on the timeline of their step. Nothing changes here: the effects run when the timeline reaches them, find
/// their object by its id then, and do nothing when there is none.
/// </summary>
internal sealed class SceneCommands(Scene2D scene, CommandAnimator animator, IResources resources)
{
    /// <summary>Changes up to this many seconds happen at once.</summary>
    private const float Instant = 0.001f;

    /// <summary>Followers come after what they follow, the camera after them, and its shaking last.</summary>
    private const int FollowOrder = 1, CameraOrder = 16, ShakeOrder = 17;

    private SceneCamera Camera => scene.Camera;

    /// <summary>The node that a command brings along, which the scene's descriptions don't hold; none for other commands.</summary>
    public static NodeDescription? DescribeNode(Scene2D scene, Command command) => command switch
    {
        Particles particles => new ParticlesNode.Description
        {
            path = particles.path,
            atlasPath = particles.atlasPath,
            emitter = particles.emitter,
            layer = particles.layer,
            x = particles.x,
            y = particles.y,
            scale = particles.scale,
            rotation = particles.rotation * MathF.PI / 180,
        },
        // Fills the canvas from its lower to its upper edge, in the middle.
        Video video => new VideoNode.Description
        {
            path = video.path, layer = video.layer, x = scene.CanvasWidth / 2, h = scene.CanvasHeight,
        },
        _ => null,
    };

    /// <summary>False when the command is none of the scene's.</summary>
    public bool Apply(Command command) => ApplyToObject(command) || ApplyToScene(command);

    private bool ApplyToObject(Command command)
    {
        switch (command)
        {
            case AddObject add:
                At(add, add.objectID, placed =>
                {
                    if (scene.Engine.EvaluateOnce(add, add.condition))
                        Add(placed, add.descriptionID);
                });
                return true;
            case SetObjectVars change:
                At(change, change.objectID, placed => scene.ChangeVariables(placed, Fill(change), resources));
                return true;
            case RemoveObject remove:
                At(remove, remove.objectID, placed => placed.Show(false));
                return true;
            case MoveObject move:
                Tween(move, move.objectID, move.time,
                    (placed, t) => placed.Transform.Place(placed.BasePlacement.Towards(Camera.Resolve(move), t)),
                    placed => placed.BasePlacement = Camera.Resolve(move),
                    move.easing);
                return true;
            case FollowObject follow:
                During(follow, follow.objectID, follow.time, (placed, _) =>
                {
                    placed.BasePlacement = Camera.ResolvePlace(follow.targetID, follow.anchor);
                    placed.Transform.Place(placed.BasePlacement);
                }, order: FollowOrder);
                return true;
            case FlipObject flip:
                At(flip, flip.objectID, placed => placed.Transform.Flipped = !placed.Transform.Flipped);
                return true;
            case PushObjectFront push:
                At(push, push.objectID, scene.BringToFront);
                return true;
            case SetObjectColor color:
                var objectTint = TintOf(color.r, color.g, color.b, color.saturation);
                Tween(color, color.objectID, color.time,
                    (placed, t) =>
                    {
                        placed.Tint = placed.BaseTint.Towards(objectTint, t);
                        scene.ApplyTint(placed);
                    },
                    placed => placed.BaseTint = objectTint);
                return true;
            case ObjectTransition transition:
                new ObjectTransitions(scene, animator, transition).Apply();
                return true;
            case AnimateObject { time: <= Instant } animate:
                At(animate, animate.objectID, placed => Animate(placed, animate.animation, -1));
                return true;
            case AnimateObject animate:
                During(animate, animate.objectID, animate.time, (placed, t) => Animate(placed, animate.animation, t));
                return true;
            case SetObjectClickable clickable:
                // What has been tapped is noted for those who come back later.
                At(clickable, clickable.objectID, placed => placed.Clickable = scene.Engine.Notes[clickable] is null ? clickable : null);
                return true;
            default:
                return false;
        }
    }

    private bool ApplyToScene(Command command)
    {
        switch (command)
        {
            case MoveCamera move:
                Tween(move, move.time,
                    t => Camera.Frame(Camera.BaseFraming, Camera.Resolve(move), t),
                    () => Camera.BaseFraming = Camera.Resolve(move),
                    move.easing, move is MoveCameraID ? CameraOrder : 0);
                return true;
            case CameraFollow follow:
                animator.AddLerp(follow.id, follow.startTime, follow.time, _ =>
                {
                    Camera.BaseFraming = Camera.ResolveFraming(follow.targetID, follow.anchor);
                    Camera.Frame(Camera.BaseFraming);
                }, order: CameraOrder);
                return true;
            case ShakeCamera shake:
                animator.AddLerp(shake.id, shake.startTime, shake.time, t =>
                {
                    var offset = new Vector2(shake.amountX * Swing(), shake.amountY * Swing());
                    Camera.Root.ShakeLayers(shake.layers ?? [], offset * (1 - t));
                }, order: ShakeOrder);
                return true;
            case CameraColor color:
                var layerTint = TintOf(color.r, color.g, color.b, color.saturation);
                var layers = scene.Layers.Where(layer => color.layers?.Contains(layer.Name) == true).ToList();
                Tween(color, color.time,
                    t => layers.ForEach(layer =>
                    {
                        layer.Tint = layer.BaseTint.Towards(layerTint, t);
                        scene.ApplyTint(layer);
                    }),
                    () => layers.ForEach(layer => layer.BaseTint = layerTint));
                return true;
            default:
                if (DescribeNode(scene, command) is not { } description)
                    return false;
                AddNode(command, description);
                return true;
        }
    }

    /// <summary>Shows an object as new, in front of all others. Nodes of the same description are used again.</summary>
    private void Add(SceneObject placed, string? descriptionId)
    {
        placed.Place(scene.Describe(descriptionId));
        scene.BringToFront(placed);
        scene.BuildObject(placed, resources);
    }

    /// <summary>
    /// Fills in the story's variables as they are when it gets there. Who comes back later finds the same texts. If the chapter has changed
    /// since, the note may be another command's.
    /// </summary>
    private Dictionary<string, string> Fill(SetObjectVars change)
    {
        if (scene.Engine.Notes[change] is ['{', ..] note
            && JsonSerializer.Deserialize(note, LookFormat.Default.DictionaryStringString) is { } known
            && known.Keys.SequenceEqual(change.variables.Keys))
            return known;
        var filled = change.variables.ToDictionary(text => text.Key, text => scene.Engine.InsertVariables(text.Value) ?? "");
        if (!filled.SequenceEqual(change.variables))
            scene.Engine.Notes[change] = JsonSerializer.Serialize(filled, LookFormat.Default.DictionaryStringString);
        return filled;
    }

    private void Animate(SceneObject placed, string? animation, float t)
    {
        if (placed.IsPlaced && !placed.Transform.Animate(animation, t) && !string.IsNullOrEmpty(animation))
            scene.Miss($"Nothing in '{placed.Description?.id}' has the animation '{animation}'");
    }

    /// <summary>Places an object that the script has no name for, until the end of the step.</summary>
    private void AddNode(Command command, NodeDescription description)
    {
        var id = Command.NewId();
        animator.AddEvent(command.id, command.startTime, _ =>
        {
            // A jump may have repeated the timeline.
            if (scene.GetObject(id) is not null)
                return;
            var placed = scene.AddObject(id);
            placed.Place(description);
            scene.BuildObject(placed, resources);
        });
    }

    /// <summary>
    /// A change that runs from the last committed state over a time, or happens at once when that is short. The next change starts
    /// from what is committed at the end.
    /// </summary>
    private void Tween(Command command, float time, Action<float> step, Action commit, Easing easing = Easing.Linear, int order = 0)
    {
        if (time <= Instant)
        {
            animator.AddEvent(command.id, command.startTime, _ =>
            {
                step(1);
                commit();
            });
            return;
        }
        animator.AddLerp(command.id, command.startTime, time, step, easing, order, commit);
    }

    private void Tween(
        Command command, string? objectId, float time, Action<SceneObject, float> step, Action<SceneObject> commit,
        Easing easing = Easing.Linear) =>
        Tween(command, time, t => With(objectId, t, step), () => With(objectId, commit), easing);

    private void During(Command command, string? objectId, float time, Action<SceneObject, float> effect, int order = 0) =>
        animator.AddLerp(command.id, command.startTime, time, t => With(objectId, t, effect), order: order);

    private void At(Command command, string? objectId, Action<SceneObject> effect) =>
        animator.AddEvent(command.id, command.startTime, _ => With(objectId, effect));

    private void With(string? objectId, float t, Action<SceneObject, float> effect)
    {
        if (scene.GetObject(objectId) is { } placed)
            effect(placed, t);
    }

    private void With(string? objectId, Action<SceneObject> effect)
    {
        if (scene.GetObject(objectId) is { } placed)
            effect(placed);
    }

    private static Tint TintOf(float r, float g, float b, float saturation) => new(new SKColorF(r, g, b), saturation);

    private static float Swing() => Random.Shared.NextSingle() * 2 - 1;
}
