using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>The story's text so far, opened at its end.</summary>
public sealed class BacklogUI : Veil
{
    private readonly DynamicVScrollText _list = new() { Grow = 1 };

    public BacklogUI()
    {
        Padding = new Edges(Theme.Padding);

        var close = Button.WithIcon(Icons.Close, ButtonLook.Quiet, () => SetVisible(false));
        close.Horizontal = Align.End;
        var sheet = new Column
        {
            Background = Theme.Panel,
            Padding = new Edges(Theme.Padding, 2 * Theme.Step, Theme.Padding, Theme.Padding),
            Gap = Theme.Step,
            MaxWidth = 110 * Theme.Step,
        };
        sheet.Add(close, _list);
        Add(sheet);
    }

    /// <summary>Called each time the panel is hidden.</summary>
    public Action? Closed { get; set; }

    /// <param name="speakers">The names to highlight.</param>
    public void SetContent(string text, IEnumerable<string> speakers)
    {
        _list.Load(BacklogEntry.Read(StripMarkup(text), speakers.Select(StripMarkup)));
        _list.ScrollToEnd();
    }

    public void SetVisible(bool visible)
    {
        Visible = visible;
        if (visible)
            _list.ScrollToEnd();
        else
            Closed?.Invoke();
    }

    /// <summary>Takes out the tags that style text and leaves all others.</summary>
    internal static string StripMarkup(string text)
    {
        var left = new System.Text.StringBuilder();
        var start = 0;
        while (text.IndexOf('<', start) is >= 0 and var open && text.IndexOf('>', open) is >= 0 and var close)
        {
            left.Append(text, start, open - start);
            if (!StylesText(text.AsSpan(open + 1, close - open - 1)))
                left.Append(text, open, close + 1 - open);
            start = close + 1;
        }
        return left.Append(text, start, text.Length - start).ToString();
    }

    private static bool StylesText(ReadOnlySpan<char> tag)
    {
        var name = (tag.StartsWith("/") ? tag[1..] : tag).Trim();
        return name is "i" or "b" || name.StartsWith("size") || name.StartsWith("color");
    }
}
