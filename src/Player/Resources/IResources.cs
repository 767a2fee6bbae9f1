namespace Storvane.Player;

/// <summary>Takes the requests for what the next step of the story will need.</summary>
public interface IPreloader
{
    /// <summary>Asks for the resource that a loader of this kind makes from these arguments, the first being a path.</summary>
    void Register<TLoader>(params string[] args) where TLoader : ResourceLoader, new();

    /// <summary>
    /// Keeps the most recently used resources of this kind for later steps, even when the next one doesn't ask for them.
    /// Without a limit (0) all of them stay.
    /// </summary>
    void SetCacheSize<TLoader>(int capacity) where TLoader : ResourceLoader;
}

/// <summary>Hands out what was asked for, once it is loaded.</summary>
public interface IResources
{
    /// <summary>The resource registered with the same arguments, or null when there is none of this type.</summary>
    T? Get<T>(params string[] args) where T : class;
}
