using System.Text;
using System.Text.Json.Nodes;
using SkiaSharp;
using Storvane.Host;
using static Storvane.Samples.Story.JsonLists;

namespace Storvane.Samples.Story;

/// <summary>Writes a figure as Spine files, with a skin for each outfit. Spine counts y upwards and angles the other way round.</summary>
internal static class SpineWriter
{
    public static void Write(Figure figure, string folder)
    {
        using var sheet = PartSheet.Draw(figure, figure.Parts);
        sheet.Save(Path.Combine(folder, figure.Name + ".png"));

        var atlas = new StringBuilder($"{figure.Name}.png\nsize: {sheet.Page.Width}, {sheet.Page.Height}\nfilter: Linear, Linear\n");
        foreach (var picture in sheet.Pictures)
        {
            var (place, cut) = (picture.Place, picture.Cut);
            atlas.Append($"{Region(picture.Part)}\nbounds: {place.X}, {place.Y}, {cut.Width}, {cut.Height}\n");
        }
        SafeFile.Write(Path.Combine(folder, figure.Name + ".atlas"), Encoding.UTF8.GetBytes(atlas.ToString()));

        Save(Path.Combine(folder, figure.Name + ".json"), new JsonObject
        {
            ["skeleton"] = new JsonObject { ["spine"] = "4.2.0" },
            ["bones"] = List(figure.Joints, joint => Bone(figure, joint)),
            ["slots"] = List(figure.Slots, slot => new JsonObject
            {
                ["name"] = slot, ["bone"] = figure.Parts.Find(part => part.Slot == slot)!.Joint,
                ["attachment"] = figure.Hidden.Contains(slot) ? null : figure.Parts.Find(part => part.Slot == slot)!.Name
            }),
            ["skins"] = List(figure.Outfits, outfit => new JsonObject
            {
                ["name"] = outfit ?? "default",
                ["attachments"] = Named(
                    sheet.Pictures.Where(picture => picture.Part.Outfit == outfit).GroupBy(picture => picture.Part.Slot),
                    slot => slot.Key, slot => Named(slot, picture => picture.Part.Name, picture => Attachment(figure, picture)))
            }),
            ["animations"] = Named(figure.Motions, motion => motion.Name, motion => Animation(motion, sheet.Pictures))
        });
    }

    private static JsonObject Bone(Figure figure, Joint joint)
    {
        if (joint.Parent is null)
            return new JsonObject { ["name"] = joint.Name };
        var way = Up(joint.Place - figure[joint.Parent].Place);
        return new JsonObject { ["name"] = joint.Name, ["parent"] = joint.Parent, ["x"] = way.X, ["y"] = way.Y };
    }

    private static JsonObject Attachment(Figure figure, PartPicture picture)
    {
        var origin = figure[picture.Part.Joint].Place;
        if (picture.Net is not { } net)
        {
            var middle = Up(Middle(picture) - origin);
            return new JsonObject
            {
                ["path"] = Region(picture.Part), ["x"] = middle.X, ["y"] = middle.Y,
                ["width"] = picture.Cut.Width, ["height"] = picture.Cut.Height
            };
        }
        return new JsonObject
        {
            ["type"] = "mesh", ["path"] = Region(picture.Part), ["uvs"] = Uvs(picture), ["triangles"] = Triangles(picture),
            ["vertices"] = picture.Part.Pull is { } pull
                ? List(net.Points.SelectMany(point => Influences(figure, point, pull)), number => MathF.Round(number, 4))
                : Numbers(net.Points.Select(point => Up(point - origin)))
        };
    }

    /// <summary>How many joints pull on the point, then each with the place of the point as that joint sees it.</summary>
    private static IEnumerable<float> Influences(Figure figure, SKPoint point, Func<SKPoint, IEnumerable<(string Joint, float Share)>> pull)
    {
        var pulls = pull(point).Where(entry => entry.Share > 0.001f).ToArray();
        return pulls.SelectMany(entry =>
        {
            var seen = Up(point - figure[entry.Joint].Place);
            return new[] { figure.IndexOf(entry.Joint), seen.X, seen.Y, entry.Share };
        }).Prepend(pulls.Length);
    }

    private static JsonObject Animation(Motion motion, IReadOnlyList<PartPicture> pictures) => new()
    {
        ["bones"] = Named(motion.Joints, joint => joint, joint => new JsonObject
        {
            ["translate"] = Keys(motion.KeysOf(joint, Change.Place),
                way => new JsonObject { ["x"] = MathF.Round(way.X, 2), ["y"] = MathF.Round(-way.Y, 2) }),
            ["rotate"] = Keys(motion.KeysOf(joint, Change.Angle), angle => new JsonObject { ["value"] = MathF.Round(-angle.X, 3) }),
            ["scale"] = Keys(motion.KeysOf(joint, Change.Size),
                more => new JsonObject { ["x"] = MathF.Round(1 + more.X, 4), ["y"] = MathF.Round(1 + more.Y, 4) })
        }),
        ["slots"] = Named(motion.Shows, show => show.Key, show => new JsonObject
        {
            ["attachment"] = List(show.Value, step => new JsonObject { ["time"] = step.From, ["name"] = step.Show })
        }),
        ["attachments"] = new JsonObject
        {
            ["default"] = Named(motion.Morphs, morph => morph.Key, morph => Named(
                pictures.Where(picture => picture.Part.Slot == morph.Key && picture.Part.Morph is not null), picture => picture.Part.Name,
                picture => new JsonObject
                {
                    ["deform"] = Keys(motion.KeysOfMorph(morph.Key), share => share.X == 0 ? new JsonObject() : new JsonObject
                    {
                        ["vertices"] = Numbers(picture.Net!.Points.Select(point => Up(picture.Part.Morph!(point) - point).Times(share.X)))
                    })
                }))
        }
    };

    private static JsonArray? Keys((float Time, SKPoint Value)[]? keys, Func<SKPoint, JsonObject> write) =>
        keys is null ? null : List(keys, key =>
    {
        var written = write(key.Value);
        written["time"] = MathF.Round(key.Time, 4);
        return written;
    });

    private static JsonObject Named<T>(IEnumerable<T> items, Func<T, string> name, Func<T, JsonNode> write) =>
        new(items.Select(item => KeyValuePair.Create(name(item), (JsonNode?)write(item))));

    private static SKPoint Up(SKPoint point) => new(point.X, -point.Y);
}
