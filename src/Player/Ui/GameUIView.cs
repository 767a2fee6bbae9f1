using Storvane.Host;

namespace Storvane.Player;

/// <summary>The story screen: text box and choices, the backlog over them, and the story's dialogs on top.</summary>
public sealed class GameUIView : Overlay
{
    public GameUIView()
    {
        var page = new Column { Gap = 0 };
        var above = new Overlay { Grow = 1 };
        above.Add(Questions);
        page.Add(above, TextBox);
        Add(page, Backlog, Modals);
    }

    public GameTextUI TextBox { get; } = new();
    public QuestionUI Questions { get; } = new();
    public BacklogUI Backlog { get; } = new();
    public GameModalUI Modals { get; } = new();

    /// <summary>It makes room for what lies in front, and comes back afterwards.</summary>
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
        Opacity = Math.Clamp(Opacity + (StandsAside ? -seconds : seconds) / Theme.Gentle, 0, 1);
        // Dialogs stand where the options do, just above the text.
        Modals.Padding = new Edges(0, 0, 0, TextBox.Visible ? Box.Bottom - TextBox.Box.Top : 0);
        base.Tick(input, seconds);
    }

    /// <summary>Draws the screen alone, with its line complete.</summary>
    public void RenderTo(RenderTarget target)
    {
        TextBox.CompleteText();
        Screen?.DrawLayer(this, target.BeginDrawing(), target.Width, target.Height);
    }
}
