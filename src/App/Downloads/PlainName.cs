using System.Diagnostics.CodeAnalysis;

namespace Storvane.App;

/// <summary>Text from the service that becomes the name of a file or folder.</summary>
public static class PlainName
{
    private static readonly char[] Forbidden = [.. Path.GetInvalidFileNameChars(), '/', '\\', ':'];

    /// <summary>Gives the name back.</summary>
    /// <exception cref="ClientException">It is empty, has more than one segment or leads elsewhere.</exception>
    public static string Require(string? name) =>
        IsPlain(name) ? name : throw new ClientException($"Not a name for a file: \"{name}\"");

    public static bool IsPlain([NotNullWhen(true)] string? name) =>
        !string.IsNullOrWhiteSpace(name) && name.IndexOfAny(Forbidden) < 0 && name.Trim(' ', '.') == name;
}
