using System.Numerics;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>
/// A slot machine with three reels that the player stops one after the other. What a play wins is decided by the service
/// before the reels turn; the machine only shows it. Add it to the screen above everything but the dialogs.
/// </summary>
public sealed class Jackpot : Overlay, IMinigame
{
    private const float FadeLength = 0.5f;

    private readonly CommandAnimator _timeline = new();
    private readonly JackpotSound _sound;
    private readonly Cabinet _cabinet = new();
    private readonly Overlay _shade = new() { Background = new Surface(Theme.Night.WithAlpha(0x90)), FadeTime = FadeLength };
    private readonly Treasure _treasure = new();
    private readonly Overlay _fade = new() { Background = new Surface(Window.Background) };
    private readonly Button _exit;
    private readonly Icon _sounding = new(Icons.Sound, Theme.Paper);
    private readonly Icon _muted = new(Icons.Muted, Theme.Paper);
    private Func<Task<MinigameStartResult>>? _requestResult;
    private Func<Task>? _onRoundEnd;
    private Action? _onExit;
    private Phase _phase;
    private MinigameStartResult? _result;
    private bool _available;
    private DateTimeOffset? _nextPlay;
    private bool _isReady;

    /// <param name="mix">Where its music and effects are heard.</param>
    /// <param name="preferences">Keep whether it is muted.</param>
    public Jackpot(SoundMix mix, Preferences preferences)
    {
        Visible = false;
        TakesHits = true;
        Horizontal = Align.Center;
        _sound = new JackpotSound(mix, preferences);
        _exit = CornerButton(Align.Start, Stop, new Icon(Icons.Close, Theme.Paper));
        var mute = CornerButton(Align.End, _sound.Toggle, _sounding, _muted);
        Add(_cabinet, mute, _shade, _treasure, _exit, _fade);
    }

    /// <summary>Where a round stands.</summary>
    private enum Phase
    {
        Idle,
        AwaitingResult,
        StopFirst,
        StopSecond,
        StopThird,
        Settling,
        ShowingResult,

        /// <summary>The application books the points.</summary>
        Ending,
    }

    public string Name => "slot";

    /// <summary>Whether the player has to wait, because the machine isn't painted yet, fades or shows a result.</summary>
    private bool IsBusy => !_isReady || _timeline.RemainingTime > 0;

    public void StartGame(Func<Task<MinigameStartResult>> requestResult, Func<Task> onRoundEnd, Action onExit)
    {
        (_requestResult, _onRoundEnd, _onExit) = (requestResult, onRoundEnd, onExit);
        Visible = _fade.Visible = true;
        _fade.Opacity = 1;
        if (_isReady)
            Open();
        else
            MainThread.Beside(JackpotArt.Draw, Dress);
    }

    /// <summary>Leaves the machine, also in the middle of a round, which then goes on when it is opened again.</summary>
    public void Stop()
    {
        if (!_isReady)
            Close();
        else if (!IsBusy && _phase != Phase.Ending)
            MainThread.LetRun(FinishAndClose());
    }

    public void SetAvailable(bool available, DateTimeOffset? next = null) => (_available, _nextPlay) = (available, next);

    public void SetPoints(int points) => _cabinet.SetPoints(points);

    protected override void Tick(Input input, float seconds)
    {
        // Fills the whole window, even if the layer around it is only as wide as the story.
        Width = Screen!.Box.Width;
        _timeline.Tick(seconds);
        // If the player has left, the result waits until they come back.
        if (_phase == Phase.Settling && Visible)
            GoOn();
        _shade.Visible = _treasure.Visible;
        if (_shade.Visible)
            _shade.BackgroundOpacity = _treasure.Dusk;
        _exit.Visible = _phase == Phase.Idle;
        (_sounding.Visible, _muted.Visible) = (_sound.IsOn, !_sound.IsOn);
        _cabinet.SetPrompt(Prompt(), pulses: _phase == Phase.Idle && _available);
        base.Tick(input, seconds);
    }

    protected override void Press(Vector2 point) => GoOn();

    private void Dress(JackpotArt art)
    {
        // A player who left while it was being painted and came back has started the painting twice.
        if (_isReady)
            return;
        Insert(0, new Still(new Image { Texture = art.Backdrop, Fit = ImageFit.Cover }, new Machine(art.Machine)));
        _cabinet.Dress(art);
        _treasure.Dress(art);
        _isReady = true;
        if (Visible)
            Open();
    }

    private void Open()
    {
        _sound.Start();
        _cabinet.Reset();
        if (_phase is > Phase.AwaitingResult and < Phase.ShowingResult)
            Spin();
        Fade(k => 1 - k, () => _fade.Visible = false);
    }

    private async Task FinishAndClose()
    {
        if (_phase == Phase.ShowingResult)
            await EndRound();
        Fade(k => k, Close);
    }

    private void Close()
    {
        Visible = false;
        _sound.Stop();
        _onExit?.Invoke();
    }

    private void Fade(Func<float, float> opacity, Action onDone)
    {
        _fade.Visible = true;
        _timeline.Reset();
        _timeline.AddLerp(null, 0, FadeLength, k => _fade.Opacity = opacity(k));
        _timeline.AddEvent(null, FadeLength, _ => onDone());
    }

    /// <summary>What a tap does, and what happens by itself once the last reel has settled.</summary>
    private void GoOn()
    {
        if (IsBusy)
            return;
        switch (_phase)
        {
            case Phase.Idle when _available:
                Play();
                break;
            case Phase.StopFirst or Phase.StopSecond or Phase.StopThird:
                _sound.Play("click001");
                _cabinet.Roll(_phase - Phase.StopFirst, _result!, () => _sound.Play("click002"));
                _phase++;
                break;
            case Phase.Settling when !_cabinet.IsRolling:
                _phase = Phase.ShowingResult;
                ShowResult(_result!.Points);
                break;
            case Phase.ShowingResult:
                MainThread.LetRun(EndRound());
                break;
        }
    }

    private async void Play()
    {
        _sound.Play("click003");
        _phase = Phase.AwaitingResult;
        try
        {
            _result = await _requestResult!();
            Spin();
        }
        catch (Exception error)
        {
            Log.Warn("The jackpot's play has no result: " + error.Message);
            _phase = Phase.Idle;
        }
    }

    private void Spin()
    {
        _phase = Phase.StopFirst;
        _cabinet.Spin();
    }

    private void ShowResult(int points)
    {
        _timeline.Reset();
        if (points > 0)
        {
            _cabinet.Cheer(_timeline);
            _treasure.Open(_timeline, points, _sound.Play);
        }
        else
        {
            _cabinet.ShowLoss(_timeline);
        }
    }

    private async Task EndRound()
    {
        _phase = Phase.Ending;
        _treasure.Close();
        _cabinet.HideLoss();
        try
        {
            await _onRoundEnd!();
        }
        finally
        {
            _phase = Phase.Idle;
        }
    }

    private string Prompt() => _phase switch
    {
        Phase.Idle when _available => new LocalizedText("JACKPOT_PLAY"),
        Phase.Idle when _nextPlay is { } next => LocalizedText.Format("JACKPOT_NEXT_PLAY", Countdown(next)),
        Phase.Idle => new LocalizedText("JACKPOT_NO_PLAY"),
        Phase.StopFirst or Phase.StopSecond or Phase.StopThird => new LocalizedText("JACKPOT_STOP"),
        _ => "",
    };

    private static string Countdown(DateTimeOffset until)
    {
        var left = until - DateTimeOffset.UtcNow;
        return left > TimeSpan.Zero ? $"{(int)left.TotalHours}:{left:mm\\:ss}" : "0:00:00";
    }

    private static Button CornerButton(Align side, Action clicked, params ReadOnlySpan<Control> icons)
    {
        var button = new Button(ButtonLook.Glass, clicked)
        {
            Width = Theme.Touch, Height = Theme.Touch, Horizontal = side, Vertical = Align.Start, Margin = new Edges(Theme.Gap),
        };
        button.Add(icons);
        return button;
    }
}
