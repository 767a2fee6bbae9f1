using System.Collections;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Music in a loop. It fades in, out and over to other music, goes on without a break when it is asked for again, and stops at the
/// start of a step that doesn't ask for it.
/// </summary>
public sealed class LoopChannel
{
    /// <summary>Shorter fades (seconds) act at once.</summary>
    private const float MinFadeTime = 0.05f;

    private readonly SoundSource _source;

    /// <summary>Advances once a frame. Stays set after its end, until the next order or the next step of the story.</summary>
    private IEnumerator? _fade;

    private bool _playing;
    private bool _stopPending;
    private bool _fadingOut;
    private float _level = 1;
    private float _dt;

    public LoopChannel(SoundSource source)
    {
        _source = source;
        source.Loop = true;
    }

    public string? CurrentClipName => _source.Clip?.Name;

    /// <summary>Plays this music from now on. Without a clip, what plays fades out in half the time.</summary>
    public void Play(SoundClip? clip, float fadeTime)
    {
        EndFade();
        if (clip is null)
            Stop(fadeTime / 2);
        else if (clip.Name == CurrentClipName)
            GoOn(fadeTime);
        else if (fadeTime < MinFadeTime)
            Start(clip, 1);
        else if (_playing)
            _fade = FadeOver(clip, fadeTime).GetEnumerator();
        else
        {
            Start(clip, 0);
            _fade = FadeIn(fadeTime / 2).GetEnumerator();
        }
    }

    public void Stop(float fadeTime)
    {
        EndFade();
        if (fadeTime < MinFadeTime)
        {
            End();
            return;
        }
        _fadingOut = true;
        _fade = FadeOut(fadeTime).GetEnumerator();
    }

    /// <summary>
    /// A step of the story begins: unless it asks for this music before the next frame, the music ends there. A fade-out is left to
    /// finish. The engine calls this twice for each step: after any other fade, the first call only forgets the fade.
    /// </summary>
    public void BeginStep()
    {
        if (_fade is null)
            _stopPending = _playing;
        else if (!_fadingOut)
            _fade = null;
    }

    /// <summary>Called every frame. While it isn't, fades pause.</summary>
    public void Update(float dt)
    {
        if (_stopPending)
        {
            _source.Stop();
            _playing = _stopPending = false;
        }
        _dt = dt;
        _fade?.MoveNext();
    }

    /// <summary>The same music may have been loaded anew for this step; what plays is left alone.</summary>
    private void GoOn(float fadeTime)
    {
        if (!_playing)
        {
            _source.Play();
            _playing = true;
        }
        if (_level >= 1)
            return;
        if (fadeTime < MinFadeTime)
            SetLevel(1);
        else
            _fade = FadeIn(fadeTime).GetEnumerator();
    }

    private void Start(SoundClip clip, float atLevel)
    {
        _source.Stop();
        _source.Clip = clip;
        SetLevel(atLevel);
        _source.Play();
        _playing = true;
    }

    private void End()
    {
        _source.Stop();
        _source.Clip = null;
        _playing = false;
    }

    private void EndFade()
    {
        _stopPending = _fadingOut = false;
        _fade = null;
    }

    private void SetLevel(float value)
    {
        _level = value;
        // Loudness isn't heard linearly. With the cube, fades sound even.
        _source.Volume = value * value * value;
    }

    private IEnumerable FadeIn(float time)
    {
        while (_level < 1)
        {
            SetLevel(_level + (_dt / time));
            yield return null;
        }
        SetLevel(1);
    }

    private IEnumerable FadeOut(float time)
    {
        while (_level > 0)
        {
            SetLevel(_level - (_dt / time));
            yield return null;
        }
        SetLevel(0);
        End();
    }

    private IEnumerable FadeOver(SoundClip clip, float time)
    {
        foreach (var step in FadeOut(time / 2))
            yield return step;
        Start(clip, 0);
        foreach (var step in FadeIn(time / 2))
            yield return step;
    }
}
