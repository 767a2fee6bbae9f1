using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>The story screen: text box and choices, the backlog over them, and the story's dialogs on top.</summary>
public sealed class GameUIView : Overlay
{
    private readonly Overlay _page = new();

    /// <summary>Says that a tap goes on: in the corner of the text box or, without one, at the same place on the picture.</summary>
    private readonly Overlay _goOn = new()
    {
        Background = ButtonLook.Glass.Surface,
        Padding = new Edges(Theme.Step / 2),
        Horizontal = Align.End,
        Vertical = Align.End,
    };

    private float _elapsed;

    public GameUIView()
    {
        var above = new Overlay { Grow = 1 };
        above.Add(Questions);
        var column = new Column { Gap = 0 };
        column.Add(above, TextBox);
        _goOn.Add(new Icon(Icons.Down, Theme.Amber, 3.5f * Theme.Step));
        var corner = new Overlay { Margin = TextBox.Margin, MaxWidth = TextBox.MaxWidth };
        corner.Add(_goOn);
        _page.Add(column, corner);
        Add(_page, Backlog, Modals);
    }

    public GameTextUI TextBox { get; } = new();
    public QuestionUI Questions { get; } = new();
    public BacklogUI Backlog { get; } = new();
    public GameModalUI Modals { get; } = new();

    /// <summary>While set, the whole screen is faded out, for example behind a menu.</summary>
    public bool StandsAside { get; set; }

    public bool JapaneseLayout
    {
        get => TextBox.JapaneseLayout;
        set => TextBox.JapaneseLayout = Questions.JapaneseLayout = value;
    }

    public void ShowBacklog(string text, IEnumerable<string> speakers)
    {
        Backlog.SetVisible(true);
        Backlog.SetContent(text, speakers);
    }

    protected override void Tick(Input input, float seconds)
    {
        Fade(this, StandsAside, seconds);
        _elapsed += seconds;
        _goOn.Visible = TextBox.WaitsForTap;
        _goOn.BackgroundOpacity = TextBox.Visible ? 0 : 1;
        _goOn.Offset = new Vector2(0, 3 * MathF.Sin(_elapsed * 4));
        // A dialog takes the place of the text, so that it covers no faces. When it closes, the text fades in only if it is still in use.
        var isGone = _page.Opacity == 0 && !TextBox.Visible && !Questions.Visible && !_goOn.Visible;
        Fade(_page, Modals.HasModals || isGone, seconds);
        base.Tick(input, seconds);
    }

    private static void Fade(Control control, bool away, float seconds) =>
        control.Opacity = Math.Clamp(control.Opacity + (away ? -seconds : seconds) / Theme.Gentle, 0, 1);

    /// <summary>Draws the screen alone, with its line complete.</summary>
    public void RenderTo(RenderTarget target)
    {
        TextBox.CompleteText();
        Screen?.DrawLayer(this, target.BeginDrawing(), target.Width, target.Height);
    }
}
