using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>Reads Spine skeletons in JSON form, up to version 4.2. Goes by the fields that are there, not by the version.</summary>
public sealed class SpineReader
{
    private static readonly (ReachValue, string)[] ReachSwitches =
        [(ReachValue.Side, "bendPositive"), (ReachValue.Stretch, "stretch"), (ReachValue.Compress, "compress")];

    private readonly JsonElement _file;
    private readonly Atlas _atlas;
    private readonly DataBuilder _data = new();
    private readonly Dictionary<(string Skin, int Slot, string Name), Shape> _shapes = [];

    /// <summary>Places of the constraints' numbers in the pose, by name.</summary>
    private readonly Dictionary<string, int> _reaches = [];
    private readonly Dictionary<string, int> _follows = [];

    private SpineReader(JsonElement file, Atlas atlas) => (_file, _atlas) = (file, atlas);

    /// <exception cref="InvalidDataException">The text isn't a skeleton, or a damaged one.</exception>
    public static SkeletonData Read(string text, Atlas atlas) => Json.Guarded("skeleton", () =>
    {
        using var document = JsonDocument.Parse(text);
        return new SpineReader(document.RootElement, atlas).Read();
    });

    private bool HasOldSkins => _file.Field("skins") is { ValueKind: JsonValueKind.Object };

    private SkeletonData Read()
    {
        if (!_file.Items("bones").Any())
            throw new InvalidDataException("it has no bones");
        foreach (var bone in _file.Items("bones"))
            ReadBone(bone);
        foreach (var slot in _file.Items("slots"))
        {
            var bone = _data.Bone(slot.Text("bone"));
            _data.AddSlot(slot.Text("name") ?? "", bone, _data.Blend(slot.Text("blend")), Color(slot.Text("color")), -1);
            if (slot.Text("attachment") is { } shown)
                _data.Displays[^1] = DisplayOf(_data.Slots.Count - 1, shown);
            if (slot.Text("dark") is { } dark)
                _data.DarkOf(_data.Slots.Count - 1, Color(dark).AsVector3());
        }
        ReadConstraints();

        // Before 3.8 they were an object, by name.
        var skins = HasOldSkins
            ? _file.Entries("skins").Select(skin => (skin.Name, Slots: skin.Value.Entries())).ToArray()
            : _file.Items("skins").Select(skin => (Name: skin.Text("name") ?? "default", Slots: skin.Entries("attachments"))).ToArray();
        ReadShapes(skins);
        var built = Array.ConvertAll(skins, skin => BuildSkin(skin.Name));

        var animations = new Dictionary<string, Animation>();
        foreach (var animation in _file.Entries("animations"))
            animations[animation.Name] = ReadAnimation(animation.Name, animation.Value);

        return new SkeletonData(_file.Field("skeleton")?.Text("name") ?? "", _data)
        {
            Skins = built,
            DefaultSkin = Array.Find(built, skin => skin.Name == "default"),
            Animations = animations
        };
    }

    private void ReadBone(JsonElement bone)
    {
        var name = bone.Text("name") ?? "";
        var inherit = (bone.Text("inherit") ?? bone.Text("transform") ?? "normal") switch
        {
            "normal" => Inherit.All,
            "onlyTranslation" => Inherit.Translation,
            "noRotationOrReflection" => Inherit.Translation | Inherit.Scale,
            "noScale" => Inherit.Translation | Inherit.Rotation | Inherit.Reflection,
            "noScaleOrReflection" => Inherit.Translation | Inherit.Rotation,
            var other => throw new InvalidDataException($"the bone '{name}' inherits in an unknown way, '{other}'")
        };
        var parent = bone.Text("parent") is { } above ? _data.Bone(above) : -1;
        _data.AddBone(new BoneData(name, parent, bone.Number("length"), inherit),
            bone.Number("x"), bone.Number("y"), bone.Number("rotation"),
            bone.Number("scaleX", 1), bone.Number("scaleY", 1), bone.Number("shearX"), bone.Number("shearY"));
    }

    private void ReadConstraints()
    {
        var constraints = new List<(float Order, Constraint Constraint)>();
        foreach (var ik in _file.Items("ik"))
        {
            var mix = ReachConstraint.Reserve(_data, ik.Number("mix", 1), ik.Flag("bendPositive", true),
                ik.Number("softness"), ik.Flag("stretch"), ik.Flag("compress"));
            _reaches[ik.Text("name") ?? ""] = mix;
            var bones = Bones(ik);
            if (bones.Length is not (1 or 2))
                throw new InvalidDataException("an ik constraint needs one or two bones");
            constraints.Add((ik.Number("order"), new ReachConstraint(bones, _data.Bone(ik.Text("target")), mix, ik.Flag("uniform"))
            {
                Skins = SkinsWith("ik", ik)
            }));
        }
        foreach (var follow in _file.Items("transform"))
        {
            var mix = _data.Reserve(Mixes(follow));
            _follows[follow.Text("name") ?? ""] = mix;
            var offset = new BoneParts(
                follow.Point(), follow.Number("rotation"), new(follow.Number("scaleX"), follow.Number("scaleY")), follow.Number("shearY"));
            constraints.Add((follow.Number("order"), new FollowConstraint(
                Bones(follow), _data.Bone(follow.Text("target")), mix, offset, follow.Flag("local"), follow.Flag("relative"))
            {
                Skins = SkinsWith("transform", follow)
            }));
        }
        foreach (var kind in new[] { "path", "physics" })
        {
            if (_file.Items(kind).Any())
                _data.LeftOut.Add($"{kind} constraints");
        }
        _data.Constraints.AddRange(constraints.OrderBy(entry => entry.Order).Select(entry => entry.Constraint));
    }

    private int[] Bones(JsonElement constraint) => [.. constraint.Items("bones").Select(bone => _data.Bone(bone.GetString()))];

    /// <summary>The skins that list a constraint; null when none does, so that it works in all.</summary>
    private HashSet<string>? SkinsWith(string kind, JsonElement constraint)
    {
        var skins = _file.Items("skins").Where(skin => skin.Items(kind).Any(listed => listed.GetString() == constraint.Text("name")))
            .Select(skin => skin.Text("name") ?? "default").ToHashSet();
        return skins.Count > 0 ? skins : null;
    }

    /// <summary>Rotation, x, y, scale x, scale y, shear y, under their newer or older names.</summary>
    private static float[] Mixes(JsonElement follow)
    {
        var x = follow.Number("mixX", follow.Number("translateMix", 1));
        var scaleX = follow.Number("mixScaleX", follow.Number("scaleMix", 1));
        return
        [
            follow.Number("mixRotate", follow.Number("rotateMix", 1)), x, follow.Number("mixY", x),
            scaleX, follow.Number("mixScaleY", scaleX), follow.Number("mixShearY", follow.Number("shearMix", 1))
        ];
    }

    private int DisplayOf(int slot, string name)
    {
        var displays = _data.Slots[slot].Displays;
        var index = displays.IndexOf(name);
        if (index >= 0)
            return index;
        displays.Add(name);
        return displays.Count - 1;
    }

    private void ReadShapes(IEnumerable<(string Name, IEnumerable<JsonProperty> Slots)> skins)
    {
        var deformed = _file.Entries("animations").SelectMany(animation => Deforms(animation.Value))
            .Select(deform => (deform.Skin, deform.Slot, deform.Name)).ToHashSet();
        var linked = new List<(string Skin, int Slot, string Name, JsonElement Attachment)>();
        foreach (var skin in skins)
        {
            foreach (var slot in skin.Slots)
            {
                var index = _data.Slot(slot.Name);
                foreach (var attachment in slot.Value.Entries())
                {
                    var place = (skin.Name, index, attachment.Name);
                    DisplayOf(index, attachment.Name);
                    if (attachment.Value.Text("type") == "linkedmesh")
                        linked.Add((skin.Name, index, attachment.Name, attachment.Value));
                    else if (ReadShape(attachment.Name, attachment.Value, index, deformed.Contains(place)) is { } shape)
                        _shapes[place] = shape;
                }
            }
        }
        foreach (var (skin, slot, name, attachment) in linked)
        {
            if (FindRegion(name, attachment) is not { } region)
                continue;
            if (!_shapes.TryGetValue((attachment.Text("skin") ?? "default", slot, attachment.Text("parent") ?? ""), out var parent))
                throw new InvalidDataException($"the mesh '{name}' follows one that doesn't exist");
            var deform = attachment.Flag("deform", attachment.Flag("timelines", true)) ? parent.Deform
                : deformed.Contains((skin, slot, name)) ? _data.Reserve(new float[parent.Influences.Length * 2])
                : -1;
            _shapes[(skin, slot, name)] = parent.Showing(name, region, Color(attachment.Text("color")), deform);
        }
    }

    private Shape? ReadShape(string key, JsonElement attachment, int slot, bool deforms)
    {
        var type = attachment.Text("type") ?? "region";
        if (type is "boundingbox" or "path" or "point")
            return null;
        var bone = _data.Slots[slot].Bone;
        if (type == "clipping")
        {
            var (outline, pulls) = ReadVertices(attachment.Numbers("vertices"), attachment.Integer("vertexCount"), bone);
            var last = attachment.Text("end") is { } end ? _data.Slot(end) : _data.Slots.Count - 1;
            return new Shape { Name = key, Influences = outline, Counts = pulls, ClipsUntil = last }.Checked(_data.Bones.Count);
        }
        if (type is not ("region" or "mesh"))
        {
            _data.LeftOut.Add($"attachment type {type}");
            return null;
        }
        if (attachment.Field("sequence") is not null)
            _data.LeftOut.Add("picture sequences");
        if (FindRegion(key, attachment) is not { } region)
            return null;

        var color = Color(attachment.Text("color"));
        if (type == "region")
        {
            var size = new Vector2(attachment.Number("width", region.FullWidth), attachment.Number("height", region.FullHeight));
            var placement = Angles.Matrix(attachment.Number("x"), attachment.Number("y"), attachment.Number("rotation"),
                attachment.Number("scaleX", 1), attachment.Number("scaleY", 1), 0, 0);
            return Shape.Picture(key, region, size, new(0.5f), placement, bone, color);
        }

        var uvs = attachment.Points("uvs");
        var (influences, counts) = ReadVertices(attachment.Numbers("vertices"), uvs.Length, bone);
        return new Shape
        {
            Name = key,
            Page = region.Page,
            Uvs = uvs,
            TexCoords = Array.ConvertAll(uvs, region.TexCoord),
            Triangles = Array.ConvertAll(attachment.Numbers("triangles"), index => checked((ushort)index)),
            Influences = influences,
            Counts = counts,
            Color = color,
            Deform = deforms ? _data.Reserve(new float[influences.Length * 2]) : -1
        }.Checked(_data.Bones.Count);
    }

    private AtlasRegion? FindRegion(string key, JsonElement attachment)
    {
        var path = attachment.Text("path") ?? attachment.Text("name") ?? key;
        var region = _atlas.Find(path);
        if (region is null)
            _data.LeftOut.Add($"picture {path}, which the atlas lacks");
        return region;
    }

    /// <summary>Plain pairs lie in the slot's bone; else each vertex counts its bones, with a place and a weight in each.</summary>
    private static (Influence[], int[]?) ReadVertices(float[] numbers, int vertexCount, int bone)
    {
        if (numbers.Length == vertexCount * 2)
            return (Array.ConvertAll(Json.Points(numbers), point => new Influence(bone, point, 1)), null);
        var influences = new List<Influence>(numbers.Length / 4);
        var counts = new List<int>(vertexCount);
        for (var at = 0; at < numbers.Length;)
        {
            counts.Add((int)numbers[at++]);
            for (var i = 0; i < counts[^1]; i++, at += 4)
                influences.Add(new((int)numbers[at], new(numbers[at + 1], numbers[at + 2]), numbers[at + 3]));
        }
        return ([.. influences], [.. counts]);
    }

    private Skin BuildSkin(string name) => new(name, [.. _data.Slots.Select((slot, index) =>
        slot.Displays.Select(display => _shapes.GetValueOrDefault((name, index, display))).ToArray())]);

    private Animation ReadAnimation(string name, JsonElement animation)
    {
        var timelines = new List<Timeline>();
        foreach (var bone in animation.Entries("bones"))
            timelines.AddRange(bone.Value.Entries().SelectMany(timeline => ReadBoneTimeline(_data.Bone(bone.Name), timeline)));
        foreach (var slot in animation.Entries("slots"))
            timelines.AddRange(slot.Value.Entries().SelectMany(timeline => ReadSlotTimeline(_data.Slot(slot.Name), timeline)));
        foreach (var ik in animation.Entries("ik"))
        {
            if (!_reaches.TryGetValue(ik.Name, out var mix) || ik.Value.GetArrayLength() == 0)
                continue;
            var (frames, keys) = ReadKeys(ik.Value);
            timelines.Add(new ValueTimeline(mix, keys.Channel(Numbers(frames, "mix", 1))));
            timelines.Add(new ValueTimeline(mix + (int)ReachValue.Softness, keys.Channel(Numbers(frames, "softness"), component: 1)));
            foreach (var (value, field) in ReachSwitches)
                timelines.Add(new ValueTimeline(mix + (int)value, keys.Steps(Array.ConvertAll(
                    frames, frame => ReachConstraint.Switch(frame.Flag(field, otherwise: value == ReachValue.Side))))));
        }
        foreach (var follow in animation.Entries("transform"))
        {
            if (!_follows.TryGetValue(follow.Name, out var place) || follow.Value.GetArrayLength() == 0)
                continue;
            var (frames, keys) = ReadKeys(follow.Value);
            var mixes = Array.ConvertAll(frames, Mixes);
            for (var i = 0; i < 6; i++)
                timelines.Add(new ValueTimeline(place + i, keys.Channel(Array.ConvertAll(mixes, mix => mix[i]), component: i)));
        }
        foreach (var deform in Deforms(animation))
        {
            if (_shapes.TryGetValue((deform.Skin, deform.Slot, deform.Name), out var shape)
                && shape.Deform >= 0 && deform.Keys.GetArrayLength() > 0)
                timelines.Add(ReadDeform(shape, deform.Keys));
        }
        if ((animation.Field("drawOrder") ?? animation.Field("draworder")) is { ValueKind: JsonValueKind.Array } order
            && order.GetArrayLength() > 0)
        {
            var (frames, keys) = ReadKeys(order);
            timelines.Add(new OrderTimeline(
                Array.ConvertAll(frames, frame => OrderTimeline.Shift(_data.Slots.Count,
                    frame.Items("offsets").Select(moved => (_data.Slot(moved.Text("slot")), moved.Integer("offset"))))),
                keys.Progress()));
        }
        // Events do nothing here, but the last one often marks the end.
        var ends = timelines.Select(timeline => timeline.End).Concat(animation.Items("events").Select(key => key.Number("time")));
        return new Animation(name, ends.DefaultIfEmpty().Max(), [.. timelines]);
    }

    private IEnumerable<Timeline> ReadBoneTimeline(int bone, JsonProperty timeline)
    {
        if (timeline.Value is not { ValueKind: JsonValueKind.Array } || timeline.Value.GetArrayLength() == 0)
            return [];
        var (frames, keys) = ReadKeys(timeline.Value);

        ValueTimeline Moved(BoneValue value, string field, int component = 0)
        {
            var place = DataBuilder.Place(bone, value);
            return new(place, keys.Channel(Numbers(frames, field), 1, _data.At(place), component));
        }

        ValueTimeline Scaled(BoneValue value, string field, int component = 0)
        {
            var place = DataBuilder.Place(bone, value);
            return new(place, keys.Channel(Numbers(frames, field, 1), _data.At(place), 0, component));
        }

        switch (timeline.Name)
        {
            case "rotate" when Array.Exists(frames, frame => frame.Field("angle") is not null):
                // The older form turns the short way, the newer one goes through the numbers as they are.
                var angles = Numbers(frames, "angle");
                for (var key = 1; key < angles.Length; key++)
                    angles[key] = angles[key - 1] + Angles.Short(angles[key] - angles[key - 1]);
                var place = DataBuilder.Place(bone, BoneValue.Rotation);
                return [new ValueTimeline(place, keys.Channel(angles, 1, _data.At(place)))];
            case "rotate": return [Moved(BoneValue.Rotation, "value")];
            case "translate": return [Moved(BoneValue.X, "x"), Moved(BoneValue.Y, "y", 1)];
            case "translatex": return [Moved(BoneValue.X, "value")];
            case "translatey": return [Moved(BoneValue.Y, "value")];
            case "scale": return [Scaled(BoneValue.ScaleX, "x"), Scaled(BoneValue.ScaleY, "y", 1)];
            case "scalex": return [Scaled(BoneValue.ScaleX, "value")];
            case "scaley": return [Scaled(BoneValue.ScaleY, "value")];
            case "shear": return [Moved(BoneValue.ShearX, "x"), Moved(BoneValue.ShearY, "y", 1)];
            case "shearx": return [Moved(BoneValue.ShearX, "value")];
            case "sheary": return [Moved(BoneValue.ShearY, "value")];
            default:
                _data.LeftOut.Add($"{timeline.Name} timelines");
                return [];
        }
    }

    private IEnumerable<Timeline> ReadSlotTimeline(int slot, JsonProperty timeline)
    {
        if (timeline.Value is not { ValueKind: JsonValueKind.Array } || timeline.Value.GetArrayLength() == 0)
            return [];
        var (frames, keys) = ReadKeys(timeline.Value);
        var color = _data.Slots[slot].Color;

        IEnumerable<Timeline> Colors(int place, string field, int components, int first = 0)
        {
            var colors = Array.ConvertAll(frames, frame => Color(frame.Text(field)));
            return Enumerable.Range(0, components).Select(i =>
                new ValueTimeline(place + i, keys.Channel(Array.ConvertAll(colors, value => value[i]), component: first + i)));
        }

        IEnumerable<Timeline> TwoColors(int components) =>
            [.. Colors(color, "light", components), .. Colors(_data.DarkOf(slot), "dark", 3, components)];

        switch (timeline.Name)
        {
            case "attachment":
                var displays = Array.ConvertAll(frames, frame => frame.Text("name") is { } shown ? DisplayOf(slot, shown) : -1);
                return [new DisplayTimeline(slot, displays, keys.Progress())];
            case "color" or "rgba": return Colors(color, "color", 4);
            case "rgb": return Colors(color, "color", 3);
            case "alpha": return [new ValueTimeline(color + 3, keys.Channel(Numbers(frames, "value")))];
            case "twoColor" or "rgba2": return TwoColors(4);
            case "rgb2": return TwoColors(3);
            default:
                _data.LeftOut.Add($"{timeline.Name} timelines");
                return [];
        }
    }

    private IEnumerable<(string Skin, int Slot, string Name, JsonElement Keys)> Deforms(JsonElement animation) =>
        from form in new[] { "deform", "attachments" }
        from skin in animation.Entries(form)
        from slot in skin.Value.Entries()
        from attachment in slot.Value.Entries()
        let keys = form == "deform" ? attachment.Value : attachment.Value.Field("deform")
        where keys is not null
        select (skin.Name, _data.Slot(slot.Name), attachment.Name, keys.Value);

    private DeformTimeline ReadDeform(Shape shape, JsonElement list)
    {
        var (frames, keys) = ReadKeys(list);
        return new DeformTimeline(shape.Deform, Array.ConvertAll(frames, frame =>
        {
            var moves = new float[shape.Influences.Length * 2];
            frame.Numbers("vertices").CopyTo(moves.AsSpan(frame.Integer("offset")));
            return moves;
        }), keys.Progress());
    }

    private (JsonElement[] Frames, Keys Keys) ReadKeys(JsonElement list)
    {
        JsonElement[] frames = [.. list.EnumerateArray()];
        return (frames, new Keys(Numbers(frames, "time"), Array.ConvertAll(frames, ReadTween)));
    }

    private Tween ReadTween(JsonElement frame) => frame.Field("curve") switch
    {
        null => default,
        { ValueKind: JsonValueKind.String } => Tween.Stepped,
        { ValueKind: JsonValueKind.Number } first =>
            new Tween([first.GetSingle(), frame.Number("c2"), frame.Number("c3", 1), frame.Number("c4", 1)]),
        // What newer files give as true times and values, the oldest give as shares of the step.
        _ => new Tween(frame.Numbers("curve"), Absolute: !HasOldSkins)
    };

    private static float[] Numbers(JsonElement[] frames, string name, float otherwise = 0) =>
        Array.ConvertAll(frames, frame => frame.Number(name, otherwise));

    /// <summary>RRGGBBAA, where the last pair may be missing.</summary>
    private static Vector4 Color(string? hex)
    {
        if (hex is null)
            return Vector4.One;
        var bytes = Convert.FromHexString(hex);
        return new Vector4(bytes[0], bytes[1], bytes[2], bytes.Length > 3 ? bytes[3] : 255) / 255;
    }
}
