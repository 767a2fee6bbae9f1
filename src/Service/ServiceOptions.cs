namespace Storvane.Service;

/// <summary>Where the service is and who asks. A class rather than a record, so that no log prints its secrets by accident.</summary>
public sealed class ServiceOptions
{
    public required Uri ApiAddress { get; init; }

    public required Uri TokenAddress { get; init; }

    public required string ClientSecret { get; init; }

    /// <summary>The two identifiers of this installation, which are its account's name and password.</summary>
    public required string UserName { get; init; }

    public required string Password { get; init; }

    public required string PackageName { get; init; }

    public required string AppVersion { get; init; }

    public AppType AppType { get; init; } = AppType.First;

    public Action<string> LogWarning { get; init; } = _ => { };

    public Action<string> LogError { get; init; } = _ => { };

    /// <summary>Measures the pauses between repeated attempts.</summary>
    public TimeProvider Clock { get; init; } = TimeProvider.System;
}
