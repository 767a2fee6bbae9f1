using Storvane.Service;

namespace Storvane.App;

public sealed partial class GameClient
{
    private IReadOnlyList<LanguageInfo> _languages = [];
    private string? _language;
    private I18NData? _texts;

    private LanguageInfo? ChosenLanguage => _languages.FirstOrDefault(language => language.Title == _language);

    /// <summary>The languages that the service offers, each as its speakers name it.</summary>
    public async Task<IReadOnlyList<string>> DownloadLanguageList(CancellationToken cancellation = default)
    {
        if (_languages.Count == 0)
            _languages = Filled((await _api.DownloadLanguageList(_packageName, cancellation)).Languages);
        return [.. _languages.Select(language => language.Title).OfType<string>().Where(title => title.Trim() != "")];
    }

    /// <summary>Chooses one of the languages of <see cref="DownloadLanguageList"/>.</summary>
    public async Task SetLanguage(string? language, CancellationToken cancellation = default)
    {
        var chosen = _languages.FirstOrDefault(offered => language is not null && offered.Title == language)
            ?? throw new ClientException($"Language not found: {language}");
        _language = language!;
        Payments.Open(new Stored<Payment>(_records, $"{LanguageName.Folder(_language)}/payment.data"));
        await _api.SetLanguage(chosen.Id, cancellation);
    }

    /// <summary>The application's texts in the chosen language, by key; only downloaded when they have changed.</summary>
    public async Task<IReadOnlyDictionary<string, string>> DownloadI18N(CancellationToken cancellation = default)
    {
        var language = ChosenLanguage;
        if (language is null)
            await _api.SetLanguage(1, cancellation);
        var id = language?.Id ?? 1;
        _texts ??= _textsFile.Read();
        if (_texts?.data is { } known && _texts.languageId == id && language is not null && _texts.version == language.Version)
            return known;

        var bundle = (await _api.RequestI18N(id, cancellation)).Bundle;
        if (bundle?.Texts is null)
            throw new ClientException("invalid response data");
        var texts = new Dictionary<string, string>();
        foreach (var entry in Filled(bundle.Texts).Where(entry => entry is { Key: not null, Text: not null }))
            texts[entry.Key!] = entry.Text!;
        _texts = new I18NData { languageId = bundle.LanguageId, version = bundle.Version, data = texts };
        _textsFile.Write(_texts);
        return texts;
    }

    /// <summary>The texts of the last time, for what is shown before the service has been asked; null at the first start.</summary>
    public IReadOnlyDictionary<string, string>? GetI18NTexts() => (_texts ??= _textsFile.Read())?.data;
}
