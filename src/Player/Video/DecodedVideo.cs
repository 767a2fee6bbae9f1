using Storvane.Host;

namespace Storvane.Player;

/// <summary>The base of back ends that use the host's decoder. They differ in what they open and in how they report failures.</summary>
public abstract class DecodedVideo : VideoBackend
{
    private Texture? _texture;
    private float _volume = 1;

    public override Texture? Texture => _texture;

    protected VideoDecoder? Decoder { get; private set; }

    public override void SetVolume(float volume)
    {
        _volume = volume;
        if (Decoder is not null)
            Decoder.Volume = volume;
    }

    public override void Play()
    {
        if (_texture is not null)
            Decoder?.Play();
    }

    public override void Pause() => Decoder?.Pause();

    public override void Stop() => Decoder?.Stop();

    public override void Update()
    {
        if (Decoder?.Update() != true)
            return;
        // Whoever shows the video has taken this texture once, so it stays the same object when the size changes.
        if (_texture is null)
            _texture = Texture.FromPixels(Decoder.Width, Decoder.Height, Decoder.Picture, "video");
        else
            _texture.Replace(Decoder.Width, Decoder.Height, Decoder.Picture);
    }

    public override void Release()
    {
        Decoder?.Dispose();
        Decoder = null;
        _texture?.Dispose();
        _texture = null;
    }

    protected VideoDecoder Open(string source, bool loop) => Decoder = new VideoDecoder(source, loop) { Volume = _volume };
}
