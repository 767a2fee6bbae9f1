using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using System.Text.RegularExpressions;
using Storvane.Player;
using Xunit;

namespace Storvane.App.Tests;

public sealed partial class BuiltInTextsTests
{
    /// <summary>Reminders are only sent where the service has words for them.</summary>
    private static readonly string[] Reminders =
        ["REMIND_USER_IN_A_WEEK_TITLE", "REMIND_USER_IN_A_WEEK", "TICKET_REFILL_TITLE", "TICKET_REFILL_MESSAGE"];

    [Fact]
    public void TheProgramHasWordsOfItsOwnForAllThatItSays()
    {
        LocalizedText.SetI18N(new Dictionary<string, string?>());
        var keys = typeof(MessageKeys).GetFields().Select(field => (string)field.GetRawConstantValue()!)
            .Union(Literals(typeof(AppWindow).Assembly).Where(text => Key().IsMatch(text)))
            .Except(Reminders).ToList();
        Assert.True(keys.Count > 80);
        foreach (var language in new[] { "English", "Русский", "日本語" })
        {
            BuiltInTexts.SetLanguage(language);
            Assert.All(keys, key => Assert.True(LocalizedText.HasWords(key), $"{key} has no words in {language}"));
        }
    }

    [Fact]
    public void AShortRussianWordStaysWithTheNext()
    {
        LocalizedText.SetI18N(new Dictionary<string, string?>());
        BuiltInTexts.SetLanguage("Русский");
        Assert.Equal("Повезёт в\u00A0другой раз!", new LocalizedText("JACKPOT_LOSS"));
    }

    /// <summary>All texts between quotation marks in the code of an assembly.</summary>
    private static List<string> Literals(Assembly assembly)
    {
        using var file = new PEReader(File.OpenRead(assembly.Location));
        var (code, literals) = (file.GetMetadataReader(), new List<string>());
        for (var next = MetadataTokens.UserStringHandle(1); !next.IsNil; next = code.GetNextHandle(next))
            literals.Add(code.GetUserString(next));
        return literals;
    }

    [GeneratedRegex("^[A-Z]+[0-9]*(_[A-Z]+[0-9]*)+$")]
    private static partial Regex Key();
}
