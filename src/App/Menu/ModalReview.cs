/*
 * Lets the reader pick a number of stars and passes it on through one callback. A tap on a star
 * stores the count and repaints the row; the submit button reads the stored count when it is
 * tapped.
 */
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Asks for one to five stars; answers 0 when it is dismissed.</summary>
public sealed class ModalReview : Dialog
{
    internal const int Most = 5;

    private readonly Icon[] _stars = new Icon[Most];
    private int _count;

    public ModalReview(Action<int> answer) : base(new LocalizedText("REVIEW_TITLE"), new LocalizedText("REVIEW_MESSAGE"))
    {
        var row = new Row { Gap = 0 };
        for (var i = 0; i < Most; i++)
        {
            // A fresh variable for each pass, because the lambda would otherwise share i, which is
            // 5 after the loop.
            var count = i + 1;
            var star = new Button(ButtonLook.Quiet, () => Choose(count)) { Height = Theme.Touch, Grow = 1 };
            star.Add(_stars[i] = new Icon(Icons.Star, Theme.Mist, 7 * Theme.Step));
            row.Add(star);
        }
        Add(row);
        AddAnswers(
            LocalizedText.Button("BUTTON_NOT_NOW", ButtonLook.Plain, () => answer(0)),
            LocalizedText.Button(MessageKeys.Submit, ButtonLook.Main, () => answer(_count)));
    }

    private void Choose(int count)
    {
        _count = count;
        // Repaints the whole row so that a lower choice also clears stars: a count of 3 fills
        // indexes 0 to 2 and empties 3 and 4.
        for (var i = 0; i < Most; i++)
            (_stars[i].Filled, _stars[i].Color) = i < count ? (true, Theme.Amber) : (false, Theme.Mist);
    }
}
