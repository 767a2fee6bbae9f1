using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Brings the objects on the screen to new descriptions while the story plays. Moved groups and anchors are moved; objects in which
/// anything else has changed are built again, once their pictures are loaded, and the story waits for that.
/// </summary>
internal sealed class DescriptionUpdate(Scene2D scene, Engine engine)
{
    /// <param name="onDone">Called once, also when something fails.</param>
    public void Run(Action? onDone)
    {
        var wasPlaying = false;
        try
        {
            var changed = PatchAll();
            if (changed.Count > 0 && scene.Resources is ResourceSet resources)
            {
                wasPlaying = engine.IsPlaying;
                if (wasPlaying)
                    engine.Paused = true;
                foreach (var (placed, description) in changed)
                    ObjectPlan.Preload(scene.Kinds, resources, description, placed.VariableChanges);
                resources.Load(() =>
                {
                    Rebuild(changed, resources);
                    Finish();
                });
                return;
            }
        }
        catch (Exception failure)
        {
            Log.Error("The scene can't change to its new descriptions", failure);
        }
        Finish();

        void Finish()
        {
            if (wasPlaying)
                engine.Paused = false;
            onDone?.Invoke();
        }
    }

    /// <summary>Moves the objects that have only moved, and returns the others with their new descriptions.</summary>
    private List<(SceneObject Placed, NodeDescription Description)> PatchAll()
    {
        var changed = new List<(SceneObject, NodeDescription)>();
        foreach (var placed in scene.Objects.Values)
        {
            // An object that isn't placed yet must not use its old nodes again.
            if (!placed.IsPlaced)
                placed.Destroy();

            // An object without a new description stays as it is.
            if (scene.GetDescription(placed.Description?.id) is not { } description)
                continue;
            if (TryPatch(placed.Transform.FindChild(description.id), placed.Description, description))
                placed.Description = description;
            else
                changed.Add((placed, description));
        }
        return changed;
    }

    private void Rebuild(List<(SceneObject, NodeDescription)> changed, IResources resources)
    {
        foreach (var (placed, description) in changed)
        {
            var visible = placed.Visible;
            placed.Destroy();
            placed.Description = description;
            placed.Transform.SetVisible(visible);
            try
            {
                scene.BuildObject(placed, resources);
            }
            catch (Exception failure)
            {
                // Go on with the others, because the story waits until all are done.
                Log.Error($"The object of '{description.id}' can't change to its new description", failure);
            }
        }
    }

    /// <summary>
    /// Moves what has only moved. False when the nodes must be built again; what was moved until then does no harm.
    /// </summary>
    private static bool TryPatch(Node? node, NodeDescription? old, NodeDescription? next)
    {
        if (old is null || next is null || old.id != next.id)
            return old is null && next is null;

        switch (old, next)
        {
            case (TransformNode.Description from, TransformNode.Description to):
                Place(node, to.x, to.y, to.scale);
                return from.children?.Count == to.children?.Count
                    && (to.children ?? []).Zip(from.children ?? []).All(pair => TryPatchChild(node, pair.Second, pair.First));

            case (VariantsNode.Description from, VariantsNode.Description to):
                return from.name == to.name && from.values?.Count == to.values?.Count && (to.values ?? []).All(
                    entry => from.values!.TryGetValue(entry.Key, out var value) && TryPatchChild(node, value, entry.Value));

            case (AnchorNode.Description from, AnchorNode.Description to) when from.layer == to.layer:
                Place(node, to.x, to.y, to.scale);
                return true;

            default:
                return DescriptionEquality.AreEqual(old, next);
        }
    }

    private static bool TryPatchChild(Node? parent, NodeDescription? old, NodeDescription? next) =>
        TryPatch((parent as TransformNode)?.FindChild(next?.id), old, next);

    private static void Place(Node? node, float x, float y, float scale) =>
        (node as TransformNode)?.Place(new Placement(new(x, y), scale));
}
