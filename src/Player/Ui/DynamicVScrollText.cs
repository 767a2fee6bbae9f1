using System.Text.RegularExpressions;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>The entries of the backlog, one row for each line. Only the rows in view have controls.</summary>
public sealed class DynamicVScrollText : Overlay
{
    private const float LargestSize = Theme.BodyText;
    private const float SmallestSize = 20;

    /// <summary>Decides how many characters go on a line. The rows are then drawn in the largest size that fits.</summary>
    private static readonly TextStyle Counted = Theme.Body with { Size = SmallestSize };
    private static readonly TextStyle Row = Theme.Body with { Size = LargestSize };
    private static readonly string NameColor = $"#{Theme.Amber.Red:X2}{Theme.Amber.Green:X2}{Theme.Amber.Blue:X2}";

    private readonly ScrollList<Label> _rows;
    private IReadOnlyList<BacklogEntry> _entries = [];
    private List<(string Text, bool Begins)> _lines = [];
    private TextStyle _style = Row;
    private float _width = -1;

    public DynamicVScrollText()
    {
        _rows = new ScrollList<Label>(
            LargestSize * 1.45f,
            () => new Label("", _style) { Wraps = false, Vertical = Align.Center },
            (row, index) => row.Text = _lines[index].Text)
        {
            SpaceAbove = index => _lines[index].Begins && index > 0 ? 2.5f * Theme.Step : 0,
        };
        Add(_rows);
    }

    public void Load(IReadOnlyList<BacklogEntry> entries)
    {
        _entries = entries;
        _width = -1;
    }

    public void ScrollToEnd() => _rows.ScrollToEnd();

    /// <summary>
    /// Breaks a text at white space into lines of so many characters at the most; a longer run breaks where the line is full.
    /// </summary>
    internal static IReadOnlyList<string> Split(string text, int charsPerLine) =>
        [.. Regex.Matches(text, $@"\s*(?:(.{{1,{charsPerLine}}})(?=\s|$)|(.{{1,{charsPerLine}}})(?<![\uD800-\uDBFF]))")
            .Select(match => match.Groups[1].Success ? match.Groups[1].Value : match.Groups[2].Value)];

    protected override void PlaceChildren(SKRect room)
    {
        if (room.Width != _width)
            Fit(room.Width);
        base.PlaceChildren(room);
    }

    private void Fit(float width)
    {
        _width = width;
        _lines = [];
        var charsPerLine = Math.Max(2, (int)(width / 1.5f) / (int)TextBlock.Measure("T", Counted));
        var longest = 0f;
        foreach (var (speaker, text) in _entries)
        {
            var begins = true;
            foreach (var line in Split(speaker + text, charsPerLine))
            {
                longest = Math.Max(longest, TextBlock.Measure(line, Row));
                var named = begins && speaker != "" && line.StartsWith(speaker, StringComparison.Ordinal);
                _lines.Add((named ? $"<color={NameColor}>{speaker}</color>{line[speaker.Length..]}" : line, begins));
                begins = false;
            }
        }

        // All rows have the same size, small enough for the longest.
        var size = longest <= width ? LargestSize : Math.Max(SmallestSize, MathF.Floor(LargestSize * width / longest));
        _style = Row with { Size = size };
        _rows.Load(_lines.Count);
    }
}
