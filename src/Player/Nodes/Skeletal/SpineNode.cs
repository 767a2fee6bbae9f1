using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>A Spine character in the scene. What it plays runs with the frames while it shows.</summary>
public sealed class SpineNode : CharacterNode
{
    /// <summary>Seconds over which an animation is blended in when the command gives no time.</summary>
    private const float SoftStart = 0.2f;

    private readonly SpineData _data;
    private readonly Skeleton _skeleton;
    private readonly SkeletonView _view;
    private readonly AnimationPlayer _player = new();

    /// <summary>What the scene's own animation commands last started.</summary>
    private Playback? _current;

    private SpineNode(Description description, SpineData data, SkeletonView view) : base(description.id, description.layer!, view)
    {
        (_data, _view) = (data, view);
        _skeleton = new Skeleton(data.Skeleton);
        Advance(0);
    }

    public override CharacterLook Look => new() { Skin = _skeleton.Skin?.Name, Motions = _player.Motions };

    protected override void Restore(CharacterLook look, IResources resources)
    {
        if (look.Skin is not null)
            SetSkin(look.Skin);
        _player.Resume(look.Motions, _data.Skeleton);
        Advance(0);
    }

    /// <summary>
    /// Without a name, everything stops. A negative <paramref name="t"/> plays the animation over and over; from 0 to 1 it is frozen
    /// at that share of it.
    /// </summary>
    public override bool Animate(string? animation, float t)
    {
        if (string.IsNullOrEmpty(animation))
        {
            _player.Stop(_skeleton);
            _current = null;
            Advance(0);
            return true;
        }
        if (_data.Skeleton.FindAnimation(animation) is not { } found)
            return false;
        if (t < 0)
        {
            _current = _player.Start(0, found, playTimes: 0);
            _current.MixDuration = SoftStart;
            return true;
        }
        if (_current is null || _current.Loop || _current.Animation != found || !_player.Current.Contains(_current))
        {
            _current = _player.Start(0, found, playTimes: 1);
            _current.TimeScale = 0;
        }
        _current.Time = found.Duration * t;
        Advance(0);
        return true;
    }

    /// <summary>Plays an animation on a track. One that loops there already goes on, at the new speed.</summary>
    /// <param name="mix">Seconds over which it takes over from what played there.</param>
    public void Animate(string? animation, int track, float speed, float mix, bool loop)
    {
        if (string.IsNullOrEmpty(animation))
            return;
        if (_data.Skeleton.FindAnimation(animation) is not { } found)
        {
            MissAnimation(animation);
            return;
        }
        var playback = loop ? _player.Current.FirstOrDefault(running => running.Track == track && running.Animation == found) : null;
        try
        {
            playback ??= _player.Start(track, found, playTimes: 1);
        }
        catch (ArgumentException refusal)
        {
            Log.Info("Unable to set spine animation: " + refusal.Message);
            return;
        }
        playback.Loop = loop;
        playback.MixDuration = mix;
        playback.TimeScale = speed;
        ForceApplyState();
    }

    public void SetSkin(string? skin)
    {
        try
        {
            _skeleton.SetSkin(skin);
        }
        catch (ArgumentException refusal)
        {
            Miss($"Unable to set spine skin {skin} {refusal.Message}");
        }
        ForceApplyState();
    }

    public override void Update(float dt)
    {
        if (Object.ActiveInWorld)
            Advance(dt);
    }

    protected override void SetTint(SKColorF color, float saturation) => _data.Materials.SetTint(color, saturation);

    /// <summary>Shows a change at once instead of with the next frame.</summary>
    private void ForceApplyState()
    {
        _skeleton.SetSlotsToSetup();
        Advance(0.001f);
    }

    private void Advance(float seconds)
    {
        _player.Advance(seconds);
        _player.Apply(_skeleton);
        _skeleton.UpdateWorld();
        _view.Show(_skeleton);
    }

    public sealed class Description : NodeDescription
    {
        public string? path;
        public string? atlasPath;
        public string? layer;

        /// <summary>None for the character's default skin.</summary>
        public string? skin;

        /// <summary>Played over and over once the node is built.</summary>
        public string? animation;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        /// <summary>Characters that stay loaded for the steps after.</summary>
        private const int RetainedCharacters = 3;

        public override void Preload(IPreloader preloader, Description description)
        {
            preloader.SetCacheSize<SpineLoader>(RetainedCharacters);
            preloader.Register<SpineLoader>(description.path ?? "", description.atlasPath ?? "");
        }

        protected override Node? Create(IResources resources, Description description, TransformNode parent)
        {
            if (parent.GetOrAdd(description.layer) is not { } place
                || resources.Get<SpineData>(description.path ?? "", description.atlasPath ?? "") is not { } data)
                return null;
            var node = new SpineNode(description, data, new SkeletonView(description.id, place, data.Materials));
            if (!string.IsNullOrEmpty(description.skin))
                node.SetSkin(description.skin);
            node.Play(description.animation);
            return node;
        }
    }
}
