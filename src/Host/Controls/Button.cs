using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>Does something when it is tapped. Anything can be put on it.</summary>
public class Button : Overlay
{
    private float _hover;
    private float _press;
    private bool _held;

    public Button(ButtonLook look, Action? clicked = null)
    {
        Look = look;
        Clicked = clicked;
        TakesHits = true;
    }

    /// <summary>A button with a text, which shrinks rather than wraps.</summary>
    public Button(string text, ButtonLook look, Action? clicked = null) : this(look, clicked)
    {
        Height = Theme.Touch;
        Padding = new Edges(Theme.Padding, 0);
        Caption = new Label(text, Theme.Body with { Color = look.Ink, Bold = true, Align = TextAlign.Center })
        {
            Wraps = false,
            MinSize = Theme.SmallText * 0.75f,
            Horizontal = Align.Center,
            Vertical = Align.Center,
        };
        Add(Caption);
    }

    /// <summary>A round button with an icon.</summary>
    public static Button WithIcon(string icon, ButtonLook look, Action? clicked = null)
    {
        var button = new Button(look, clicked) { Width = Theme.Touch, Height = Theme.Touch };
        button.Add(new Icon(icon, look.Ink));
        return button;
    }

    /// <summary>Called for each tap.</summary>
    public Action? Clicked { get; set; }

    /// <summary>Whether the Enter key presses it, too.</summary>
    public bool TakesEnter { get; set; }

    public ButtonLook Look { get; set; }

    /// <summary>The text of a button that was made with one.</summary>
    public Label? Caption { get; }

    public bool Enabled
    {
        get;
        set
        {
            field = value;
            Opacity = value ? 1 : 0.45f;
        }
    } = true;

    /// <summary>Lets a centred caption use the padding rather than be cut, unless something stands beside it.</summary>
    protected override SKSize MeasureChildren(SKSize room)
    {
        if (Caption is { Horizontal: Align.Center } caption)
            caption.Overhang = Math.Max(0, Padding.Across - caption.Margin.Across);
        return base.MeasureChildren(room);
    }

    protected override void Tick(Input input, float seconds)
    {
        var hovered = Enabled && Screen?.Hovered == this;
        _hover = Motion.Toward(_hover, hovered ? 1 : 0, seconds / Theme.Quick);
        _press = Motion.Toward(_press, _held && hovered ? 1 : 0, seconds / Theme.Quick);
        base.Tick(input, seconds);
    }

    protected override void DrawContent(SKCanvas canvas)
    {
        var scale = 1 - 0.03f * _press;
        canvas.Scale(scale, scale, Box.MidX, Box.MidY);
        Look.Surface.Draw(canvas, Box, BackgroundOpacity);
        if (_hover > 0)
            Look.Surface.Tint(canvas, Box, SKColors.White.WithAlpha((byte)(40 * _hover)));
        if (_press > 0)
            Look.Surface.Tint(canvas, Box, SKColors.Black.WithAlpha((byte)(50 * _press)));
        base.DrawContent(canvas);
    }

    protected internal override void Press(Vector2 point) => _held = true;

    protected internal override void Release(bool tapped)
    {
        _held = false;
        if (tapped && Enabled)
            Clicked?.Invoke();
    }
}
