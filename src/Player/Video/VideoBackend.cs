using Storvane.Host;

namespace Storvane.Player;

/// <summary>One way to play a video. An object plays one video only; a kind overrides what it can do.</summary>
public abstract class VideoBackend
{
    /// <summary>Shows the current picture; none before the first one, or when the video has failed.</summary>
    public virtual Texture? Texture => null;

    /// <summary>Whether preparing has ended. If it has failed, there is no <see cref="Texture"/>.</summary>
    public virtual bool IsReady => Texture is not null;

    /// <summary>Opens a file. Loads answer true when the video is being prepared, false when this kind can't do it.</summary>
    public virtual bool LoadLocal(string path, bool loop) => false;

    public virtual bool LoadUrl(string url, bool loop) => false;

    public virtual bool LoadData(byte[] data, bool loop) => false;

    public virtual void SetVolume(float volume)
    {
    }

    public virtual void Play()
    {
    }

    public virtual void Pause()
    {
    }

    /// <summary>Stops the video and goes back to its start.</summary>
    public virtual void Stop()
    {
    }

    /// <summary>Called every frame from an accepted load to the release.</summary>
    public virtual void Update()
    {
    }

    /// <summary>Frees everything; no other call follows.</summary>
    public virtual void Release()
    {
    }
}
