namespace Storvane.App;

/// <summary>The application's texts in the user's language, as they were last downloaded.</summary>
public sealed class I18NData
{
    public int languageId;
    public string? version;
    public Dictionary<string, string>? data;
}
