using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Storvane.Host;

/// <summary>
/// Plays a mix on the machine's speakers. Without a sound card a silent device takes its samples, so that sounds end and a story goes on.
/// </summary>
public sealed unsafe class SoundDevice : IDisposable
{
    private readonly SoundMix _mix;
    private readonly GCHandle _self;
    private SDL_AudioStream* _stream;
    private float[] _samples = [];

    public SoundDevice(SoundMix mix)
    {
        _mix = mix;
        _self = GCHandle.Alloc(this);
        if (TryOpen())
        {
            IsAudible = SDL_GetCurrentAudioDriver() != "dummy";
            return;
        }

        Log.Warn($"No sound card can be opened, so nothing will be heard: {SDL_GetError()}");
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        if (!TryOpen())
            Log.Warn($"No silent sound device either, so sounds will never end: {SDL_GetError()}");
        SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
    }

    /// <summary>Whether a sound card is in use. Without one, videos are played without their sound.</summary>
    internal static bool IsAudible { get; private set; }

    /// <summary>Pauses all sound, or lets it go on from there.</summary>
    public void SetPaused(bool paused)
    {
        if (_stream == null)
            return;
        if (paused)
            SDL_PauseAudioStreamDevice(_stream);
        else
            SDL_ResumeAudioStreamDevice(_stream);
    }

    public void Dispose()
    {
        if (_stream != null)
        {
            SDL_DestroyAudioStream(_stream);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
        _stream = null;
        if (_self.IsAllocated)
            _self.Free();
    }

    private bool TryOpen()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return false;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = SoundMix.Rate };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(_self));
        if (_stream != null)
            return SDL_ResumeAudioStreamDevice(_stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return false;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Feed(nint context, SDL_AudioStream* stream, int bytesWanted, int bytesInAll)
    {
        var device = (SoundDevice)GCHandle.FromIntPtr(context).Target!;
        var count = bytesWanted / (2 * sizeof(float)) * 2;
        if (device._samples.Length < count)
            device._samples = new float[count];
        var samples = device._samples.AsSpan(0, count);
        device._mix.Read(samples);
        fixed (float* start = samples)
            SDL_PutAudioStreamData(stream, (nint)start, count * sizeof(float));
    }
}
