using System.Collections.Concurrent;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The story's own looks. Each is an effect in a file "NAME.sksl" below the folder "Looks", where NAME may contain folders.
/// </summary>
public static class Looks
{
    private const string Folder = "Looks/", Extension = ".sksl";

    private static readonly BuiltInResources Files = new(typeof(Looks).Assembly);
    private static readonly ConcurrentDictionary<string, Look?> Known = new();

    /// <summary>The names of all looks.</summary>
    public static IEnumerable<string> Names => typeof(Looks).Assembly.GetManifestResourceNames()
        .Where(file => file.StartsWith(Folder)).Select(file => file[Folder.Length..^Extension.Length]);

    /// <summary>
    /// Compiles all looks, one each frame. Done before a story begins, so that no scene has to wait for it.
    /// </summary>
    public static IEnumerator<Wait> PrepareAll()
    {
        foreach (var name in Names.Where(name => !name.StartsWith("Particles/")))
        {
            Find(name);
            yield return Wait.Frame;
        }
    }

    /// <summary>The look of that name, made on first use; none when there is no such file.</summary>
    public static Look? Find(string? name) => string.IsNullOrEmpty(name) ? null : Known.GetOrAdd(name, Load);

    /// <summary>A look that must exist.</summary>
    public static Look Get(string name) => Find(name) ?? throw new ArgumentException($"There is no look '{name}'.", nameof(name));

    private static Look? Load(string name)
    {
        if (Files.Text(Folder + name + Extension) is not { } source)
            return null;
        var look = new EffectLook(name, source);
        DrawOnce(look);
        return look;
    }

    /// <summary>
    /// The graphics card compiles an effect when it first draws it, which takes longer than a frame. So it is drawn once out of sight,
    /// at the latest when a step that needs it is prepared.
    /// </summary>
    private static void DrawOnce(Look look)
    {
        using var target = new RenderTarget(2, 2);
        // Larger than its picture, because the effect is compiled again for scaled pictures.
        using var dot = new Sprite(Texture.White, new Material { Look = look }) { Width = 2, Height = 2 };
        dot.Draw(target.BeginDrawing());
        Graphics.Context?.Flush();
    }
}
