using Storvane.Host;

namespace Storvane.Tests;

/// <summary>Finds controls on a screen by their kind, parents before their children.</summary>
internal static class ControlTree
{
    public static IEnumerable<T> All<T>(this Control control) where T : Control
    {
        if (control is T found)
            yield return found;
        foreach (var below in (control as Container)?.Children.SelectMany(All<T>) ?? [])
            yield return below;
    }

    /// <summary>All texts that show on a control.</summary>
    public static IEnumerable<string> Words(this Control control) =>
        from label in control.All<Label>()
        where label.IsShown && label.Text != ""
        select label.Text;

    /// <summary>The texts that a reader can't see whole: they are cut, or reach beyond what they stand on.</summary>
    public static IEnumerable<string> TextsWithoutRoom(this Screen screen) =>
        screen.All<Label>().Where(label => label.IsShown && label.Text != "" && !Fits(label)).Select(label => label.Text);

    private static bool Fits(Label label)
    {
        if (label.IsCut)
            return false;
        // The caption of a narrow button may use its padding, and the space between lines may be cut.
        var room = (label.Parent as Button)?.Caption == label ? label.Parent!.Box : label.Box;
        var size = Math.Min(label.MinSize ?? label.Style.Size, label.Style.Size);
        using var text = new TextBlock(label.Text, label.Style with { Size = size }, label.Wraps ? room.Width + 1 : float.PositiveInfinity);
        if (text.CutsWords || text.Size.Width > room.Width + 1 || text.Size.Height > room.Height + size * (label.Style.LineHeight - 1) + 1)
            return false;
        for (var below = label.Parent; below is not null; below = below.Parent)
        {
            if (below is Scroller)
            {
                room = below.Box;
                if (room.Height < size)
                    return false;
            }
            var plate = below.Box;
            plate.Inflate(1, 1);
            if (!plate.Contains(room))
                return false;
        }
        return true;
    }
}
