/*
 * Holds the answers about languages and their texts, keyed by names except where an entry is an
 * array.
 */
namespace Storvane.Service;

public sealed record LanguageInfo(int Id, string? Title, string? Version, string? Iso);

public sealed record LanguageListReply([WireKey(ApiCodes.Languages)] IReadOnlyList<LanguageInfo?>? Languages);

/// <summary>The application's texts in one language.</summary>
public sealed record I18NBundle(int LanguageId, string? Version, [WireKey("i18n")] IReadOnlyList<I18NEntry?>? Texts);

/// <summary>
/// Read by position, so Key must stay before Text.
/// </summary>
[WireArray]
public sealed record I18NEntry(string? Key, string? Text);

public sealed record I18NReply([WireKey(ApiCodes.Texts)] I18NBundle? Bundle);
