using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The resources of one step of the story: asked for first, then loaded in one go, then handed out.
/// The next step's set takes over what both need.
/// </summary>
public sealed class ResourceSet : IPreloader, IResources
{
    private readonly Dictionary<string, Entry> _entries = [];
    private readonly Dictionary<Type, RecentKeys> _recent = [];
    private bool _loading;

    /// <summary>When off, nothing is cached beyond its step: sizes set for caches are ignored, and loaders keep no texts.</summary>
    public static bool CacheLimitsEnabled { get; set; } = true;

    public void Register<TLoader>(params string[] args) where TLoader : ResourceLoader, new()
    {
        var key = MakeKey(args);
        if (!_loading && key != "" && !_entries.ContainsKey(key))
            _entries.Add(key, new Entry(args, new TLoader()));
    }

    public void SetCacheSize<TLoader>(int capacity) where TLoader : ResourceLoader
    {
        if (!CacheLimitsEnabled)
            return;
        if (_recent.TryGetValue(typeof(TLoader), out var list))
            list.Capacity = capacity;
        else
            _recent.Add(typeof(TLoader), new RecentKeys(capacity));
    }

    public T? Get<T>(params string[] args) where T : class
    {
        var key = MakeKey(args);
        if (_loading || key == "")
            return null;
        if (!_entries.TryGetValue(key, out var entry))
        {
            Log.Warn($"{key} isn't loaded, because nobody asked for it while the step was prepared");
            return null;
        }

        if (_recent.TryGetValue(entry.Loader.GetType(), out var list))
            list.Touch(key);
        return (entry.Loader as TypedResourceLoader<T>)?.Resource;
    }

    /// <summary>Loads everything that isn't loaded yet. Until <paramref name="onComplete"/> the set neither takes nor gives.</summary>
    public void Load(Action onComplete)
    {
        var missing = _entries.Values.Where(entry => !entry.Started).ToArray();
        // One more than the loaders, so that onComplete never runs in the try block below: its errors would be blamed on the loader.
        var pending = missing.Length + 1;
        _loading = true;
        foreach (var entry in missing)
        {
            entry.Started = true;
            var completed = false;
            try
            {
                entry.Loader.Load(entry.Args, Complete);
            }
            catch (Exception error)
            {
                Log.Error($"Can't load {MakeKey(entry.Args)}", error);
                Complete();
            }

            void Complete()
            {
                if (completed)
                    return;
                completed = true;
                if (entry.Unloaded)
                    entry.Loader.Unload();
                else if (!entry.Loader.IsLoaded)
                    Log.Warn($"{MakeKey(entry.Args)} is missing or can't be read: the story goes on without it");
                Finish();
            }
        }
        Finish();

        void Finish()
        {
            if (--pending > 0)
                return;
            _loading = false;
            onComplete();
        }
    }

    /// <summary>
    /// Moves resources that this set needs too from <paramref name="previous"/> to here, and with <paramref name="keepRecent"/> also
    /// those in its caches. The rest stays there to be unloaded.
    /// </summary>
    public void TakeOver(ResourceSet? previous, bool keepRecent)
    {
        if (previous is null)
            return;

        var shared = _entries.Keys.ToList();
        if (keepRecent)
        {
            foreach (var (loader, list) in previous._recent)
            {
                shared.AddRange(list.Keys);
                if (_recent.TryGetValue(loader, out var own))
                    list.Capacity = own.Capacity;
                _recent[loader] = list;
            }
            previous._recent.Clear();
        }

        foreach (var key in shared)
            if (previous._entries.Remove(key, out var entry))
                _entries[key] = entry;
    }

    public void UnloadAll()
    {
        foreach (var entry in _entries.Values)
        {
            entry.Unloaded = true;
            entry.Loader.Unload();
        }
        _entries.Clear();
        _recent.Clear();
    }

    private static string MakeKey(string[] args) => string.Join('@', args);

    private sealed class Entry(string[] args, ResourceLoader loader)
    {
        public readonly string[] Args = args;
        public readonly ResourceLoader Loader = loader;
        public bool Started;

        /// <summary>Set when the set is unloaded while this entry may still be loading: it is then freed as soon as it arrives.</summary>
        public bool Unloaded;
    }

    /// <summary>The keys of one kind of loader that outlive their step.</summary>
    private sealed class RecentKeys(int capacity)
    {
        public int Capacity = capacity;

        /// <summary>Most recent first.</summary>
        public readonly List<string> Keys = [];

        public void Touch(string key)
        {
            Keys.Remove(key);
            Keys.Insert(0, key);
            if (Capacity > 0 && Keys.Count > Capacity)
                Keys.RemoveRange(Capacity, Keys.Count - Capacity);
        }
    }
}
