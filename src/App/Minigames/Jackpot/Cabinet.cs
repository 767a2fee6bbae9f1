using System.Globalization;
using System.Numerics;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>What moves on the machine: the reels, the player's points above them and a message to the player below.</summary>
internal sealed class Cabinet : Stage
{
    private readonly Slot[] _slots;
    private readonly Label _points = Centred(Theme.Body with { Color = Theme.Cream, Bold = true }, 378, 373, 200);
    private readonly Label _prompt = Centred(Theme.Body with { Color = Theme.Paper }, 360, 1090, 600);
    private readonly Overlay _loss = Place(new Overlay { Visible = false }, 360, 1100, 400, 220);
    private readonly Image _comforter = new() { Width = 150, Height = 150, Horizontal = Align.Center, Vertical = Align.Start };
    private float _time;
    private bool _promptPulses;

    public Cabinet()
    {
        _slots = [.. CabinetArt.Reels.Select(x => Place(new Slot(), x, 640, 176, 412))];
        var comfort = new Label("JACKPOT_LOSS", Theme.Title with { Color = Theme.Ink, Align = TextAlign.Center });
        comfort.Vertical = Align.Center;
        LocalizedText.LocalizeLabel(comfort);
        var paper = new Surface(Theme.Paper, Theme.Radius) { HasShadow = true };
        var note = new Overlay { Height = 108, Vertical = Align.End, Background = paper };
        note.Add(comfort);
        _loss.Add(_comforter, note);
        Add(_slots);
        Add(_points, _prompt, _loss);
    }

    public bool IsRolling => _slots[^1].IsRolling;

    public void Dress(JackpotArt art)
    {
        foreach (var slot in _slots)
            slot.Symbols = art.Symbols;
        _comforter.Texture = art.Symbols[SymbolArt.IndexOf("rabbit")].Picture;
    }

    public void SetPoints(int points) => _points.Text = points.ToString(CultureInfo.InvariantCulture);

    public void SetPrompt(string text, bool pulses) => (_prompt.Text, _promptPulses) = (text, pulses);

    public void Reset() => Array.ForEach(_slots, slot => slot.Reset());

    /// <summary>Lets all reels turn, each at a slightly different speed.</summary>
    public void Spin() => Array.ForEach(_slots, slot => slot.Spin(0.9f + 0.2f * Random.Shared.NextSingle()));

    /// <summary>Stops a reel at a symbol that fits the result.</summary>
    public void Roll(int reel, MinigameStartResult result, Action onSet) =>
        _slots[reel].RollTo(Choose(reel == 0 ? -1 : _slots[reel - 1].TargetSymbol, result), onSet);

    /// <summary>The symbols of a win jump from left to right.</summary>
    public void Cheer(CommandAnimator timeline)
    {
        for (var i = 0; i < 3 * _slots.Length; i++)
            timeline.AddLerp(null, 0.25f * i, 0.5f, _slots[i % _slots.Length].Jump);
    }

    /// <summary>Turns in the message that comforts the player after a loss.</summary>
    public void ShowLoss(CommandAnimator timeline)
    {
        timeline.AddEvent(null, 0, _ => _loss.Visible = true);
        timeline.AddLerp(null, 0, 3, k => _loss.UprightTurn = 90 * (1 - k), Easing.EaseOutBack);
    }

    public void HideLoss() => _loss.Visible = false;

    protected override void Tick(Input input, float seconds)
    {
        _time += seconds;
        _prompt.Scale = new Vector2(_promptPulses ? 0.9f + 0.1f * MathF.Sin(1.5f * _time) : 1);
        base.Tick(input, seconds);
    }

    /// <summary>A win shows the same symbol on all reels; in a loss each reel differs from the one to its left.</summary>
    private static int Choose(int left, MinigameStartResult result)
    {
        if (result.Points > 0 && SymbolArt.IndexOf(result.Symbol) is >= 0 and var named)
            return named;
        if (result.Points > 0 && left >= 0)
            return left;
        int symbol;
        do
            symbol = Random.Shared.Next(SymbolArt.All.Count);
        while (symbol == left);
        return symbol;
    }

    private static Label Centred(TextStyle style, float x, float y, float width) =>
        Place(new Label("", style with { Align = TextAlign.Center }) { MinSize = Theme.SmallText }, x, y, width, 46);
}
