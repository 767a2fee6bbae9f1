namespace Storvane.Player;

/// <summary>The video object of an Android device. Sizes are negative while they can't be had.</summary>
public interface IAndroidVideo : IDisposable
{
    bool IsReady { get; }

    int Width { get; }

    int Height { get; }

    /// <summary>Starts to open a file; false when it can't be played.</summary>
    bool OpenPath(string path, bool loop);

    bool OpenData(byte[] data, bool loop);

    void Play();

    void Pause();

    void Stop();

    /// <summary>Stops and frees the decoder.</summary>
    void Release();

    /// <summary>
    /// Makes the texture that pictures are decoded into, and returns its number. Only on the render thread, like all below.
    /// </summary>
    int CreateTexture();

    /// <summary>Puts the newest picture into that texture; false when there is none to copy.</summary>
    bool UpdateTexture();

    void ReleaseTexture();
}
