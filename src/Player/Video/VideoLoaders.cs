using Storvane.Host;

namespace Storvane.Player;

/// <summary>Keeps a video in memory: right for one that loops.</summary>
public class VideoDataLoader : TypedResourceLoader<VideoResource>
{
    public override void Load(string[] args, Action onComplete) => ResourceProvider.LoadData(args[0], data =>
    {
        Resource = data is null ? null : new VideoResource(null, data);
        if (data is null)
            onComplete();
        else
            MainThread.Beside(() => VideoCopy.TryMake(data), _ => onComplete());
    });

    public override void Unload() => Resource = null;
}

/// <summary>Takes a video from the file that holds it. One that isn't here yet is loaded like any other content.</summary>
public sealed class VideoFileLoader : VideoDataLoader
{
    public override void Load(string[] args, Action onComplete)
    {
        // An address of a file that isn't here yet is no use: not every player opens those.
        if (!ResourceProvider.TryGetUrl(args[0], out var place) || !File.Exists(place))
        {
            base.Load(args, onComplete);
            return;
        }
        Resource = new VideoResource(place, null);
        onComplete();
    }
}
