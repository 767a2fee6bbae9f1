using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>News of the service: the words at once, and the picture over them as soon as it is there.</summary>
public sealed class ModalAnnouncement : Dialog
{
    /// <summary>Leaves half of the window's height for the text.</summary>
    private const float HighestPicture = Screen.UnitsHigh / 2;

    private readonly Task<Texture?> _picture;

    public ModalAnnouncement(string? title, string? text, Task<Texture?> picture, Action<bool> close)
        : base(title, text, LocalizedText.Button(MessageKeys.Ok, ButtonLook.Main, () => close(true)))
    {
        _picture = picture;
        Left = FreePicture;
        ShowPicture();
    }

    private async void ShowPicture()
    {
        if (await _picture is { } picture)
            Insert(0, new Image
            {
                Texture = picture,
                Fit = ImageFit.Contain,
                Radius = Theme.Radius,
                MaxWidth = HighestPicture * picture.Width / picture.Height,
                FadeTime = Theme.Gentle,
            });
    }

    /// <summary>Also when it comes after the reader has closed the dialog.</summary>
    private async void FreePicture() => (await _picture)?.Dispose();
}
