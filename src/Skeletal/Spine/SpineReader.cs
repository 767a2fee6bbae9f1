/*
 * Turns the JSON text of a skeleton into SkeletonData, with one DataBuilder collecting everything
 * on the way. Bones go in first, then slots, constraints, shapes and animations, since later steps
 * refer to earlier ones by name or index. The shape reader is told beforehand which shapes the
 * animations deform, and the animation reader then gets the finished shapes. ReadInherit and Color
 * translate single values of the file.
 */
using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>Reads Spine skeletons in JSON form. Goes by the fields that are there, not by the version.</summary>
public static class SpineReader
{
    /// <exception cref="InvalidDataException">The text isn't a skeleton, or a damaged one.</exception>
    public static SkeletonData Read(string text, Atlas atlas) => Json.Guarded("skeleton", () =>
    {
        // Elements of the document are valid only until it is disposed at the end of this block,
        // so the result must hold no JsonElement and no lazy query over one.
        using var document = JsonDocument.Parse(text);
        return Read(document.RootElement, atlas);
    });

    private static SkeletonData Read(JsonElement file, Atlas atlas)
    {
        if (!file.Items("bones").Any())
            throw new InvalidDataException("it has no bones");
        var data = new DataBuilder();
        foreach (var bone in file.Items("bones"))
            ReadBone(bone, data);
        // Every slot starts with display -1. What it shows at first is set in a second pass, once
        // the skins have given their attachments display numbers.
        foreach (var slot in file.Items("slots"))
            data.AddSlot(
                slot.Text("name") ?? "", data.Bone(slot.Text("bone")), data.Blend(slot.Text("blend")), Color(slot.Text("color")),
                display: -1);
        var constraints = new SpineConstraintReader(file, data);

        // Before 3.8 they were an object, by name, and curves were written otherwise.
        var oldest = file.Field("skins") is { ValueKind: JsonValueKind.Object };
        // Both layouts become the same tuple, so the rest needn't tell them apart. Old skins have
        // no list of bones, which the default element stands for.
        var skins = oldest
            ? file.Entries("skins").Select(skin => (skin.Name, Lists: default(JsonElement), Slots: skin.Value.Entries())).ToArray()
            : [.. file.Items("skins").Select(skin => (skin.Text("name") ?? "default", skin, skin.Entries("attachments")))];
        var animations = file.Entries("animations").ToArray();
        // This query is lazy and runs when the shape reader's constructor copies it into a set.
        // The slots must have been added to the data by then.
        var deformed = animations.SelectMany(animation => SpineAnimationReader.Deformed(animation.Value, data));
        var shapes = new SpineShapeReader(data, atlas, deformed);
        foreach (var skin in skins)
            shapes.Read(skin.Name, skin.Slots);
        shapes.Link();

        foreach (var (index, slot) in file.Items("slots").Index())
        {
            if (slot.Text("attachment") is { } shown)
                data.Displays[index] = data.DisplayOf(index, shown);
            // Only red, green and blue are kept, so "ff000080" gives (1, 0, 0).
            if (slot.Text("dark") is { } dark)
                data.DarkOf(index, Color(dark).AsVector3());
        }
        var animationReader = new SpineAnimationReader(data, shapes, constraints, oldest);
        var read = new Dictionary<string, Animation>();
        // When two animations share a name, the later one wins.
        foreach (var animation in animations)
            read[animation.Name] = animationReader.Read(animation.Name, animation.Value);

        // Animations may show what no skin has, so the slots' lists are complete only now.
        var built = Array.ConvertAll(skins, skin => new Skin(skin.Name, shapes.Of(skin.Name))
        {
            Bones = skin.Lists.Items("bones").Select(bone => data.Bone(bone.GetString())).ToHashSet()
        });
        return new SkeletonData(file.Field("skeleton")?.Text("name") ?? "", data)
        {
            Skins = built,
            DefaultSkin = Array.Find(built, skin => skin.Name == "default"),
            Animations = read
        };
    }

    private static void ReadBone(JsonElement bone, DataBuilder data)
    {
        // The parent is looked up before this bone is added, so parents have to come before their
        // children in the file. -1 marks a bone without a parent.
        var parent = bone.Text("parent") is { } above ? data.Bone(above) : -1;
        var inherit = ReadInherit(bone.Text("inherit") ?? bone.Text("transform"), data);
        // Scales fall back to 1, because a missing scale must leave the bone at its size rather
        // than shrink it to nothing.
        data.AddBone(new BoneData(bone.Text("name") ?? "", parent, bone.Number("length"), inherit, bone.Flag("skin")),
            bone.Number("x"), bone.Number("y"), bone.Number("rotation"),
            bone.Number("scaleX", 1), bone.Number("scaleY", 1), bone.Number("shearX"), bone.Number("shearY"));
    }

    internal static Inherit ReadInherit(string? name, DataBuilder data)
    {
        switch (name)
        {
            case null or "normal": return Inherit.All;
            case "onlyTranslation": return Inherit.Translation;
            case "noRotationOrReflection": return Inherit.Translation | Inherit.Scale;
            case "noScale": return Inherit.Translation | Inherit.Rotation | Inherit.Reflection;
            case "noScaleOrReflection": return Inherit.Translation | Inherit.Rotation;
            default:
                // An unknown mode doesn't stop the reading: it is noted in LeftOut and the bone
                // inherits everything.
                data.LeftOut.Add($"inheritance {name}");
                return Inherit.All;
        }
    }

    /// <summary>RRGGBBAA, where the last pair may be missing.</summary>
    internal static Vector4 Color(string? hex)
    {
        if (hex is null)
            return Vector4.One;
        // "ff8000" gives three bytes and so (1, 0.502, 0, 1), while "ff800080" has an alpha of
        // 0.502. Text with an odd number of digits, other characters or fewer than three pairs
        // throws.
        var bytes = Convert.FromHexString(hex);
        return new Vector4(bytes[0], bytes[1], bytes[2], bytes.Length > 3 ? bytes[3] : 255) / 255;
    }
}
