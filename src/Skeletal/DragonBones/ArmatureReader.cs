using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>Reads one armature of a DragonBones skeleton file.</summary>
internal sealed class ArmatureReader(JsonElement armature, IReadOnlyList<Atlas> atlases, float fileRate)
{
    private readonly DataBuilder _data = new();
    private readonly float _frameRate = Math.Max(armature.Number("frameRate", fileRate), 1);

    /// <summary>Meshes whose points an animation moves: their shape, and how each influence sees a move of its vertex.</summary>
    private readonly Dictionary<(int Slot, string Mesh), (Shape Shape, Matrix3x2[] Views)> _deformed = [];

    public SkeletonData Read()
    {
        foreach (var bone in armature.Items("bone"))
            ReadBone(bone);
        foreach (var slot in armature.Items("slot"))
            _data.AddSlot(slot.Text("name") ?? "", _data.Bone(slot.Text("parent")), _data.Blend(slot.Text("blendMode")),
                ReadColor(slot.Field("color")), slot.Integer("displayIndex"));
        foreach (var ik in armature.Items("ik"))
            ReadReach(ik);

        var deformed = armature.Items("animation").SelectMany(animation => animation.Items("ffd"))
            .Select(ffd => (_data.Slot(ffd.Text("slot")), ffd.Text("name") ?? "")).ToHashSet();
        var skins = armature.Items("skin").Select(skin => ReadSkin(skin, deformed)).ToArray();
        var defaultSkin = Array.Find(skins, skin => skin.Name is "" or "default") ?? skins.FirstOrDefault();
        foreach (var (slot, shapes) in _data.Slots.Zip(defaultSkin?.Shapes ?? []))
            slot.Displays.AddRange(shapes.Select(shape => shape?.Name ?? ""));

        var animations = new Dictionary<string, Animation>();
        foreach (var animation in armature.Items("animation").Select(ReadAnimation))
            animations.TryAdd(animation.Name, animation);

        return new SkeletonData(armature.Text("name") ?? "", _data)
        {
            Skins = skins, DefaultSkin = defaultSkin, Animations = animations, FirstAnimation = ReadFirstAnimation()
        };
    }

    /// <summary>Written as {"gotoAndPlay":"name"} or, in older files, as ["gotoAndPlay","name"].</summary>
    private string? ReadFirstAnimation()
    {
        foreach (var action in armature.Items("defaultActions"))
        {
            if (action.Text("gotoAndPlay") is { } name)
                return name;
            if (action is { ValueKind: JsonValueKind.Array } pair && pair.GetArrayLength() > 1 && pair[0].ValueEquals("gotoAndPlay"))
                return pair[1].GetString();
        }
        return null;
    }

    private void ReadBone(JsonElement bone)
    {
        var inherit = Inherit.All;
        if (!bone.Flag("inheritTranslation", true)) inherit &= ~Inherit.Translation;
        if (!bone.Flag("inheritRotation", true)) inherit &= ~Inherit.Rotation;
        if (!bone.Flag("inheritScale", true)) inherit &= ~Inherit.Scale;
        if (!bone.Flag("inheritReflection", true)) inherit &= ~Inherit.Reflection;

        var parent = bone.Text("parent") is { Length: > 0 } name ? _data.Bone(name) : -1;
        var t = ReadTransform(bone);
        _data.AddBone(new BoneData(bone.Text("name") ?? "", parent, bone.Number("length"), inherit),
            t.Place.X, t.Place.Y, t.Rotation, t.Scale.X, t.Scale.Y, 0, t.Shear);
    }

    private void ReadReach(JsonElement ik)
    {
        var bone = _data.Bone(ik.Text("bone"));
        var parent = _data.Bones[bone].Parent;
        int[] bones = ik.Integer("chain") > 0 && parent >= 0 ? [parent, bone] : [bone];
        // Clockwise in the file is the other way round here.
        var mix = ReachConstraint.Reserve(_data, ik.Number("weight", 1), bendPositive: !ik.Flag("bendPositive", true));
        _data.Constraints.Add(new ReachConstraint(bones, _data.Bone(ik.Text("target")), mix));
    }

    private Skin ReadSkin(JsonElement skin, HashSet<(int, string)> deformed)
    {
        var shapes = new Shape?[_data.Slots.Count][];
        Array.Fill(shapes, []);
        var meshes = skin.Items("slot").SelectMany(slot => slot.Items("display")).ToLookup(display => display.Text("name") ?? "");
        foreach (var slot in skin.Items("slot"))
        {
            var index = _data.Slot(slot.Text("name"));
            shapes[index] = [.. slot.Items("display").Select(display => ReadDisplay(display, index, meshes, deformed))];
        }
        return new Skin(skin.Text("name") ?? "", shapes);
    }

    private Shape? ReadDisplay(JsonElement display, int slot, ILookup<string, JsonElement> meshes, HashSet<(int, string)> deformed)
    {
        var name = display.Text("name") ?? "";
        var type = display.Text("type") ?? "image";
        var bone = _data.Slots[slot].Bone;
        var t = ReadTransform(display);
        var placement = Angles.Matrix(t.Place.X, t.Place.Y, t.Rotation, t.Scale.X, t.Scale.Y, 0, t.Shear);
        if (type == "armature")
            return new Shape { Name = name, Influences = [], Inner = (display.Text("path") ?? name, placement, bone) };
        if (type is not ("image" or "mesh"))
        {
            if (type != "boundingBox")
                _data.LeftOut.Add($"display type {type}");
            return Shape.Nothing(name);
        }

        var region = atlases.Select(atlas => atlas.Find(display.Text("path") ?? name)).FirstOrDefault(found => found is not null);
        if (region is null)
        {
            _data.LeftOut.Add($"picture {display.Text("path") ?? name}, which no atlas has");
            return Shape.Nothing(name);
        }

        if (type == "image")
        {
            var pivot = display.Field("pivot")?.Point(0.5f) ?? new(0.5f);
            return Shape.Picture(name, region, region.FullSize, pivot, placement, bone, Vector4.One);
        }

        var shared = display.Text("share");
        var geometry = string.IsNullOrEmpty(shared)
            ? display
            : meshes[shared].FirstOrDefault(mesh => mesh.Field("vertices") is not null);
        return ReadMesh(name, geometry, region, placement, slot,
            deforms: string.IsNullOrEmpty(shared) ? name : display.Flag("inheritFFD", true) ? shared : name, deformed);
    }

    private Shape ReadMesh(
        string name, JsonElement mesh, AtlasRegion region, Matrix3x2 placement, int slot, string deforms, HashSet<(int, string)> deformed)
    {
        var vertices = mesh.Points("vertices", flip: -1);
        var weights = mesh.Numbers("weights");
        var influences = new List<Influence>();
        var views = new List<Matrix3x2>();
        int[]? counts = null;
        if (weights.Length == 0)
        {
            influences.AddRange(vertices.Select(vertex => new Influence(_data.Slots[slot].Bone, Vector2.Transform(vertex, placement), 1)));
            views.AddRange(vertices.Select(_ => placement));
        }
        else
        {
            counts = new int[vertices.Length];
            var binds = ReadBinds(mesh);
            var next = 0;
            for (var vertex = 0; vertex < vertices.Length; vertex++)
            {
                counts[vertex] = (int)weights[next++];
                for (var i = 0; i < counts[vertex]; i++, next += 2)
                {
                    var bone = (int)weights[next];
                    if (!binds.TryGetValue(bone, out var view))
                        throw new InvalidDataException($"the mesh '{name}' isn't bound to its bone {bone}");
                    influences.Add(new(bone, Vector2.Transform(vertices[vertex], view), weights[next + 1]));
                    views.Add(view);
                }
            }
        }

        var moves = deformed.Contains((slot, deforms));
        var known = moves && _deformed.TryGetValue((slot, deforms), out var source) && source.Views.Length == views.Count
            ? source.Shape.Deform
            : -1;
        var shape = new Shape
        {
            Name = name,
            Page = region.Page,
            TexCoords = Array.ConvertAll(mesh.Points("uvs"), region.TexCoord),
            Triangles = Array.ConvertAll(mesh.Numbers("triangles"), index => checked((ushort)index)),
            Influences = [.. influences],
            Counts = counts,
            Deform = !moves ? -1 : known >= 0 ? known : _data.Reserve(new float[influences.Count * 2])
        }.Checked(_data.Bones.Count);
        if (moves)
            _deformed.TryAdd((slot, deforms), (shape, [.. views]));
        return shape;
    }

    /// <summary>For each bone that pulls on a mesh: from mesh space to the bone's own.</summary>
    private static Dictionary<int, Matrix3x2> ReadBinds(JsonElement mesh)
    {
        var slotPose = mesh.Numbers("slotPose") is { Length: 6 } pose ? Flipped(pose) : Matrix3x2.Identity;
        var binds = new Dictionary<int, Matrix3x2>();
        foreach (var bind in mesh.Numbers("bonePose").Chunk(7))
        {
            if (bind.Length < 7 || !Matrix3x2.Invert(Flipped(bind.AsSpan(1)), out var toBone))
                throw new InvalidDataException("a mesh has a broken bind pose");
            binds[(int)bind[0]] = slotPose * toBone;
        }
        return binds;
    }

    private Animation ReadAnimation(JsonElement animation)
    {
        var timelines = new List<Timeline>();
        foreach (var bone in animation.Items("bone"))
            timelines.AddRange(ReadBoneTimelines(bone, _data.Bone(bone.Text("name"))));
        foreach (var slot in animation.Items("slot"))
            timelines.AddRange(ReadSlotTimelines(slot, _data.Slot(slot.Text("name"))));
        foreach (var ffd in animation.Items("ffd"))
        {
            if (ffd.Items("frame").Any() && _deformed.TryGetValue((_data.Slot(ffd.Text("slot")), ffd.Text("name") ?? ""), out var mesh))
                timelines.Add(ReadDeform(ffd, mesh.Shape, mesh.Views));
        }
        if (animation.Field("zOrder") is { } order && order.Items("frame").Any())
            timelines.Add(new OrderTimeline(
                [.. order.Items("frame").Select(frame => OrderTimeline.Shift(_data.Slots.Count,
                    frame.Numbers("zOrder").Chunk(2).Select(pair => ((int)pair[0], (int)pair[^1]))))],
                ReadKeys(order, "frame").Progress()));
        if (animation.Items("timeline").Any())
            _data.LeftOut.Add("typed timelines");

        return new Animation(animation.Text("name") ?? "", animation.Number("duration", 1) / _frameRate, [.. timelines])
        {
            PlayTimes = animation.Integer("playTimes", 1),
            FadeIn = animation.Number("fadeInTime"),
            Speed = animation.Number("scale", 1)
        };
    }

    private IEnumerable<Timeline> ReadBoneTimelines(JsonElement timeline, int bone)
    {
        if (timeline.Items("frame").Any())
        {
            var keys = ReadKeys(timeline, "frame");
            var frames = timeline.Items("frame").Select(frame => frame.Field("transform") ?? default).ToArray();
            var skewX = Unwound(frames, "skX");
            var skewY = Unwound(frames, "skY");
            yield return Moved(keys, bone, BoneValue.X, Numbers(frames, "x"), 1);
            yield return Moved(keys, bone, BoneValue.Y, Numbers(frames, "y"), -1);
            yield return Moved(keys, bone, BoneValue.Rotation, skewY, -1);
            yield return Moved(keys, bone, BoneValue.ShearY, [.. skewX.Zip(skewY, (x, y) => x - y)], -1);
            yield return Scaled(keys, bone, BoneValue.ScaleX, Numbers(frames, "scX", 1));
            yield return Scaled(keys, bone, BoneValue.ScaleY, Numbers(frames, "scY", 1));
        }
        if (timeline.Items("translateFrame").ToArray() is { Length: > 0 } places)
        {
            var keys = ReadKeys(timeline, "translateFrame");
            yield return Moved(keys, bone, BoneValue.X, Numbers(places, "x"), 1);
            yield return Moved(keys, bone, BoneValue.Y, Numbers(places, "y"), -1);
        }
        if (timeline.Items("rotateFrame").ToArray() is { Length: > 0 } turns)
        {
            var keys = ReadKeys(timeline, "rotateFrame");
            yield return Moved(keys, bone, BoneValue.Rotation, Unwound(turns, "rotate"), -1);
            yield return Moved(keys, bone, BoneValue.ShearY, Numbers(turns, "skew"), -1);
        }
        if (timeline.Items("scaleFrame").ToArray() is { Length: > 0 } sizes)
        {
            var keys = ReadKeys(timeline, "scaleFrame");
            yield return Scaled(keys, bone, BoneValue.ScaleX, Numbers(sizes, "x", 1));
            yield return Scaled(keys, bone, BoneValue.ScaleY, Numbers(sizes, "y", 1));
        }
    }

    private ValueTimeline Moved(Keys keys, int bone, BoneValue value, float[] amounts, int sign)
    {
        var place = DataBuilder.Place(bone, value);
        return new(place, keys.Channel(amounts, sign, _data.At(place)));
    }

    private ValueTimeline Scaled(Keys keys, int bone, BoneValue value, float[] factors)
    {
        var place = DataBuilder.Place(bone, value);
        return new(place, keys.Channel(factors, _data.At(place)));
    }

    private IEnumerable<Timeline> ReadSlotTimelines(JsonElement timeline, int slot)
    {
        foreach (var (list, display) in new[] { ("frame", "displayIndex"), ("displayFrame", "value") })
        {
            if (timeline.Items(list).ToArray() is { Length: > 0 } frames)
                yield return new DisplayTimeline(
                    slot, Array.ConvertAll(frames, frame => frame.Integer(display)), ReadKeys(timeline, list).Progress());
        }
        foreach (var list in new[] { "frame", "colorFrame" })
        {
            if (timeline.Items(list).ToArray() is not { Length: > 0 } frames)
                continue;
            var keys = ReadKeys(timeline, list);
            // Exported files say "value", the published description "color".
            var colors = Array.ConvertAll(frames, frame => ReadColor(frame.Field("color") ?? frame.Field("value")));
            for (var i = 0; i < 4; i++)
                yield return new ValueTimeline(_data.Slots[slot].Color + i, keys.Channel(Array.ConvertAll(colors, color => color[i])));
        }
    }

    private DeformTimeline ReadDeform(JsonElement ffd, Shape shape, Matrix3x2[] views)
    {
        var offsets = ffd.Items("frame").Select(frame =>
        {
            var moves = new float[shape.VertexCount * 2];
            var given = frame.Numbers("vertices");
            var start = frame.Integer("offset");
            if (start < 0 || start > moves.Length - given.Length)
                throw new InvalidDataException($"a movement of the mesh '{shape.Name}' has too many points");
            given.CopyTo(moves, start);

            var seen = new float[shape.Influences.Length * 2];
            var next = 0;
            foreach (var (vertex, move) in Json.Points(moves, flip: -1).Index())
            {
                for (var i = shape.Counts?[vertex] ?? 1; i > 0; i--, next++)
                    views[next].Linear(move).CopyTo(seen, next * 2);
            }
            return seen;
        }).ToArray();
        return new DeformTimeline(shape.Deform, offsets, ReadKeys(ffd, "frame").Progress());
    }

    private Keys ReadKeys(JsonElement timeline, string list)
    {
        var (times, tweens) = (new List<float>(), new List<Tween>());
        var start = 0f;
        foreach (var frame in timeline.Items(list))
        {
            times.Add(start / _frameRate);
            tweens.Add(ReadTween(frame));
            start += Math.Max(frame.Number("duration", 1), 0);
        }
        if (timeline.Number("scale", 1) != 1 || timeline.Number("offset") != 0)
            _data.LeftOut.Add("stretched timelines");
        return new Keys([.. times], [.. tweens]);
    }

    private static Tween ReadTween(JsonElement frame)
    {
        if (frame.Numbers("curve") is { Length: >= 4 } curve)
            return new Tween(curve.Length % 6 == 4 ? curve : curve[..4]);
        return frame.Field("tweenEasing")?.GetSingle() switch
        {
            null => Tween.Stepped,
            0 => default,
            < 0 and var e => Eased(-e, 1 / 3f, 0, 2 / 3f, 1 / 3f),
            <= 1 and var e => Eased(e, 1 / 3f, 2 / 3f, 2 / 3f, 1),
            var e => Eased(e.Value - 1, 1 / 6f, 0, 1 / 3f, 1 / 6f, 0.5f, 0.5f, 2 / 3f, 5 / 6f, 5 / 6f, 1)
        };
    }

    /// <summary>Quadratic easing written as cubic curves, mixed with a straight line by its strength.</summary>
    private static Tween Eased(float strength, params float[] curve)
    {
        for (var i = 0; i < curve.Length; i += 2)
            curve[i + 1] = curve[i] + (curve[i + 1] - curve[i]) * strength;
        return new Tween(curve);
    }

    private Vector4 ReadColor(JsonElement? color)
    {
        if (color is not { } c)
            return Vector4.One;
        if (c.Number("rO") != 0 || c.Number("gO") != 0 || c.Number("bO") != 0 || c.Number("aO") != 0)
            _data.LeftOut.Add("colour offsets");
        return new Vector4(c.Number("rM", 100), c.Number("gM", 100), c.Number("bM", 100), c.Number("aM", 100)) / 100;
    }

    private static (Vector2 Place, float Rotation, float Shear, Vector2 Scale) ReadTransform(JsonElement owner)
    {
        var t = owner.Field("transform") ?? default;
        var (skewX, skewY) = (t.Number("skX"), t.Number("skY"));
        return (t.Point() * new Vector2(1, -1), -skewY, skewY - skewX, new(t.Number("scX", 1), t.Number("scY", 1)));
    }

    private static float[] Numbers(JsonElement[] frames, string name, float otherwise = 0) =>
        Array.ConvertAll(frames, frame => frame.Number(name, otherwise));

    /// <summary>Angles made continuous, so that plain interpolation turns the way the keys ask for.</summary>
    private static float[] Unwound(JsonElement[] frames, string name)
    {
        var angles = Numbers(frames, name);
        for (var key = 1; key < angles.Length; key++)
        {
            var way = Angles.Short(angles[key] - angles[key - 1]);
            var turns = frames[key - 1].Integer("clockwise");
            if (turns > 0)
                way += (turns - (way >= 0 ? 1 : 0)) * 360;
            else if (turns < 0)
                way += (turns + (way <= 0 ? 1 : 0)) * 360;
            angles[key] = angles[key - 1] + way;
        }
        return angles;
    }

    private static Matrix3x2 Flipped(ReadOnlySpan<float> m) => new(m[0], -m[1], -m[2], m[3], m[4], -m[5]);
}
