using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>
/// A loaded DragonBones character with its pictures, shared by all nodes that show or wear it. The pictures live until the last
/// user has let go, since a skin may be worn longer than the step of the story that brought it.
/// </summary>
public sealed class DragonBonesData(
    string[] paths, IReadOnlyList<SkeletonData> armatures, IReadOnlyList<(Atlas Atlas, Texture Texture)> atlases)
{
    private int _users;

    /// <summary>The arguments by which it is loaded.</summary>
    public string[] Paths => paths;

    public IReadOnlyList<SkeletonData> Armatures => armatures;

    public IEnumerable<(AtlasPage Page, Texture Texture)> Pages => atlases.Select(atlas => (atlas.Atlas.Pages[0], atlas.Texture));

    public void Hold() => _users++;

    public void Release()
    {
        if (--_users > 0)
            return;
        foreach (var (_, texture) in atlases)
            TextureLoader.Unload(texture);
    }
}
