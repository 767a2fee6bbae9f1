/*
 * Puts a large ruby icon ahead of what the base dialog has built, and calls back with true on a
 * tap.
 */
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Tells of a reward in rubies.</summary>
public sealed class ModalPrize : Dialog
{
    public ModalPrize(string? caption, string? message, Action<bool> close)
        : base(caption, message, LocalizedText.Button(MessageKeys.Ok, ButtonLook.Main, () => close(true))) =>
        Insert(0, new Icon(Icons.Ruby, Theme.Amber, 14 * Theme.Step));
}
