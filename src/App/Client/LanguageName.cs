using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Storvane.App;

/// <summary>
/// A language goes by the name that its speakers give it, as the service writes it. What the program itself has to know of a language is
/// told here, by that name. Null stands for the language of the machine.
/// </summary>
public static class LanguageName
{
    public static bool IsJapanese(string? language) => BeginsWith(language, "日本語");

    public static bool IsRussian(string? language) => BeginsWith(language, "русский");

    /// <summary>The system names its language together with a country.</summary>
    public static bool IsOfThisMachine(string language) => BeginsWith(null, language);

    /// <summary>The folder with the reader's places in a language: its name, or a hash of one that can't be the name of a folder.</summary>
    public static string Folder(string language) => PlainName.IsPlain(language)
        ? language
        : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(language)));

    private static bool BeginsWith(string? language, string words) =>
        (language ?? CultureInfo.CurrentUICulture.NativeName).StartsWith(words, StringComparison.OrdinalIgnoreCase);
}
