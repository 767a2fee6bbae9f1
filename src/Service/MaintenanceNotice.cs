using System.Globalization;

namespace Storvane.Service;

/// <summary>Until when the service is away, in Unix seconds (0 when it does not say), and where to read about it.</summary>
public sealed record MaintenanceNotice(int Till, string? Link, string? LinkRu)
{
    internal static MaintenanceNotice Read(IReadOnlyDictionary<string, string> headers)
    {
        var end = headers.GetValueOrDefault(ApiHeaderNames.MaintenanceTill);
        if (!int.TryParse(end, NumberStyles.Integer, CultureInfo.InvariantCulture, out var till))
            return new(0, null, null);
        return new(
            till,
            headers.GetValueOrDefault(ApiHeaderNames.MaintenanceLink),
            headers.GetValueOrDefault(ApiHeaderNames.MaintenanceLinkRu));
    }
}
