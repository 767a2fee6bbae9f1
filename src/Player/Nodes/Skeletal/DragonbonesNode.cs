using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>
/// A DragonBones character in the scene. Endless animations run with the frames; counted ones move only when a command scrubs them.
/// </summary>
public sealed class DragonbonesNode : CharacterNode
{
    private static readonly Renderer HitRenderer = new();

    private readonly DragonBonesArmature _armature;
    private readonly SkeletonView _view;
    private readonly PageMaterials _materials;
    private readonly ScenePointer _pointer;
    private readonly DraggedBone[] _draggedBones;
    private readonly Dictionary<string, string?> _displays = [];
    private readonly Dictionary<DragonBonesData, SkeletonData> _skins = [];

    /// <summary>The skins of other characters that it wears, the last one on top.</summary>
    private readonly List<DragonBonesData> _borrowed = [];

    private bool _displaysChanged;
    private Playback? _playback;

    private DragonbonesNode(Description description, DragonBonesData data, DragonBonesArmature armature, SkeletonView view,
        PageMaterials materials, ScenePointer pointer) : base(description.id, description.layer!, view)
    {
        (_armature, _view, _materials, _pointer) = (armature, view, materials, pointer);
        Hold(data, armature.Skeleton.Data);
        // Where several can be touched, the last one described takes the touch.
        _draggedBones = [.. (description.interactions ?? []).Reverse().OfType<Description.Interaction>()
            .Select(interaction => armature.FindBone(interaction.bone ?? "") is { } bone ? new DraggedBone(bone, interaction) : null)
            .OfType<DraggedBone>()];
    }

    public override CharacterLook Look => new()
    {
        Borrowed = [.. _borrowed.Select(skin => skin.Paths)], Displays = new(_displays), Motions = _armature.Motions,
    };

    protected override void Restore(CharacterLook look, IResources resources)
    {
        foreach (var paths in look.Borrowed)
        {
            if (resources.Get<DragonBonesData>(paths) is { } skin)
                ReplaceSkin(skin);
        }
        foreach (var (slot, display) in look.Displays)
            SetSlotDisplay(slot, display);
        _playback = _armature.Resume(look.Motions);
        Advance(0);
    }

    /// <summary>
    /// Without a name, the animation stops. A negative <paramref name="t"/> starts one, to play as often as its data says; from 0 to 1
    /// it is frozen at that share of it.
    /// </summary>
    public override bool Animate(string? animation, float t)
    {
        if (string.IsNullOrEmpty(animation))
        {
            _armature.Stop();
            Advance(0);
            // An endless one stays, so that updates still show bones being dragged. A counted one goes, so that scrubbing restarts it.
            if (_playback is { Loop: false })
                _playback = null;
        }
        else if (!_armature.HasAnimation(animation))
            return false;
        else if (t < 0)
            _playback = _armature.Play(animation);
        else
        {
            if (_playback is null || _playback.Loop || _playback.Animation.Name != animation)
                _playback = _armature.Play(animation, 1);
            _playback.TimeScale = 0;
            _armature.Seek(_playback, _playback.Animation.Duration * t);
            _view.Show(_armature.Skeleton);
        }
        return true;
    }

    public override void Update(float dt)
    {
        if (_displaysChanged)
            ApplyDisplays();
        if (_playback is { Loop: true })
            Advance(dt);
        if (_draggedBones.Length > 0)
            FollowPointer(dt);
    }

    /// <summary>Whether something of the character can be seen at the point.</summary>
    public override bool HitTest(Vector2 point)
    {
        if (GetBounds()?.Contains(point) != true)
            return false;
        Update(0);
        using var pixel = new RenderTarget(1, 1);
        HitRenderer.Draw(Object, point, Math.Abs(Object.WorldScaleX) / 2, pixel);
        return pixel.ReadPixel(0, 0).Alpha > 0;
    }

    /// <summary>Where a bone is in the world; the world's origin for an unknown one.</summary>
    public Vector2 GetBonePosition(string? bone) =>
        _armature.FindBone(bone ?? "") is { } found ? Object.ToWorld(found.Position) : Vector2.Zero;

    /// <summary>Shows another of a slot's displays from the next update on; no name, or one that the slot lacks, shows nothing.</summary>
    public void SetSlotDisplay(string slot, string? display)
    {
        _displays[slot] = display;
        _displaysChanged = true;
    }

    /// <summary>The displays that each slot can show by its own skin, in the character's order; slots without any are left out.</summary>
    public IReadOnlyDictionary<string, IReadOnlyList<string>>? GetSlotDisplays()
    {
        var data = _armature.Skeleton.Data;
        return data.DefaultSkin is null ? null : _armature.Slots
            .Select(slot => (slot.Name, Displays: data.DisplaysOf(slot.Name)!))
            .Where(slot => slot.Displays.Count > 0)
            .ToDictionary(slot => slot.Name, slot => slot.Displays);
    }

    /// <summary>Dresses the character in another one's default skin.</summary>
    public void ReplaceSkin(DragonBonesData data)
    {
        if (data.Armatures is not [var skin, ..] || skin.DefaultSkin is null)
            return;
        Update(0);
        if (!_skins.ContainsKey(data))
            Hold(data, skin);
        _borrowed.Remove(data);
        _borrowed.Add(data);
        // Its own skin replaces all others.
        if (_skins[data] == _armature.Skeleton.Data)
            _borrowed.Clear();
        _armature.Wear(_skins[data]);
        Advance(0);
    }

    public override void Destroy()
    {
        base.Destroy();
        foreach (var data in _skins.Keys)
            data.Release();
        _skins.Clear();
    }

    protected override void SetTint(SKColorF color, float saturation) => _materials.SetTint(color, saturation);

    private void Hold(DragonBonesData data, SkeletonData worn)
    {
        data.Hold();
        _skins.Add(data, worn);
        _materials.Add(data.Pages);
    }

    private void Advance(float seconds)
    {
        _armature.Advance(seconds);
        _view.Show(_armature.Skeleton);
    }

    private void ApplyDisplays()
    {
        foreach (var (name, display) in _displays)
        {
            if (_armature.FindSlot(name) is { } slot)
                slot.DisplayIndex = display is null ? -1 : (_armature.Skeleton.Data.DisplaysOf(name) ?? []).ToList().IndexOf(display);
        }
        _displaysChanged = false;
        Advance(0);
    }

    private void FollowPointer(float dt)
    {
        var point = Object.FromWorld(_pointer.Position);
        if (_pointer.WentDown && !Array.Exists(_draggedBones, bone => bone.Held))
            _ = Array.Exists(_draggedBones, bone => bone.Grab(point));
        foreach (var bone in _draggedBones)
        {
            if (_pointer.WentUp)
                bone.LetGo();
            if (bone.Held)
                bone.Move(point);
            else
                bone.Wobble(dt);
        }
    }

    public sealed class Description : NodeDescription
    {
        /// <summary>The skeleton, NAME_ske.json.</summary>
        public string? path;

        /// <summary>None for the atlas that lies beside the skeleton.</summary>
        public string?[]? atlasPaths;

        /// <summary>None for the first armature of the skeleton.</summary>
        public string? armature;

        public string? layer;

        /// <summary>Started when the node is built.</summary>
        public string? animation;

        public Interaction?[]? interactions;

        /// <summary>Lets the reader play with a bone. Lengths are in the armature's units.</summary>
        public sealed class Interaction
        {
            public string? bone;

            /// <summary>How far the bone moves either way, and how far it turns, in degrees.</summary>
            public float limitX, limitY, limitR;

            /// <summary>
            /// How a released bone swings back. Each 1/60 s, its speed is multiplied by the factor, and gains this share of the way back.
            /// </summary>
            public float wobbleFactor = 0.91f, wobbleSpeed = 0.06f;

            public float weight = 1;
            public float interactRadius;
            public Area? interactArea;

            /// <summary>For editors.</summary>
            public bool drawBorder;

            /// <summary>A rectangle to touch, its centre seen from the bone.</summary>
            public sealed class Area
            {
                public float x, y, w, h;
            }
        }
    }

    public sealed class Builder(ScenePointer pointer) : NodeBuilder<Description>
    {
        /// <summary>Characters that stay loaded for the steps after.</summary>
        private const int RetainedCharacters = 3;

        public override void Preload(IPreloader preloader, Description description)
        {
            preloader.SetCacheSize<DragonbonesLoader>(RetainedCharacters);
            preloader.Register<DragonbonesLoader>(DragonbonesLoader.Paths(description.path, description.atlasPaths));
        }

        protected override Node? Create(IResources resources, Description description, TransformNode parent)
        {
            if (parent.GetOrAdd(description.layer) is not { } place
                || resources.Get<DragonBonesData>(DragonbonesLoader.Paths(description.path, description.atlasPaths)) is not { } data
                || data.Armatures.FirstOrDefault(IsWanted) is not { } skeleton)
                return null;

            var materials = new PageMaterials([]);
            var view = new SkeletonView(description.id, place, materials);
            var node = new DragonbonesNode(description, data, new DragonBonesArmature(skeleton), view, materials, pointer);
            node.Advance(0);
            node.Play(description.animation);
            return node;

            bool IsWanted(SkeletonData armature) => description.armature is null || armature.Name == description.armature;
        }
    }
}
