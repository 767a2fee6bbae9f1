namespace Storvane.Player;

/// <summary>Loads one resource of a <see cref="ResourceSet"/> and owns it until it is unloaded.</summary>
public abstract class ResourceLoader
{
    /// <summary>
    /// Loads what the arguments describe, the first being a path, and calls <paramref name="onComplete"/> once,
    /// whether or not anything was loaded.
    /// </summary>
    public abstract void Load(string[] args, Action onComplete);

    /// <summary>Frees what was loaded, if anything.</summary>
    public abstract void Unload();

    /// <summary>Whether there is a resource; false after a load that failed.</summary>
    public abstract bool IsLoaded { get; }

    /// <summary>The type under which a <see cref="ResourceSet"/> hands the resource out.</summary>
    public abstract Type ResourceType();
}

/// <summary>A loader whose resource can be asked for by its type.</summary>
public abstract class TypedResourceLoader<T> : ResourceLoader where T : class
{
    /// <summary>Null until loaded, and after a load that failed.</summary>
    public T? Resource { get; protected set; }

    public sealed override bool IsLoaded => Resource is not null;

    public sealed override Type ResourceType() => typeof(T);
}
