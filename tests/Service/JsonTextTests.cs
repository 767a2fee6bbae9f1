/*
 * Checks JsonText.Render, which turns MessagePack bytes into JSON text, with one table of bytes
 * and expected text. Kinds that JSON lacks are covered too: bytes become Base64, times become ISO
 * text, and numbers or nil used as map keys become strings.
 */
using Xunit;

namespace Storvane.Service.Tests;

public class JsonTextTests
{
    /// <summary>
    /// Rendering stops after the first value, so 01 02 gives 1.
    /// </summary>
    [Theory]
    [InlineData("92 81 A2 69 64 A6 30 35 30 30 30 31 C0", """[{"id":"050001"},null]""")]
    [InlineData(
        "94 CD 01 2C FF D3 80 00 00 00 00 00 00 00 CF FF FF FF FF FF FF FF FF", "[300,-1,-9223372036854775808,18446744073709551615]")]
    [InlineData("A5 22 0A 01 C3 A9", "\"\\\"\\n\u0001é\"")]
    [InlineData("93 C4 03 01 02 03 C2 C1", """["AQID",false,null]""")]
    [InlineData("82 01 C3 C0 80", """{"1":true,"null":{}}""")]
    [InlineData("94 CA 3D CC CC CD CB 3F B9 99 99 99 99 99 9A CA 3F 80 00 00 CA 4B 3C 61 4E", "[0.1,0.1,1,1.234568E+07]")]
    [InlineData("92 D6 FF 00 00 00 00 D4 05 FF", """["1970-01-01T00:00:00.0000000Z",[5,"/w=="]]""")]
    [InlineData("", "")]
    [InlineData("01 02", "1")]
    public void ShowsEveryKindOfValue(string hex, string json) =>
        Assert.Equal(json, JsonText.Render(Convert.FromHexString(hex.Replace(" ", ""))));
}
