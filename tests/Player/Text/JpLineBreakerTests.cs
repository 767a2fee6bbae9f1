using Xunit;

namespace Storvane.Player.Tests;

public class JpLineBreakerTests
{
    [Theory]
    [InlineData("あいうえおか", 6, "あいうえおか")]
    [InlineData("あいうえおかき", 6, "あいうえおか|き")]
    [InlineData("あいうえおか。き", 6, "あいうえお|か。き")]
    [InlineData("あいうえ「おか」", 5, "あいう|え「おか」")]
    [InlineData("あいーーーーーーき", 6, "あいーーーー|ーーき")]
    [InlineData("あ\nい\r\nう\u200Bえ...お", 4, "あいう|え…お")]
    [InlineData("あ。い", 1, "あ|。|い")]
    [InlineData("あいう😀", 4, "あいう|😀")]
    [InlineData("あい", 0, "あい")]
    public void BreaksWhereALineMayStart(string text, int width, string lines) =>
        Assert.Equal(lines.Replace('|', '\n'), JpLineBreaker.BreakLines(text, width));

    [Theory]
    [InlineData("12 。!", false)]
    [InlineData("あa", true)]
    [InlineData("あab", false)]
    [InlineData(null, false)]
    public void KnowsJapaneseText(string? text, bool japanese) => Assert.Equal(japanese, JpLineBreaker.IsMostlyJapanese(text));
}
