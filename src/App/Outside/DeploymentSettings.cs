using System.Runtime.CompilerServices;
using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// The accounts and addresses that this installation works with. An empty one switches off what would need it.
/// </summary>
public sealed class DeploymentSettings(Settings settings)
{
    /// <summary>The service to talk to; empty when the program brings its own.</summary>
    public string ApiAddress => Value();

    /// <summary>Where that service signs readers in. Neither address works without the other.</summary>
    public string TokenAddress => Value();
    public string TokenClientSecret => Value();
    public string AttributionDevKey => Value();
    public string SocialAppId => Value();

    /// <summary>With this the store's signatures of purchases are checked; Base64.</summary>
    public string StorePublicKey => Value();

    public string NetworkAGameId => Value();
    public string NetworkBAppId => Value();
    public string NormalAdUnit => Value();
    public string SegmentAdUnit => Value();
    public string OfferWallKey => Value();
    public string GamesServicesAppId => Value();

    /// <summary>Beginning of the store's page for an application; its package name follows.</summary>
    public string StorePageAddress => Value();

    /// <summary>A page for readers of Russian; null when there is none.</summary>
    public string? VkUrl => Value() is { Length: > 0 } page ? page : null;

    /// <summary>Packages whose statistics take no names for choices, separated by blanks.</summary>
    public string PackagesWithoutChoiceMetrics => Value();

    /// <summary>The package whose readers keep the name that the story gives them.</summary>
    public string PackageWithLockedName => Value();

    /// <summary>
    /// An address that each line of applications has for itself, such as "InstagramUrl" for "Male" under "MaleInstagramUrl".
    /// Null when there is none.
    /// </summary>
    public string? Link(string line, string name) => Value(line + name) is { Length: > 0 } link ? link : null;

    private string Value([CallerMemberName] string name = "") => settings[name] ?? "";
}
