namespace Storvane.Service;

public sealed record DramaDetail(
    int DramaId,
    string? Version,
    int Serial,
    string? Title,
    string? PackageName,
    string? Comment,
    string? Desc,
    int DramaTypeId,
    DramaSex Sex,
    IReadOnlyList<EpisodeInfo?>? EpisodeList,
    IReadOnlyList<ManifestInfo?>? ManifestList);

public sealed record EpisodeInfo(
    int EpisodeId, string? Key, string? Title, string? Desc, int StoryId, int EpisodeType, int ChapterNum, int DramaId);

/// <summary>Where a <see cref="ContentManifest"/> lies, and the key that its store asks for.</summary>
public sealed record ManifestInfo(int DramaId, string? Url, string? Hash, string? Key, string? Version, int Serial);

public sealed record DramaCatalogue(IReadOnlyList<DramaGroup?>? DramaGroup, IReadOnlyList<DramaDetail?>? DmdList);

public sealed record DramaGroup(string? Name, int Type, IReadOnlyList<IReadOnlyDictionary<string, int>?>? BannerList);

public sealed record DramaDetailReply([WireKey(ApiCodes.Drama)] DramaDetail? Drama);

public sealed record DramaManifestsReply([WireKey(ApiCodes.DramaManifests)] IReadOnlyList<ManifestInfo?>? Manifests);

/// <summary>What a search found; <c>NewFlg</c> is not 0 for a new drama.</summary>
public sealed record DramaSearchHit(int DramaId, string? Title, string? Comment, int NewFlg, string? PackageName);

/// <summary>The service may answer with an array instead, which means no hits, whatever it contains.</summary>
[WireMapOrArray]
public sealed record DramaSearchReply([WireKey(ApiCodes.DramaSearch)] IReadOnlyList<DramaSearchHit?>? Hits);
