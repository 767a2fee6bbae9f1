using Storvane.Host;

namespace Storvane.Player;

/// <summary>The story's sound: music and ambience in loops, effects and voices over them.</summary>
public sealed class Audio : IModule, IDisposable
{
    private readonly SoundMix _mix;
    private readonly SoundSource _ambientSource, _musicSource, _effects, _voices;
    private readonly LoopChannel _ambient, _music;

    /// <summary>
    /// Effects and voices that have sounded in this step: they don't sound again when its timeline passes them once more.
    /// </summary>
    private readonly HashSet<Command> _done = [];

    public Audio(SoundMix mix)
    {
        _mix = mix;
        _ambient = new(_ambientSource = mix.AddSource());
        _music = new(_musicSource = mix.AddSource());
        _effects = mix.AddSource();
        _voices = mix.AddSource();
    }

    private SoundSource[] Sources => [_ambientSource, _musicSource, _effects, _voices];

    /// <summary>Turning it off pauses all sounds and fades; turning it on resumes them.</summary>
    public void SetEnabled(bool enabled)
    {
        foreach (var source in Sources)
            source.Active = enabled;
    }

    public void Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        _done.Clear();
        foreach (var command in commands.OfType<Commands.PlayCommand>())
        {
            if (command is Commands.PlayBGM or Commands.PlayAmbient)
                preloader.Register<StreamedAudioClipLoader>(command.name ?? "");
            else
                preloader.Register<AudioClipLoader>(command.name ?? "");
        }

        // Keep the present loops loaded: if the new step asks for them again, it finds them only among its own resources.
        preloader.Register<StreamedAudioClipLoader>(_ambient.CurrentClipName ?? "");
        preloader.Register<StreamedAudioClipLoader>(_music.CurrentClipName ?? "");
    }

    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        Action<float>? action = command switch
        {
            Commands.PlayAmbient play => _ => _ambient.Play(Clip(play), play.fadeTime),
            Commands.StopAmbient stop => _ => _ambient.Stop(stop.fadeTime),
            Commands.PlayBGM play => _ => _music.Play(Clip(play), play.fadeTime),
            Commands.StopBGM stop => _ => _music.Stop(stop.fadeTime),
            Commands.PlaySFX play => late => PlayOnce(_effects, play, late),
            Commands.StopAllSFX => _ => StopOnce(_effects),
            Commands.PlayVoice play => late => PlayOnce(_voices, play, late),
            Commands.StopAllVoices => _ => StopOnce(_voices),
            _ => null,
        };
        if (action is null)
            return false;

        // Music is restored by a jump that passes it; the lines of passed pages stay silent.
        var loops = command is Commands.PlayAmbient or Commands.StopAmbient or Commands.PlayBGM or Commands.StopBGM;
        animator.AddEvent(command.id, command.startTime, action, kind: loops ? EventKind.Sets : EventKind.Happens);
        return true;

        SoundClip? Clip(Commands.PlayCommand play) => resources.Get<SoundClip>(play.name ?? "");

        // What a jump has passed long ago is over and stays silent.
        void PlayOnce(SoundSource source, Commands.PlayCommand play, float late)
        {
            if (_done.Add(command) && Clip(play) is { } clip && clip.Seconds > late)
                source.PlayOnce(clip);
        }

        void StopOnce(SoundSource source)
        {
            if (_done.Add(command))
                source.Stop();
        }
    }

    public void BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources)
    {
        _ambient.BeginStep();
        _music.BeginStep();
    }

    public void UpdateModule(CommandAnimator animator, float dt)
    {
        _ambient.Update(dt);
        _music.Update(dt);
    }

    public void ApplySettings(EngineSettings settings) =>
        _mix.MasterLevel = 20 * MathF.Log10(Math.Clamp(settings.mainVolume, float.Epsilon, 1));

    public void StopAll()
    {
        _done.Clear();
        _ambient.Stop(0);
        _music.Stop(0);
        _effects.Stop();
        _voices.Stop();
    }

    /// <summary>Takes the story's sources out of the mix.</summary>
    public void Dispose()
    {
        foreach (var source in Sources)
            source.Dispose();
    }
}
