using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Tells of a reward or an announcement, with its picture or that of a ruby.</summary>
public sealed class ModalPrize : Dialog
{
    /// <summary>Leaves half of the window's height for the text.</summary>
    private const float HighestPicture = Screen.UnitsHigh / 2;

    public ModalPrize(string? caption, string? message, Texture? picture, Action<bool> close)
        : base(caption, message, LocalizedText.Button(MessageKeys.Ok, ButtonLook.Main, () => close(true)))
    {
        if (picture is null)
            Insert(0, new Icon(Icons.Ruby, Theme.Amber, 14 * Theme.Step));
        else
            Insert(0, new Image
            {
                Texture = picture,
                Fit = ImageFit.Contain,
                Radius = Theme.Radius,
                MaxWidth = HighestPicture * picture.Width / picture.Height,
            });
    }
}
