using System.Text;

namespace Storvane.Host;

/// <summary>A stretch of characters that stands on one line. Its width leaves out the spaces at its end.</summary>
internal readonly record struct TextLine(int Start, int End, float Width);

/// <summary>Characters broken into lines that are no longer than some width.</summary>
internal sealed class TextLines
{
    private readonly List<Character> _characters;
    private readonly float _maxWidth;
    private readonly bool _byPhrase;
    private readonly List<TextLine> _lines = [];

    /// <param name="byPhrase">Lines end only where a reader pauses, as long as that is possible.</param>
    public TextLines(List<Character> characters, float maxWidth, bool byPhrase = false)
    {
        (_characters, _maxWidth, _byPhrase) = (characters, maxWidth, byPhrase);
        for (var start = 0; start <= characters.Count;)
        {
            var end = characters.FindIndex(start, character => character.Rune.Value == '\n');
            if (end < 0)
                end = characters.Count;
            BreakParagraph(start, end);
            start = end + 1;
        }
    }

    public IReadOnlyList<TextLine> Lines => _lines;

    /// <summary>The width of the longest paragraph if it weren't broken.</summary>
    public float UnwrappedWidth { get; private set; }

    /// <summary>How many words were too long for a line.</summary>
    public int CutWords { get; private set; }

    /// <summary>
    /// Centred lines look best when they are about equally long: the narrowest room that needs no further line and cuts no word.
    /// Japanese has no spaces that show its words, so its lines are whole phrases if that takes one line more at most.
    /// </summary>
    public static TextLines OfEqualLength(List<Character> characters, float maxWidth)
    {
        var best = new TextLines(characters, maxWidth);
        if (best._lines.Count > 1 && characters.Exists(character => LineBreaks.IsJapanese(character.Rune)))
        {
            var phrases = new TextLines(characters, maxWidth, byPhrase: true);
            if (phrases.CutWords == 0 && phrases._lines.Count <= best._lines.Count + 1)
                best = phrases;
        }
        var (low, high) = (0f, best._lines.Max(line => line.Width));
        for (var i = 0; i < 8 && best._lines.Count > 1; i++)
        {
            var width = (low + high) / 2;
            var narrower = new TextLines(characters, width, best._byPhrase);
            if (narrower._lines.Count == best._lines.Count && narrower.CutWords == best.CutWords)
                (best, high) = (narrower, width);
            else
                low = width;
        }
        return best;
    }

    private void BreakParagraph(int start, int end)
    {
        var width = 0f;
        var unwrapped = 0f;
        var lastBreak = start;
        for (var i = start; i < end; i++)
        {
            var character = _characters[i];
            if (i > start && MayBreak(_characters[i - 1].Rune, character.Rune))
                lastBreak = i;
            if (!LineBreaks.IsSpace(character.Rune) && width + character.Advance > _maxWidth && i > start)
            {
                // A word that is longer than a line is cut where it must be.
                var next = lastBreak > start ? lastBreak : i;
                if (next != lastBreak)
                    CutWords++;
                AddLine(start, next);
                start = lastBreak = next;
                width = WidthOf(next, i);
            }
            width += character.Advance;
            unwrapped += character.Advance;
        }
        AddLine(start, end);
        UnwrappedWidth = Math.Max(UnwrappedWidth, unwrapped);
    }

    private bool MayBreak(Rune before, Rune after) =>
        LineBreaks.Between(before, after) && (!_byPhrase || LineBreaks.EndsPhrase(before));

    private void AddLine(int start, int end)
    {
        var inked = end;
        while (inked > start && LineBreaks.IsSpace(_characters[inked - 1].Rune))
            inked--;
        _lines.Add(new TextLine(start, end, WidthOf(start, inked)));
    }

    private float WidthOf(int start, int end)
    {
        var width = 0f;
        for (var i = start; i < end; i++)
            width += _characters[i].Advance;
        return width;
    }
}
