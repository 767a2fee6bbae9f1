namespace Storvane.App;

/// <summary>A network of films that are watched for a reward. It has one film at a time, which must be loaded before it is shown.</summary>
public interface IRewardedVideo
{
    bool IsSupported { get; }

    /// <summary>False when the network can't be reached.</summary>
    Task<bool> Initialize(string gameId);

    /// <summary>False when there is no film to load.</summary>
    Task<bool> Load(string placement);

    Task<AdEnd> Show(string placement);
}
