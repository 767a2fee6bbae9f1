using Xunit;

namespace Storvane.Player.Tests;

public class RichTextMarkupTests
{
    [Theory]
    [InlineData("Hello <b>World</b>!", 12, 0, "")]
    [InlineData("Hello <b>World</b>!", 12, 6, "Hello |World!")]
    [InlineData("Hello <b>World</b>!", 12, 8, "Hello <b>Wo</b>|rld!")]
    [InlineData("Hello <b>World</b>!", 12, 12, "Hello <b>World</b>!")]
    [InlineData("<color=#FF0000>ab</color>c", 3, 1, "<color=#FF0000>a</color>|bc")]
    [InlineData("<b>a<b>b</b>c</b>", 3, 2, "<b>a<b>b</b></b>|c")]
    [InlineData("<B>x</b>y", 2, 1, "<B>x</b>|y")]
    [InlineData("</i>ab", 2, 1, "</i>a|b")]
    [InlineData("x<<b>yz", 3, 2, "x<<b>y|z")]
    [InlineData("a <b c> d", 9, 4, "a <b| c> d")]
    [InlineData("x<y", 3, 2, "x<|y")]
    [InlineData("a😀b", 4, 2, "a|😀b")]
    [InlineData("<b></b>", 0, 1, "<b></b>")]
    [InlineData(null, 0, 1, "")]
    public void TypesCharactersWithTheirTags(string? source, int length, int count, string typed)
    {
        var text = new RichTextMarkup(source);
        Assert.Equal(length, text.VisibleLength);
        Assert.Equal(length, text.GetPlainText().Length);

        // The text after "|" isn't typed yet, and transparent.
        var parts = typed.Split('|');
        Assert.Equal(parts.Length == 1 ? typed : $"{parts[0]}<color=#00000000>{parts[1]}</color>", text.GetTypedText(count));
    }
}
