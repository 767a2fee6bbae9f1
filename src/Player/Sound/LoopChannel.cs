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

    private readonly SoundSource source;

    /// <summary>Steps once a frame. It stays when it has ended, until the next order or the next step of the story.</summary>
    private IEnumerator? fade;

    private bool playing;
    private bool stopPending;
    private bool fadingOut;
    private float level = 1;
    private float dt;

    public LoopChannel(SoundSource source)
    {
        this.source = source;
        source.Loop = true;
    }

    public string? CurrentClipName => source.Clip?.Name;

    /// <summary>Plays this music from now on. No clip stops what plays, in half the time.</summary>
    public void Play(SoundClip? clip, float fadeTime)
    {
        EndFade();
        if (clip is null)
            Stop(fadeTime / 2);
        else if (clip.Name == CurrentClipName)
            GoOnWith(clip, fadeTime);
        else if (fadeTime < MinFadeTime)
            Start(clip, 1);
        else if (playing)
            fade = FadeOver(clip, fadeTime).GetEnumerator();
        else
        {
            Start(clip, 0);
            fade = FadeIn(fadeTime / 2).GetEnumerator();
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
        fadingOut = true;
        fade = FadeOut(fadeTime).GetEnumerator();
    }

    /// <summary>
    /// A step of the story begins: unless it asks for this music before the next frame, the music ends there. A fade-out is left to
    /// finish. After any other fade the first call only lets go of it; the engine begins every step with two.
    /// </summary>
    public void BeginStep()
    {
        if (fade is null)
            stopPending = playing;
        else if (!fadingOut)
            fade = null;
    }

    /// <summary>Comes once a frame. Without it, fades hold still.</summary>
    public void Update(float dt)
    {
        if (stopPending)
        {
            source.Stop();
            playing = stopPending = false;
        }
        this.dt = dt;
        fade?.MoveNext();
    }

    /// <summary>The same music, possibly loaded anew for this step.</summary>
    private void GoOnWith(SoundClip clip, float fadeTime)
    {
        if (clip != source.Clip)
        {
            var position = source.Position;
            source.Stop();
            playing = false;
            source.Clip = clip;
            source.Position = position;
        }
        if (!playing)
        {
            source.Play();
            playing = true;
        }
        if (level >= 1)
            return;
        if (fadeTime < MinFadeTime)
            SetLevel(1);
        else
            fade = FadeIn(fadeTime).GetEnumerator();
    }

    private void Start(SoundClip clip, float atLevel)
    {
        source.Stop();
        source.Clip = clip;
        SetLevel(atLevel);
        source.Play();
        playing = true;
    }

    private void End()
    {
        source.Stop();
        source.Clip = null;
        playing = false;
    }

    private void EndFade()
    {
        stopPending = fadingOut = false;
        fade = null;
    }

    private void SetLevel(float value)
    {
        level = value;
        // Loudness is heard on a curve; the cube sounds even.
        source.Volume = value * value * value;
    }

    private IEnumerable FadeIn(float time)
    {
        while (level < 1)
        {
            SetLevel(level + (dt / time));
            yield return null;
        }
        SetLevel(1);
    }

    private IEnumerable FadeOut(float time)
    {
        while (level > 0)
        {
            SetLevel(level - (dt / time));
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
