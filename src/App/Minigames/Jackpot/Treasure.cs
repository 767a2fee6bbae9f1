/*
 * Runs the celebration of a win as one schedule of about 15 seconds. Dress supplies the pictures
 * and effects, and Open then puts all steps on an animator that the caller owns and ticks. Those
 * steps change the controls, Dusk and the effects, and ask for sounds by name through the play
 * action. The times are absolute, so moving one step means moving the ones that depend on it.
 */
using System.Globalization;
using System.Numerics;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>How a win is celebrated: light gathers, coins rain on a chest until it springs open, and the points are counted.</summary>
internal sealed class Treasure : Stage
{
    private static readonly TextStyle PointsStyle = Theme.Title with
    {
        Size = 100, Color = Theme.Cream, Align = TextAlign.Center, Halo = Theme.Ink, LineHeight = 1.3f,
    };

    private readonly Rays _rays = Place(new Rays(), 360, 960, 900, 900);
    private readonly Image _closed = Place(new Image(), 360, 1010, 440, 400);
    private readonly Image _open = Place(new Image(), 360, 1010, 440, 400);
    private readonly EffectLayer _effects = new();
    private readonly Label _points = Place(new Label("", PointsStyle), 360, 690, 700, 140);
    private EffectAssets? _assets;

    public Treasure()
    {
        Visible = false;
        Add(_rays, _closed, _open, _effects, _points);
    }

    /// <summary>How dark everything behind is, from 0 to 1. It grows slowly, so that the player still sees the reels.</summary>
    public float Dusk { get; private set; }

    /// <summary>
    /// Until this has run, the chests have no texture and _assets is null, so it belongs before
    /// Open.
    /// </summary>
    public void Dress(JackpotArt art) =>
        (_closed.Texture, _open.Texture, _assets) = (art.ClosedChest, art.OpenChest, art.Effects);

    /// <summary>Schedules the whole show.</summary>
    public void Open(CommandAnimator show, int points, Action<string> play)
    {
        // Clears what an earlier show left behind, so that Open can be used again.
        At(0, () =>
        {
            play("charge001");
            _closed.Visible = _open.Visible = _points.Visible = false;
            _rays.Strength = Dusk = 0;
            Visible = true;
        });
        show.AddLerp(null, 0, 3, k => _rays.Strength = k, Easing.EaseOutBack);
        show.AddLerp(null, 0, 3, k => Dusk = k, Easing.EaseInQuad);
        At(3, () =>
        {
            play("win001");
            _closed.Visible = true;
        });
        show.AddLerp(null, 3, 2, k => Stretch(_closed, k), Easing.EaseOutElastic);
        At(5, () => _effects.Start(_assets, CoinEffects.Shower, -30));
        At(6, () => play("coins001"));
        // 16 hops in 4 seconds. Hop is 0 at whole numbers, so the chest ends at its normal height,
        // where the next step takes over.
        show.AddLerp(null, 6, 4, k => Stretch(_closed, 1 + Hop(16 * k)));
        // The chest is pressed to half its height, and the open one starts at the same 0.5, which
        // hides the exchange. For a box 400 high, Stretch moves it down by 100 to keep it on the
        // ground.
        show.AddLerp(null, 10, 1, k => Stretch(_closed, 1 - 0.5f * k), Easing.EaseInBack);
        At(11, () =>
        {
            play("chest001");
            _closed.Visible = false;
            _open.Visible = _points.Visible = true;
            ShowPoints(0);
            _effects.Start(_assets, CoinEffects.Fountain, 1000);
        });
        show.AddLerp(null, 11, 1, k => Stretch(_open, 0.5f + 0.5f * k), Easing.EaseOutBack);
        At(12, () => play("coins001"));
        // There is one hop for each point, and the rounded number changes at the halves, where the
        // hop is highest. The count is whole at the end, so the label comes to rest at a scale of
        // 1.
        show.AddLerp(null, 12, 1.3f, k =>
        {
            ShowPoints(points * k);
            Stretch(_points, 1 + Hop(points * k));
        });
        // The label grows to 1.5 and the step at 14.3 s starts from the same 1.5, so the two have
        // to change together.
        show.AddLerp(null, 13.3f, 1, k => Stretch(_points, 1 + 0.5f * k), Easing.EaseInExpo);
        At(14.3f, () => play("click002"));
        show.AddLerp(null, 14.3f, 1, k => Stretch(_points, 1.5f - 0.5f * k), Easing.EaseOutExpo);
        At(15.3f, () =>
        {
            play("win003");
            _effects.Start(_assets, CoinEffects.Stars, 760);
        });

        void At(float time, Action happens) => show.AddEvent(null, time, _ => happens());
    }

    /// <summary>
    /// The schedule is in the caller's animator, which this leaves alone; steps still waiting there
    /// have to be reset by the caller.
    /// </summary>
    public void Close()
    {
        Visible = false;
        _effects.Clear();
    }

    private void ShowPoints(float points) => _points.Text = string.Create(CultureInfo.InvariantCulture, $"{MathF.Round(points)} pts");

    /// <summary>A small jump for each whole number that passes.</summary>
    private static float Hop(float count) => 0.1f * MathF.Abs(MathF.Sin(MathF.PI * count));

    /// <summary>Changes a control's height while it stays on its ground.</summary>
    private static void Stretch(Control control, float height) =>
        (control.Scale, control.Offset) = (new Vector2(1, height), new Vector2(0, (1 - height) * control.Box.Height / 2));
}
