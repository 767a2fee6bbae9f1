using Storvane.Host;

namespace Storvane.Player;

/// <summary>A banner: a tap on it follows its link, the cross or Enter closes it.</summary>
public sealed class ModalAd : Column
{
    public ModalAd(Texture texture, Action<bool> onResult)
    {
        Margin = new Edges(Theme.Padding);
        MaxWidth = 110 * Theme.Step;
        Vertical = Align.Center;
        FadeTime = Theme.Gentle;

        var close = Button.WithIcon(Icons.Close, ButtonLook.Glass, () => onResult(false));
        (close.Horizontal, close.TakesEnter) = (Align.End, true);
        var banner = new Button(new ButtonLook(Theme.Panel, Theme.Paper), () => onResult(true)) { Horizontal = Align.Center };
        banner.Add(new Image { Texture = texture, Fit = ImageFit.Contain, Radius = Theme.Radius });
        Add(close, banner);
    }
}
