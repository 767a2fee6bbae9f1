using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>Reads the constraints, and tells the animations where the numbers of each lie in the pose.</summary>
internal sealed class SpineConstraintReader
{
    private static readonly string[] Kinds = ["ik", "transform", "path", "physics"];

    private readonly DataBuilder _data;

    /// <summary>The skins that list each constraint.</summary>
    private readonly ILookup<(string Kind, string? Name), string> _skins;
    private readonly Dictionary<(string Kind, string Name), int> _places = [];

    public SpineConstraintReader(JsonElement file, DataBuilder data)
    {
        _data = data;
        _skins = file.Items("skins")
            .SelectMany(skin => Kinds.SelectMany(kind => skin.Items(kind)
                .Select(constraint => (Constraint: (kind, constraint.GetString()), Skin: skin.Text("name") ?? "default"))))
            .ToLookup(entry => entry.Constraint, entry => entry.Skin);
        // Newer files have one list of all kinds, in the order in which they work.
        var listed = file.Items("constraints")
            .Select((constraint, order) => (constraint.Text("type") ?? "", constraint, Order: (float)order));
        var byKind = Kinds.SelectMany(kind => file.Items(kind).Select(constraint => (kind, constraint, Order: constraint.Number("order"))));
        foreach (var (kind, constraint, _) in byKind.Concat(listed).OrderBy(entry => entry.Order))
        {
            if (Read(kind, constraint) is { } read)
                data.Constraints.Add(read with { Skins = SkinsWith(kind, constraint) });
            else
                data.LeftOut.Add($"{kind} constraints");
        }
    }

    /// <summary>The place of a constraint's numbers in the pose; null for one that is unknown or left out.</summary>
    public int? PlaceOf(string kind, string name) => _places.TryGetValue((kind, name), out var place) ? place : null;

    /// <summary>Rotation, x, y, scale x, scale y, shear y, under their newer or older names.</summary>
    public static float[] Mixes(JsonElement constraint)
    {
        var x = constraint.Number("mixX", constraint.Number("translateMix", 1));
        var scaleX = constraint.Number("mixScaleX", constraint.Number("scaleMix", 1));
        return
        [
            constraint.Number("mixRotate", constraint.Number("rotateMix", 1)), x, constraint.Number("mixY", x),
            scaleX, constraint.Number("mixScaleY", scaleX), constraint.Number("mixShearY", constraint.Number("shearMix", 1))
        ];
    }

    /// <summary>Null for kinds that this player doesn't know, and for constraints without a readable target.</summary>
    private Constraint? Read(string kind, JsonElement constraint)
    {
        if (constraint.Text("target") is not { } target)
            return null;
        int[] bones = [.. constraint.Items("bones").Select(bone => _data.Bone(bone.GetString()))];
        return kind switch
        {
            "ik" => ReadReach(constraint, bones, _data.Bone(target)),
            "transform" => ReadFollow(constraint, bones, _data.Bone(target)),
            "path" => ReadPath(constraint, bones, _data.Slot(target)),
            _ => null
        };
    }

    private ReachConstraint ReadReach(JsonElement ik, int[] bones, int target)
    {
        if (bones.Length is not (1 or 2))
            throw new InvalidDataException("an ik constraint needs one or two bones");
        var place = ReachConstraint.Reserve(_data, ik.Number("mix", 1), ik.Flag("bendPositive", true),
            ik.Number("softness"), ik.Flag("stretch"), ik.Flag("compress"));
        return new ReachConstraint(bones, target, Named("ik", ik, place), ik.Flag("uniform"));
    }

    private FollowConstraint ReadFollow(JsonElement follow, int[] bones, int target)
    {
        var offset = new BoneParts(
            follow.Point(), follow.Number("rotation"), new(follow.Number("scaleX"), follow.Number("scaleY")), follow.Number("shearY"));
        var place = Named("transform", follow, _data.Reserve(Mixes(follow)));
        return new FollowConstraint(bones, target, place, offset, follow.Flag("local"), follow.Flag("relative"));
    }

    private PathConstraint ReadPath(JsonElement path, int[] bones, int slot)
    {
        var place = _data.Reserve([path.Number("position"), path.Number("spacing"), .. Mixes(path)[..3]]);
        return new PathConstraint(bones, _data.Slots[slot].Bone, slot, Named("path", path, place),
            Share: path.Text("positionMode") is not "fixed", _data.Choice<PathSpacing>("path spacing", path.Text("spacingMode")),
            _data.Choice<PathTurn>("path rotation", path.Text("rotateMode")), path.Number("rotation"));
    }

    private int Named(string kind, JsonElement constraint, int place) => _places[(kind, constraint.Text("name") ?? "")] = place;

    /// <summary>The skins that list a constraint; null when none does, so that it works in all.</summary>
    private HashSet<string>? SkinsWith(string kind, JsonElement constraint)
    {
        var skins = _skins[(kind, constraint.Text("name"))].ToHashSet();
        return skins.Count > 0 || constraint.Flag("skin") ? skins : null;
    }
}
