using System.Text.Json.Nodes;
using SkiaSharp;
using static Storvane.Samples.Story.JsonLists;

namespace Storvane.Samples.Story;

/// <summary>
/// Writes a figure as DragonBones files: one set for the figure in its first clothes, and one for each other outfit to put on.
/// </summary>
internal static class DragonBonesWriter
{
    private const int FrameRate = 60;

    public static void Write(Figure figure, string folder)
    {
        var outfits = figure.Outfits.OfType<string>().ToArray();
        var dressed = figure.Parts.Where(part => part.Outfit is null || part.Outfit == outfits.FirstOrDefault());
        Write(figure, folder, figure.Name, [.. dressed], figure.Motions);
        foreach (var outfit in outfits.Skip(1))
            Write(figure, folder, $"{figure.Name}-{outfit}", [.. figure.Parts.Where(part => part.Outfit == outfit)], []);
    }

    private static void Write(Figure figure, string folder, string name, Part[] parts, IReadOnlyList<Motion> motions)
    {
        using var sheet = PartSheet.Draw(figure, parts);
        sheet.Save(Path.Combine(folder, name + ".png"));
        Save(Path.Combine(folder, name + "_tex.json"), new JsonObject
        {
            ["name"] = name, ["imagePath"] = name + ".png", ["width"] = sheet.Page.Width, ["height"] = sheet.Page.Height,
            ["SubTexture"] = List(sheet.Pictures, picture => new JsonObject
            {
                ["name"] = Region(picture.Part), ["x"] = picture.Place.X, ["y"] = picture.Place.Y,
                ["width"] = picture.Cut.Width, ["height"] = picture.Cut.Height
            })
        });

        // An outfit has to list the slots that it leaves empty too, or the first outfit's clothes would stay there.
        var clothes = figure.Parts.Where(part => part.Outfit is not null).Select(part => part.Slot).ToHashSet();
        var slots = figure.Slots.Where(slot => motions.Count > 0 || clothes.Contains(slot)).ToArray();
        Save(Path.Combine(folder, name + "_ske.json"), new JsonObject
        {
            ["name"] = name, ["version"] = "5.5", ["compatibleVersion"] = "5.5", ["frameRate"] = FrameRate,
            ["armature"] = new JsonArray(new JsonObject
            {
                ["name"] = name,
                ["bone"] = List(figure.Joints, joint => Bone(figure, joint)),
                ["slot"] = List(slots, slot => new JsonObject
                {
                    ["name"] = slot, ["parent"] = figure.Parts.Find(part => part.Slot == slot)!.Joint,
                    ["displayIndex"] = figure.Hidden.Contains(slot) ? -1 : 0
                }),
                ["skin"] = new JsonArray(new JsonObject
                {
                    ["slot"] = List(slots, slot => new JsonObject
                    {
                        ["name"] = slot,
                        ["display"] = sheet.Pictures.Any(picture => picture.Part.Slot == slot)
                            ? List(sheet.Pictures.Where(picture => picture.Part.Slot == slot), picture => Display(figure, picture))
                            : new JsonArray(new JsonObject { ["type"] = "boundingBox", ["name"] = "nothing" })
                    })
                }),
                ["animation"] = List(motions, motion => Animation(figure, motion, sheet.Pictures))
            })
        });
    }

    private static JsonObject Bone(Figure figure, Joint joint)
    {
        if (joint.Parent is null)
            return new JsonObject { ["name"] = joint.Name };
        var way = joint.Place - figure[joint.Parent].Place;
        return new JsonObject { ["name"] = joint.Name, ["parent"] = joint.Parent, ["transform"] = Point(way) };
    }

    private static JsonObject Display(Figure figure, PartPicture picture)
    {
        var origin = figure[picture.Part.Joint].Place;
        if (picture.Net is not { } net)
        {
            return new JsonObject
            {
                ["name"] = picture.Part.Name, ["path"] = Region(picture.Part), ["transform"] = Point(Middle(picture) - origin)
            };
        }

        var mesh = new JsonObject
        {
            ["type"] = "mesh", ["name"] = picture.Part.Name, ["path"] = Region(picture.Part),
            ["vertices"] = Numbers(net.Points.Select(point => point - origin)),
            ["uvs"] = Uvs(picture),
            ["triangles"] = Triangles(picture)
        };
        if (picture.Part.Pull is not { } pull)
            return mesh;

        var weights = new JsonArray();
        var joints = new SortedSet<int>();
        foreach (var point in net.Points)
        {
            var pulls = pull(point).Where(entry => entry.Share > 0.001f).ToArray();
            weights.Add(pulls.Length);
            foreach (var (joint, share) in pulls)
            {
                joints.Add(figure.IndexOf(joint));
                weights.Add(figure.IndexOf(joint));
                weights.Add(MathF.Round(share, 4));
            }
        }
        mesh["weights"] = weights;
        mesh["slotPose"] = Matrix(origin - figure.Ground);
        mesh["bonePose"] = new JsonArray([.. joints.SelectMany(joint =>
            Matrix(figure.Joints[joint].Place - figure.Ground).Select(number => number!.DeepClone()).Prepend((JsonNode)joint))]);
        return mesh;
    }

    private static JsonObject Animation(Figure figure, Motion motion, IReadOnlyList<PartPicture> pictures)
    {
        var duration = Frame(motion.Seconds);
        // Changes of form fill much of the file, so only one round of blinking is written, slowly, and repeated by being played faster.
        var rounds = motion.Seconds / Acting.BlinkRound;
        return new JsonObject
        {
            ["name"] = motion.Name, ["duration"] = duration, ["playTimes"] = 0, ["fadeInTime"] = 0.25f,
            ["bone"] = List(motion.Joints, joint => new JsonObject
            {
                ["name"] = joint,
                ["translateFrame"] = Frames(motion.KeysOf(joint, Change.Place), Point),
                ["rotateFrame"] = Frames(motion.KeysOf(joint, Change.Angle), Angle),
                ["scaleFrame"] = Frames(motion.KeysOf(joint, Change.Size), Size)
            }),
            ["slot"] = List(motion.Shows, show =>
            {
                var displays = pictures.Where(picture => picture.Part.Slot == show.Key).Select(picture => picture.Part.Name).ToList();
                return new JsonObject
                {
                    ["name"] = show.Key,
                    ["displayFrame"] = List(show.Value.Index(), step =>
                    {
                        var end = step.Index + 1 < show.Value.Length ? Frame(show.Value[step.Index + 1].From) : duration;
                        return new JsonObject
                        {
                            ["duration"] = end - Frame(step.Item.From),
                            ["value"] = step.Item.Show is { } shown ? displays.IndexOf(shown) : -1
                        };
                    })
                };
            }),
            ["ffd"] = List(pictures.Where(picture => Morphs(motion, picture)), picture => new JsonObject
            {
                ["slot"] = picture.Part.Slot, ["name"] = picture.Part.Name, ["scale"] = rounds,
                ["frame"] = Frames(
                    [.. motion.KeysOfMorph(picture.Part.Slot).TakeWhile(key => key.Time < Acting.BlinkRound)
                        .Select(key => (key.Time * rounds, key.Share))],
                    share => share.X == 0 ? new JsonObject() : new JsonObject
                    {
                        ["vertices"] = Numbers(picture.Net!.Points.Select(point => (picture.Part.Morph!(point) - point).Times(share.X)))
                    })
            })
        };
    }

    private static bool Morphs(Motion motion, PartPicture picture) =>
        picture.Part.Morph is not null && motion.Morphs.ContainsKey(picture.Part.Slot);

    private static JsonObject Angle(SKPoint angle) => new() { ["rotate"] = MathF.Round(angle.X, 3) };

    private static JsonObject Size(SKPoint more) => new() { ["x"] = MathF.Round(1 + more.X, 4), ["y"] = MathF.Round(1 + more.Y, 4) };

    private static int Frame(float seconds) => (int)MathF.Round(seconds * FrameRate);

    private static JsonArray? Frames((float Time, SKPoint Value)[]? all, Func<SKPoint, JsonObject> write)
    {
        if (all is null)
            return null;
        return List(all.Index(), key =>
        {
            var frame = write(key.Item.Value);
            frame["duration"] = key.Index + 1 < all.Length ? Frame(all[key.Index + 1].Time) - Frame(key.Item.Time) : 0;
            frame["tweenEasing"] = 0;
            return frame;
        });
    }

    private static JsonArray Matrix(SKPoint place) => [1, 0, 0, 1, place.X, place.Y];

    private static JsonObject Point(SKPoint point) => new() { ["x"] = MathF.Round(point.X, 2), ["y"] = MathF.Round(point.Y, 2) };
}
