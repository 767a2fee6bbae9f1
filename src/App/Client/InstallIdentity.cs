using System.Security.Cryptography;
using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// The two identifiers of this installation. They are the name and the password of its account with the service,
/// so they are drawn at random, kept where only their owner can read and never logged.
/// </summary>
public sealed class InstallIdentity(Preferences preferences)
{
    private const string UuidKey = "uuid", GuidKey = "guid";

    public string GetOrCreateUuid() => GetOrCreate(UuidKey);

    public string GetOrCreateGuid() => GetOrCreate(GuidKey);

    /// <summary>Empty before there is one.</summary>
    public string GetStoredUuid() => preferences.GetText(UuidKey);

    public string GetStoredGuid() => preferences.GetText(GuidKey);

    /// <summary>Takes both from the second copy, which has a checksum and is therefore more reliable than the preferences.</summary>
    public void Restore(string uuid, string guid)
    {
        if ((GetStoredUuid(), GetStoredGuid()) == (uuid, guid))
            return;
        preferences.Set(UuidKey, uuid);
        preferences.Set(GuidKey, guid);
        preferences.Save();
    }

    private string GetOrCreate(string key)
    {
        if (preferences.GetText(key) is { Length: > 0 } stored)
            return stored;
        var created = RandomNumberGenerator.GetHexString(32, lowercase: true);
        preferences.Set(key, created);
        preferences.Save();
        return created;
    }
}
