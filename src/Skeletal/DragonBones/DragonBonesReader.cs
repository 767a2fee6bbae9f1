using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>
/// Reads DragonBones skeleton and atlas files. The files count y downwards and angles clockwise. Both are converted here,
/// so that no other code has to care.
/// </summary>
public static class DragonBonesReader
{
    /// <summary>Reads an atlas of one page.</summary>
    /// <param name="width">Width of the texture, for atlases without a size.</param>
    /// <param name="height">Height of the texture, for atlases without a size.</param>
    /// <exception cref="InvalidDataException">The atlas is damaged.</exception>
    public static Atlas ReadAtlas(JsonElement atlas, int width, int height) => Json.Guarded("atlas", () =>
    {
        var size = new Vector2(atlas.Number("width"), atlas.Number("height"));
        var page = new AtlasPage(atlas.Text("imagePath") ?? "", size.X < 2 ? width : size.X, size.Y < 2 ? height : size.Y);
        return new Atlas([page], [.. atlas.Items("SubTexture").Select(part => (part.Text("name") ?? "", ReadRegion(part, page)))]);
    });

    /// <summary>Reads all armatures of a skeleton file, in order.</summary>
    /// <exception cref="InvalidDataException">The skeleton is damaged.</exception>
    public static IReadOnlyList<SkeletonData> ReadSkeletons(JsonElement file, IReadOnlyList<Atlas> atlases) =>
        Json.Guarded("skeleton", () =>
    {
        var frameRate = file.Number("frameRate", 24);
        var family = new List<SkeletonData>();
        foreach (var armature in file.Items("armature"))
            family.Add(new ArmatureReader(armature, atlases, frameRate, family).Read());
        return family;
    });

    private static AtlasRegion ReadRegion(JsonElement part, AtlasPage page)
    {
        var (width, height) = (part.Number("width"), part.Number("height"));
        var trimmed = part.Number("frameWidth") > 0 && part.Number("frameHeight") > 0;
        return new AtlasRegion(page, part.Number("x"), part.Number("y"), width, height,
            trimmed ? -part.Number("frameX") : 0, trimmed ? -part.Number("frameY") : 0,
            trimmed ? part.Number("frameWidth") : width, trimmed ? part.Number("frameHeight") : height,
            part.Flag("rotated") ? 90 : 0);
    }
}
