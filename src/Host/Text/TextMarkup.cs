using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>Splits a text into visible characters and the look that its tags give them.</summary>
internal static class TextMarkup
{
    public static void Read(string text, TextStyle style, List<Character> into)
    {
        var look = new CharacterLook(style.Size, null, style.Bold, style.Italic, LineBreaks.HasJapanese(text));
        var open = new Stack<(string Name, CharacterLook Before)>();
        for (var i = 0; i < text.Length;)
        {
            if (style.Markup && text[i] == '<' && ReadTag(text, ref i, open, ref look))
                continue;
            Rune.DecodeFromUtf16(text.AsSpan(i), out var character, out var length);
            i += length;
            into.Add(new Character(character, look));
        }
    }

    /// <summary>Reads a tag and moves past it; false when it is no known tag, which then stays visible text.</summary>
    private static bool ReadTag(string text, ref int position, Stack<(string Name, CharacterLook Before)> open, ref CharacterLook look)
    {
        var end = text.IndexOf('>', position);
        if (end < 0)
            return false;
        var tag = text.AsSpan(position + 1, end - position - 1);
        if (tag.StartsWith("/"))
        {
            if (tag[1..] is not ("b" or "i" or "color" or "size"))
                return false;
            if (open.TryPeek(out var last) && tag[1..].SequenceEqual(last.Name))
                look = open.Pop().Before;
        }
        else
        {
            var equals = tag.IndexOf('=');
            var name = equals < 0 ? tag : tag[..equals];
            var value = equals < 0 ? default : tag[(equals + 1)..].Trim('"');
            if (Apply(name, value, look) is not { } changed)
                return false;
            open.Push((name.ToString(), look));
            look = changed;
        }
        position = end + 1;
        return true;
    }

    private static CharacterLook? Apply(ReadOnlySpan<char> name, ReadOnlySpan<char> value, CharacterLook look) => name switch
    {
        "b" => look with { Bold = true },
        "i" => look with { Italic = true },
        "size" when float.TryParse(value, CultureInfo.InvariantCulture, out var size) && size is > 0 and < 1000 =>
            look with { Size = size },
        "color" when ReadColor(value) is { } color => look with { Color = color },
        _ => null,
    };

    /// <summary>Reads #RGB, #RGBA, #RRGGBB, #RRGGBBAA and the common colour names.</summary>
    private static SKColor? ReadColor(ReadOnlySpan<char> value)
    {
        switch (value)
        {
            case "black": return SKColors.Black;
            case "white": return SKColors.White;
            case "red": return SKColors.Red;
            case "green": return SKColors.Green;
            case "blue": return SKColors.Blue;
            case "yellow": return SKColors.Yellow;
            case "cyan": return SKColors.Cyan;
            case "magenta": return SKColors.Magenta;
            case "orange": return SKColors.Orange;
            case "purple": return SKColors.Purple;
            case "grey" or "gray": return SKColors.Gray;
        }
        if (!value.StartsWith("#")
            || !uint.TryParse(value[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits))
            return null;
        var digits = value.Length - 1;
        if (digits is 3 or 6)
            bits = digits == 3 ? bits << 4 | 0xF : bits << 8 | 0xFF;
        return digits switch
        {
            3 or 4 => new SKColor(Nibble(bits, 12), Nibble(bits, 8), Nibble(bits, 4), Nibble(bits, 0)),
            6 or 8 => new SKColor((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits),
            _ => null,
        };
        static byte Nibble(uint bits, int shift) => (byte)((bits >> shift & 0xF) * 17);
    }
}
