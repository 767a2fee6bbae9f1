using System.Text;
using System.Text.RegularExpressions;

namespace Storvane.Player;

/// <summary>
/// A line of text with inline tags such as &lt;b&gt; or &lt;color=#FF0000&gt;, which appears letter by letter. The rest of the line is
/// already there but transparent, so that nothing moves meanwhile.
/// </summary>
public sealed partial class RichTextMarkup
{
    private readonly string _source;
    private readonly List<Segment> _segments = [];
    private readonly StringBuilder _builder = new();

    public RichTextMarkup(string? source)
    {
        _source = source ?? "";
        var start = 0;
        foreach (Match tag in Tags().Matches(_source))
        {
            AddRun(start, tag.Index);
            _segments.Add(new Segment(tag.Value, isTag: true, tag.Value[1] == '/' ? Segment.Unpaired : VisibleLength));
            start = tag.Index + tag.Length;
        }
        AddRun(start, _source.Length);
        PairTags();
    }

    /// <summary>Characters without the tags.</summary>
    public int VisibleLength { get; private set; }

    public string GetPlainText()
    {
        _builder.Clear();
        foreach (var segment in _segments)
            if (!segment.IsTag)
                _builder.Append(segment.Text);
        return _builder.ToString();
    }

    /// <summary>The line after so many characters have been typed.</summary>
    public string GetTypedText(int visibleCount)
    {
        if (visibleCount < 1)
            return "";
        if (visibleCount >= VisibleLength)
            return _source;

        _builder.Clear();
        foreach (var segment in _segments)
            if (segment.Position < visibleCount)
                _builder.Append(segment.Text, 0, segment.IsTag ? segment.Text.Length : segment.TypedLength(visibleCount));

        _builder.Append("<color=#00000000>");
        foreach (var segment in _segments)
            if (!segment.IsTag)
                _builder.Append(segment.Text.AsSpan(segment.TypedLength(visibleCount)));
        return _builder.Append("</color>").ToString();
    }

    private void AddRun(int start, int end)
    {
        if (start == end)
            return;
        _segments.Add(new Segment(_source[start..end], isTag: false, VisibleLength));
        VisibleLength += end - start;
    }

    /// <summary>Closing tags appear together with their opening tags. The last opening tags pair first, so that tags nest.</summary>
    private void PairTags()
    {
        for (var i = _segments.Count - 1; i >= 0; i--)
            if (_segments[i] is { IsTag: true, IsClosing: false } open)
                _segments.Skip(i + 1).FirstOrDefault(close => close.Position < 0 && open.IsClosedBy(close))?.PairWith(open);
    }

    [GeneratedRegex(@"<[^> \t\n\r]*>")]
    private static partial Regex Tags();

    /// <param name="position">Visible characters before the segment; for a closing tag, those before its opening tag.</param>
    private sealed class Segment(string text, bool isTag, int position)
    {
        /// <summary>The position of a closing tag without an opening one, which is always shown.</summary>
        public const int Unpaired = -1;

        private readonly int _nameLength = isTag ? text.Skip(1).TakeWhile(char.IsLetterOrDigit).Count() : 0;

        public string Text => text;
        public bool IsTag => isTag;
        public bool IsClosing => isTag && text[1] == '/';
        public int Position { get; private set; } = position;

        /// <summary>Never splits a character that takes two places, such as an emoji.</summary>
        public int TypedLength(int visibleCount)
        {
            var length = Math.Clamp(visibleCount - Position, 0, text.Length);
            return length > 0 && length < text.Length && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length;
        }

        public void PairWith(Segment open) => Position = open.Position;

        /// <summary>Compares the names, without what follows in the opening tag, such as a value.</summary>
        public bool IsClosedBy(Segment close)
        {
            var closed = close.Text.AsSpan()[2..^1];
            return closed.Length >= _nameLength && text.AsSpan(1).StartsWith(closed);
        }
    }
}
