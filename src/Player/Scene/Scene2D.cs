using System.Numerics;
using Storvane.Host;
using Storvane.Player.Commands;

namespace Storvane.Player;

/// <summary>
/// The module that owns what the reader looks at: layers, a camera, and the objects that the script places, each a tree of nodes
/// built from a description. <see cref="SceneCommands"/> knows what the script's commands do to it.
/// </summary>
public sealed class Scene2D : IModule
{
    /// <summary>Half the height of the view in world units. The view stands still around the world's origin.</summary>
    public const float ViewHalfHeight = 5;

    /// <summary>The depth between two objects, within which the nodes of one object lie.</summary>
    private const float ObjectSpacing = 1;

    private readonly Dictionary<string, SceneObject> _objects = [];
    private readonly HashSet<string> _missed = [];

    private List<SceneLayer> _layers = [];
    private Dictionary<string, NodeDescription>? _descriptions;
    private bool _hasLayers;

    /// <summary>Makes an empty scene, drawn below an object of the world.</summary>
    public Scene2D(Engine engine, WorldObject world)
    {
        Engine = engine;
        Root = new WorldObject("scene", world);
        Kinds = new NodeKinds(Videos);
        Camera = new SceneCamera(this, _layers);
    }

    internal Engine Engine { get; }

    public WorldObject Root { get; }

    public SceneCamera Camera { get; private set; }

    internal Renderer Renderer { get; } = new();

    /// <summary>What plays the scene's films. Needs an update every frame.</summary>
    public VideoBackends Videos { get; } = new();

    /// <summary>The kinds of node that descriptions can ask for.</summary>
    public NodeKinds Kinds { get; }

    public int CanvasWidth { get; private set; }

    public int CanvasHeight { get; private set; }

    /// <summary>From the farthest to the nearest.</summary>
    public IReadOnlyList<SceneLayer> Layers => _layers;

    public IReadOnlyDictionary<string, SceneObject> Objects => _objects;

    /// <summary>What the step that plays has loaded.</summary>
    public IResources? Resources { get; private set; }

    /// <summary>The view as the screen shows it.</summary>
    public Camera View => new(Vector2.Zero, ViewHalfHeight, Engine.Screen.Width, Engine.Screen.Height);

    private bool IsSetUp => _hasLayers && _descriptions is not null;

    public void SetCanvasSize(int width, int height)
    {
        CanvasWidth = width;
        CanvasHeight = height;
        FitLayers();
    }

    /// <summary>Starts anew with these layers, the farthest first. All objects go.</summary>
    public void SetLayers(IReadOnlyList<LayerDescription>? layerDescriptions)
    {
        foreach (var placed in _objects.Values)
            placed.Destroy();
        _objects.Clear();
        foreach (var layer in _layers)
            layer.Destroy();

        _hasLayers = layerDescriptions is not null;
        _layers = (layerDescriptions ?? [])
            .Where(description => !string.IsNullOrEmpty(description.name))
            .Select(description => new SceneLayer(description.name!, description.influence, Root))
            .ToList();
        Camera = new SceneCamera(this, _layers);
        FitLayers();
    }

    /// <summary>Installs what the script may place. Objects on the screen change to their new descriptions.</summary>
    public void SetDescriptions(IReadOnlyList<NodeDescription?>? known, Action? onDone = null)
    {
        _descriptions = null;
        if (known is not null)
        {
            _descriptions = [];
            foreach (var description in known)
            {
                if (description?.id is { } id)
                    _descriptions[id] = description;
            }
        }

        if (_objects.Count > 0)
            new DescriptionUpdate(this, Engine).Run(onDone);
        else
            onDone?.Invoke();
    }

    public SceneObject? GetObject(string? id) => id is null ? null : _objects.GetValueOrDefault(id);

    public NodeDescription? GetDescription(string? id) => id is null ? null : _descriptions?.GetValueOrDefault(id);

    /// <summary>The description that a command names; an unknown one shows nothing.</summary>
    internal NodeDescription Describe(string? id)
    {
        if (GetDescription(id) is { } known)
            return known;
        if (!string.IsNullOrEmpty(id))
            Miss($"The scene has no description '{id}'");
        return new EmptyDescription { id = id };
    }

    /// <summary>Logs once what the script names and the scene doesn't have.</summary>
    internal void Miss(string message)
    {
        if (_missed.Add(message))
            Log.Warn(message);
    }

    /// <summary>Places an empty object in front of all others, until the end of the step.</summary>
    public SceneObject AddObject(string id)
    {
        var placed = new SceneObject(id, Camera.Root);
        _objects[id] = placed;
        BringToFront(placed);
        return placed;
    }

    public void BringToFront(SceneObject placed)
    {
        placed.Order = _objects.Count;
        UpdateDrawOrder();
    }

    /// <summary>Makes an object that is placed show what its description and variables ask for now.</summary>
    public void BuildObject(SceneObject placed, IResources resources)
    {
        if (!placed.IsPlaced)
            return;
        Kinds.BuildNode(resources, placed.Description, placed.Transform, placed.Variables);
        placed.Transform.SetVariables(placed.Variables);

        // New nodes need their depth and tint.
        var nodes = placed.Transform.Leaves.ToList();
        for (var i = 0; i < nodes.Count; i++)
            nodes[i].SetDepth(-ObjectSpacing / nodes.Count * i);
        ApplyTint(placed);
    }

    /// <summary>Changes one variable of an object from outside the script; false when there is no such object.</summary>
    public bool SetObjectVariable(string? objectId, string name, string value)
    {
        if (GetObject(objectId) is not { } placed || Resources is null)
            return false;
        ChangeVariables(placed, new Dictionary<string, string> { [name] = value }, Resources);
        return true;
    }

    /// <summary>Changes variables of an object, and with them what it shows.</summary>
    internal void ChangeVariables(SceneObject placed, Dictionary<string, string> changes, IResources resources)
    {
        foreach (var (name, value) in changes)
            placed.Variables[name] = value;
        BuildObject(placed, resources);

        if (!changes.TryGetValue(ObjectPlan.Expression, out var mood) || mood == "")
            return;
        var answers = Kinds.Walk(placed.Description, placed.Variables).OfType<IChoice>()
            .Select(choice => choice.Knows(ObjectPlan.Expression, mood)).OfType<bool>().ToList();
        if (answers.Count > 0 && !answers.Contains(true))
            Miss($"'{placed.Description?.id}' has no expression '{mood}'");
    }

    /// <summary>Gives an object its own tint times that of each layer.</summary>
    public void ApplyTint(SceneObject placed)
    {
        foreach (var layer in _layers)
            ApplyTint(placed, layer);
    }

    /// <summary>Gives all objects the tint of a layer times their own.</summary>
    public void ApplyTint(SceneLayer layer)
    {
        foreach (var placed in _objects.Values)
            ApplyTint(placed, layer);
    }

    /// <summary>Draws the scene as it is now into a picture, without the transitions over it.</summary>
    public void RenderInto(RenderTarget target)
    {
        UpdateObjects(0);
        Renderer.Draw(Root, Vector2.Zero, ViewHalfHeight, target, Window.Background);
    }

    void IModule.SetEnabled(bool enabled) => Root.Active = enabled;

    void IModule.Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        var looks = ObjectLook.Read(Engine.Notes.Scene);
        foreach (var id in ObjectPlan.MakeAll(this, commands, preloader).Keys)
            looks.GetValueOrDefault(id)?.Preload(preloader);
        foreach (var command in commands)
            Kinds.PreloadNode(preloader, null, SceneCommands.DescribeNode(this, command), new Dictionary<string, string>());
    }

    /// <summary>
    /// A step names everything that it shows. What it places again is kept, hidden until its command comes; the rest goes.
    /// </summary>
    void IModule.BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources)
    {
        if (!IsSetUp)
            return;
        foreach (var layer in _layers)
            layer.Tint = layer.BaseTint = Tint.None;

        var earlier = _objects.ToDictionary();
        var looks = ObjectLook.Read(Engine.Notes.Scene);
        _objects.Clear();
        foreach (var (id, plan) in ObjectPlan.MakeAll(this, commands, null))
        {
            if (!earlier.Remove(id, out var placed))
                placed = new SceneObject(id, Camera.Root);
            placed.StandIn(null);
            placed.Reset();
            TakeUp(placed, looks.GetValueOrDefault(id), plan.Rids);
            placed.Transform.KeepOnly(plan.Rids);
            placed.VariableChanges = plan.VariableChanges;
            placed.Order = _objects.Count;
            _objects[id] = placed;
        }
        foreach (var gone in earlier.Values)
            gone.Destroy();
        UpdateDrawOrder();
        Camera.Reset();
    }

    void IModule.EndCommands() => Engine.Notes.BeginScene(ObjectLook.Write(_objects));

    bool IModule.Apply(CommandAnimator animator, Command command, IResources resources)
    {
        Resources = resources;
        return IsSetUp && new SceneCommands(this, animator, resources).Apply(command);
    }

    void IModule.UpdateModule(CommandAnimator animator, float dt)
    {
        Kinds.Pointer.Read(Engine.Input, View, taken: Engine.IsPointerOverControls());
        UpdateObjects(dt);
    }

    /// <summary>A tap on a clickable object leads the story on, once.</summary>
    bool IModule.OnInput(Tap tap)
    {
        // The space key comes as a tap at -1, which must not hit objects that reach beyond the screen.
        if (tap.X < 0 || Engine.IsPreparing)
            return false;
        var point = new Camera(Vector2.Zero, ViewHalfHeight, tap.ScreenWidth, tap.ScreenHeight).ScreenToWorld(new Vector2(tap.X, tap.Y));
        var hit = _objects.Values.FirstOrDefault(placed => placed.ClickTarget is not null && placed.IsHit(point));
        if (hit?.Clickable is not { } tapped)
            return false;
        hit.Clickable = null;
        Engine.Notes.Add(tapped);
        Engine.Jump(tapped.nextID);
        return true;
    }

    /// <summary>
    /// Lets characters look as they were left. Those that do already go on as they are; of those that the step doesn't know, nothing stays.
    /// </summary>
    private void TakeUp(SceneObject placed, ObjectLook? look, IReadOnlySet<int> rids)
    {
        var looks = look?.Characters ?? [];
        if (look is not null && look.Description != placed.Description?.id
            || placed.Transform.Leaves.OfType<CharacterNode>().Any(character =>
                looks.GetValueOrDefault(character.Object.Name) is not { } left || !ObjectLook.AreEqual(character.Look, left)))
        {
            placed.Destroy();
            placed.Description = GetDescription(look?.Description);
        }
        placed.Transform.Looks = looks.Where(left => rids.Contains(Node.ToRid(left.Key, create: true))).ToDictionary();
    }

    private void FitLayers()
    {
        if (CanvasHeight <= 0)
            return;
        foreach (var layer in _layers)
            layer.Fit(CanvasWidth, CanvasHeight);
    }

    /// <summary>
    /// Spreads the layers in depth so that all objects fit between two of them, and the objects by their order, which starts again
    /// at 0.
    /// </summary>
    private void UpdateDrawOrder()
    {
        for (var i = 0; i < _layers.Count; i++)
            _layers[i].Depth = ObjectSpacing * (_objects.Count * (_layers.Count - i));

        var order = 0;
        foreach (var placed in _objects.Values.OrderBy(placed => placed.Order).ToList())
        {
            placed.Order = order++;
            placed.Transform.SetDepth(-ObjectSpacing * placed.Order);
        }
    }

    private void UpdateObjects(float dt)
    {
        foreach (var placed in _objects.Values)
            placed.Update(dt);
    }

    private static void ApplyTint(SceneObject placed, SceneLayer layer)
    {
        var tint = layer.Tint * placed.Tint;
        placed.Transform.SetColor(layer.Name, tint.Color, tint.Saturation);
    }
}
