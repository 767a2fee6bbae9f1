using SkiaSharp;
using Xunit;

namespace Storvane.Host.Tests.Text;

public sealed class TextBlockTests
{
    /// <summary>Kana are one font size wide, which makes the expected lines easy to count.</summary>
    [Theory]
    [InlineData("ああああ", 3, 2, 3)]
    [InlineData("あああ。", 3, 2, 2)] // a full stop takes its neighbour along
    [InlineData("ああ「あ", 3, 2, 2)] // an opening bracket goes with what it opens
    [InlineData("あ あ あ", 2.5f, 2, 2.25f)] // a space at a line's end takes no room
    [InlineData("あ\u00a0あ", 1.5f, 2, 1.25f)] // a no-break space holds until nothing else fits
    [InlineData("あ\nあああ", 9, 2, 3)]
    [InlineData("", 3, 1, 0)]
    public void BreaksLines(string text, float widthInKana, int lines, float widest)
    {
        using var block = new TextBlock(text, new TextStyle(20), widthInKana * 20);
        Assert.Equal(lines, block.LineCount);
        Assert.InRange(block.Size.Width / 20, widest - 0.1f, widest + 0.1f);
    }

    [Fact]
    public void TextsCanBeLaidOutOnSeveralThreads()
    {
        Parallel.For(0, 400, i =>
        {
            using var block = new TextBlock(new string('あ', i % 20 + 1), new TextStyle(20));
            Assert.InRange(block.Size.Width / 20, i % 20 + 0.9f, i % 20 + 1.1f);
        });
    }

    /// <summary>"One two three four" fits in one and a bit lines, and is best read in two halves.</summary>
    [Fact]
    public void CentredLinesAreAboutEquallyLongButCutNoWord()
    {
        var style = new TextStyle(20) { Align = TextAlign.Center };
        var whole = TextBlock.Measure("one two three four", style);
        using var even = new TextBlock("one two three four", style, whole - 1);
        Assert.InRange(even.Size.Width, whole * 0.4f, whole * 0.65f);
        var word = TextBlock.Measure("incomprehensible", style);
        using var uneven = new TextBlock("incomprehensible it is", style, word + 1);
        Assert.Equal((2, word), (uneven.LineCount, uneven.Size.Width));
    }

    [Theory]
    [InlineData("ああああ。いいいいいい。", 10, 2, 7)] // not "ああああ。い"
    [InlineData("ああああ？　いいいい。", 8, 2, 5)] // the space stays behind
    [InlineData("ああああ。いいいいいいいいいい。", 8, 2, 8)] // a phrase that fits nowhere is broken like any text
    public void CentredJapaneseLinesAreWholePhrases(string text, float widthInKana, int lines, float widest)
    {
        using var block = new TextBlock(text, new TextStyle(20) { Align = TextAlign.Center }, widthInKana * 20);
        Assert.Equal(lines, block.LineCount);
        Assert.InRange(block.Size.Width / 20, widest - 0.1f, widest + 0.1f);
    }

    [Theory]
    [InlineData("<b>ab</b>", "ab", true)]
    [InlineData("a<color=#00000000>b</color>", "ab", false)]
    [InlineData("a</i>b", "ab", false)]
    [InlineData("<size=20>ab</size>", "ab", false)]
    public void TagsTakeNoRoom(string tagged, string plain, bool bold)
    {
        using var one = new TextBlock(tagged, new TextStyle(20));
        using var other = new TextBlock(plain, new TextStyle(20) { Bold = bold });
        Assert.Equal(other.Size, one.Size);
    }

    [Theory]
    [InlineData("a < b > c")]
    [InlineData("a <u>b</u>")]
    [InlineData("<color=nonsense>a")]
    [InlineData("x<")]
    public void WhatIsNoTagStaysVisible(string text)
    {
        using var marked = new TextBlock(text, new TextStyle(20));
        using var plain = new TextBlock(text, new TextStyle(20) { Markup = false });
        Assert.Equal(plain.Size, marked.Size);
    }

    [Fact]
    public void DotsInJapaneseTextTakeAWholeCharacterEach()
    {
        var style = new TextStyle(20);
        Assert.Equal(60, TextBlock.Measure("は……", style), 1);
        Assert.NotEqual(20, TextBlock.Measure("…", style), 1);
    }

    [Fact]
    public void DrawsUnchangedTextWithoutAllocating()
    {
        using var surface = SKSurface.Create(new SKImageInfo(400, 200));
        using var block = new TextBlock("One <b>page</b>, одна страница, 一頁", new TextStyle(20), 300);
        block.Draw(surface.Canvas, 0, 0);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++)
            block.Draw(surface.Canvas, 0, 0);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }
}
