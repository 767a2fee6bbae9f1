using System.Collections.Concurrent;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The looks of the story's own: each is an effect in a file "NAME.sksl" below a folder "Looks" of this project, and is known by that
/// name.
/// </summary>
public static class Looks
{
    private const string Folder = "Looks/", Extension = ".sksl";

    private static readonly BuiltInResources Files = new(typeof(Looks).Assembly);
    private static readonly ConcurrentDictionary<string, Look?> Known = new();

    /// <summary>
    /// Makes all looks, one in each frame. Done before a story begins, its scenes needn't wait for the graphics card to learn them.
    /// </summary>
    public static IEnumerator<Wait> PrepareAll()
    {
        foreach (var file in typeof(Looks).Assembly.GetManifestResourceNames())
        {
            if (!file.StartsWith(Folder) || file.StartsWith(Folder + "Particles/"))
                continue;
            Find(file[Folder.Length..^Extension.Length]);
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
    /// The graphics card compiles an effect when it first draws it, for longer than a frame lasts. Steps ask for their looks while they
    /// are prepared: there nobody sees it.
    /// </summary>
    private static void DrawOnce(Look look)
    {
        using var target = new RenderTarget(2, 2);
        // Larger than its picture, as it would be compiled anew for one that is scaled.
        using var dot = new Sprite(Texture.White, new Material { Look = look }) { Width = 2, Height = 2 };
        dot.Draw(target.BeginDrawing());
        Graphics.Context?.Flush();
    }
}
