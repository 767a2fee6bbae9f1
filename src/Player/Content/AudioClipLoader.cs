using Storvane.Host;

namespace Storvane.Player;

/// <summary>Loads a sound and decodes it whole: right for effects and voices.</summary>
public class AudioClipLoader : TypedResourceLoader<SoundClip>
{
    protected virtual bool Streamed => false;

    public override void Load(string[] args, Action onComplete) => ResourceProvider.LoadDecoded(
        ResourceProvider.Current, args[0], data => SoundClip.FromBytes(args[0], data, Streamed), clip =>
        {
            Resource = clip;
            onComplete();
        });

    public override void Unload() => Resource = null;
}

/// <summary>Loads a sound that is decoded while it plays: right for music and ambience.</summary>
public sealed class StreamedAudioClipLoader : AudioClipLoader
{
    protected override bool Streamed => true;
}
