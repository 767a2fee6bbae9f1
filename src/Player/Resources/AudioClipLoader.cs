using Storvane.Host;

namespace Storvane.Player;

/// <summary>Loads a sound and decodes it whole: right for effects and voices.</summary>
public class AudioClipLoader : TypedResourceLoader<SoundClip>
{
    public override void Load(string[] args, Action onComplete) => Load(args[0], streamed: false, onComplete);

    public override void Unload() => Resource = null;

    protected void Load(string name, bool streamed, Action onComplete) => ResourceProvider.LoadDecoded(
        ResourceProvider.Current, name, data => SoundClip.FromBytes(name, data, streamed), clip => Take(clip, onComplete));

    protected void Take(SoundClip? clip, Action onComplete)
    {
        Resource = clip;
        onComplete();
    }
}

/// <summary>Loads a sound that is decoded while it plays, from its file where there is one: right for music and ambience.</summary>
public sealed class StreamedAudioClipLoader : AudioClipLoader
{
    public override void Load(string[] args, Action onComplete)
    {
        if (ResourceProvider.TryGetUrl(args[0], out var file) && File.Exists(file))
            ResourceProvider.Decode(args[0], () => SoundClip.FromFile(args[0], file), clip => Take(clip, onComplete));
        else
            Load(args[0], streamed: true, onComplete);
    }
}
