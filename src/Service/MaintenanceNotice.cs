using System.Globalization;

namespace Storvane.Service;

/// <summary>Until when the service is away, in Unix seconds (0 when it does not say), and where to read about it.</summary>
public sealed record MaintenanceNotice(int Till, string? Link, string? LinkRu)
{
    internal static MaintenanceNotice Read(IReadOnlyDictionary<string, string> headers) =>
        int.TryParse(headers.GetValueOrDefault(ApiHeaders.MaintenanceTill), NumberStyles.Integer, CultureInfo.InvariantCulture, out var till)
            ? new(till, headers.GetValueOrDefault(ApiHeaders.MaintenanceLink), headers.GetValueOrDefault(ApiHeaders.MaintenanceLinkRu))
            : new(0, null, null);
}
