using Storvane.Host;

namespace Storvane.Player;

/// <summary>Loads a sound and decodes it whole: right for effects and voices.</summary>
public class AudioClipLoader : TypedResourceLoader<SoundClip>
{
    protected virtual bool Streamed => false;

    public override void Load(string[] args, Action onComplete) => ResourceProvider.LoadData(args[0], data =>
        MainThread.Beside(() => data == null ? null : Decode(args[0], data), clip =>
        {
            Resource = clip;
            onComplete();
        }));

    public override void Unload() => Resource = null;

    private SoundClip? Decode(string name, byte[] data)
    {
        try
        {
            return SoundClip.FromBytes(name, data, Streamed);
        }
        catch (Exception error)
        {
            Log.Warn($"{name} is no sound that can be played", error);
            return null;
        }
    }
}

/// <summary>Loads a sound that is decoded while it plays: right for music and ambience.</summary>
public sealed class StreamedAudioClipLoader : AudioClipLoader
{
    protected override bool Streamed => true;
}
