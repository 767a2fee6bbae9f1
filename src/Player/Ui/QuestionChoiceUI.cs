using System.Globalization;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>The button of one option. A paid one has another colour and shows its price.</summary>
public sealed class QuestionChoiceUI : Button
{
    private static readonly ButtonLook Paid = ButtonLook.Sheet with { Surface = ButtonLook.Sheet.Surface with { Fill = Theme.Cream } };
    private static readonly TextStyle Words = Theme.Body with { Color = Theme.Ink, LineHeight = 1.3f, Weight = 0.6f };
    private static readonly TextStyle Number = Theme.Small with { Color = Theme.Paper, Bold = true };
    private static readonly Surface PricePlate = new(Theme.Ink, Theme.Touch);

    public QuestionChoiceUI(string text, int price, bool isChat, Action clicked) : base(price >= 1 ? Paid : ButtonLook.Sheet, clicked)
    {
        MinHeight = 10 * Theme.Step;
        Padding = new Edges(3 * Theme.Step, 2 * Theme.Step);
        var row = new Row { Vertical = Align.Center };
        if (isChat)
            row.Add(new Icon(Icons.Chat, Theme.Slate));
        row.Add(new Label(text, Words) { Grow = 1, Vertical = Align.Center });
        if (price >= 1)
            row.Add(Price(price));
        Add(row);
    }

    private static Row Price(int price)
    {
        var plate = new Row
        {
            Background = PricePlate,
            Padding = new Edges(2 * Theme.Step, Theme.Step),
            Gap = Theme.Step,
            Vertical = Align.Center,
        };
        var number = new Label(price.ToString(CultureInfo.InvariantCulture), Number) { Vertical = Align.Center };
        plate.Add(new Icon(Icons.Ruby, Theme.Amber, 4 * Theme.Step), number);
        return plate;
    }
}
