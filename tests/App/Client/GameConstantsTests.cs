using System.Globalization;
using Xunit;

namespace Storvane.App.Tests;

public sealed class GameConstantsTests
{
    [Fact]
    public void NumbersAreReadAlikeInEveryCountry()
    {
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new("de-DE");
        try
        {
            var constants = GameConstants.Read(new Dictionary<string, string> { ["app_open_timeout"] = "2.5", ["max_name_size"] = "many" });
            Assert.Equal((2.5f, 10, 1), (constants.AppOpenTimeout, constants.MaxNameSize, constants.RequiredFreeSpace));
        }
        finally
        {
            CultureInfo.CurrentCulture = before;
        }
    }
}
