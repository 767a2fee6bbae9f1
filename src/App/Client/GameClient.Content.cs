using Storvane.Service;

namespace Storvane.App;

public sealed partial class GameClient
{
    private IReadOnlyList<LanguageInfo> _languages = [];
    private string? _language;
    private I18NData? _texts;
    private IReadOnlyList<ResourceInfo>? _resources;

    private LanguageInfo? ChosenLanguage => _languages.FirstOrDefault(language => language.Title == _language);

    /// <summary>Where the files of the drama can be downloaded: what <see cref="ContentCache"/> is made of.</summary>
    public async Task<IReadOnlyList<ResourceInfo>> DownloadResourcesList(CancellationToken cancellation = default)
    {
        if (_resources is not null)
            return _resources;
        if (_drama?.assets is not { } assets)
            throw new ClientException("Unable to download resources list: drama data is not loaded");

        var reply = await _api.DownloadResourcesList(_dramaId, _packageName, [.. assets.Values.Distinct()], cancellation);
        var entries = Filled(reply.Resources).DistinctBy(entry => entry.Hash).ToDictionary(entry => entry.Hash ?? "");
        // Every drama has files, so an empty list is a fault of the service. It would empty the cache.
        if (entries.Count == 0)
            throw new ClientException("Unable to download resources list");
        return _resources =
        [
            .. from asset in assets
               where entries.ContainsKey(asset.Value)
               let entry = entries[asset.Value]
               select new ResourceInfo(asset.Key, asset.Value, entry.Url ?? "", entry.Key, entry.Size),
        ];
    }

    /// <summary>The same list as it is now. The addresses in it may be valid for some time only.</summary>
    public Task<IReadOnlyList<ResourceInfo>> RenewResourcesList(CancellationToken cancellation = default)
    {
        _resources = null;
        return DownloadResourcesList(cancellation);
    }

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
