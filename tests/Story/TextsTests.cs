using System.Text.RegularExpressions;
using Xunit;

namespace Storvane.Samples.Story.Tests;

public sealed partial class TextsTests
{
    [Fact]
    public void EveryTextIsThereInEachLanguageWithTheSamePlaceholders()
    {
        var folder = Path.Combine(AppContext.BaseDirectory, "Script");
        var languages = Languages.All.Select((_, place) => Languages.Texts(folder, place)).ToList();

        Assert.All(languages[0], text => Assert.All(languages, language =>
        {
            Assert.NotEmpty(language[text.Key]);
            Assert.Equal(Placeholders(text.Value), Placeholders(language[text.Key]));
        }));
    }

    private static IEnumerable<string> Placeholders(string text) => Placeholder().Matches(text).Select(match => match.Value).Order();

    [GeneratedRegex(@"\{\w+\}|\[MC\]")]
    private static partial Regex Placeholder();
}
