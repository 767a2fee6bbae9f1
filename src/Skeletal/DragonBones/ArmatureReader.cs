/*
 * Turns the JSON of one armature into a SkeletonData: bones, slots and IK constraints go into one
 * DataBuilder, then skins become shapes and animation keys become timelines. Read runs these steps
 * in a fixed order, because later ones look up by name or index what earlier ones added. On the
 * way, _deformed and _reaches collect the pose places that DragonBonesAnimationReader needs, and
 * that reader also uses the static helpers for actions, colours and bend direction. The file's y
 * axis points down and its angles run clockwise, so both are mirrored while reading. Unsupported
 * content is noted in LeftOut, while an unknown bone or slot name throws.
 */
using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>Reads one armature of a DragonBones skeleton file.</summary>
/// <param name="family">All armatures of the file, complete once the last one is read. Slots may show any of them.</param>
internal sealed class ArmatureReader(
    JsonElement armature, IReadOnlyList<Atlas> atlases, float fileRate, IReadOnlyList<SkeletonData> family)
{
    /// <summary>
    /// The lists that Read handles itself. Any other list that isn't empty is reported in LeftOut,
    /// so a list that gains support must be added here too.
    /// </summary>
    private static readonly string[] KnownLists = ["bone", "slot", "skin", "ik", "animation", "defaultActions"];

    private readonly DataBuilder _data = new();
    /// <summary>
    /// At least 1, because the animation reader divides frame counts by it to get seconds.
    /// </summary>
    private readonly float _frameRate = Math.Max(armature.Number("frameRate", fileRate), 1);

    /// <summary>
    /// Filled by ReadMesh and only for meshes that an animation moves. The first mesh of a slot and
    /// name stays, and the animation reader converts offsets with its matrices.
    /// </summary>
    private readonly Dictionary<(int Slot, string Mesh), DeformedMesh> _deformed = [];
    /// <summary>
    /// From the name of an IK constraint to the place of its first number in the pose. Of equal
    /// names the first one counts.
    /// </summary>
    private readonly Dictionary<string, int> _reaches = [];

    /// <summary>For each slot, the animation with which characters nested there start; null for their own default.</summary>
    private readonly List<string?> _starts = [];

    /// <summary>
    /// Meant for one call per reader, since the fields keep what was collected.
    /// </summary>
    public SkeletonData Read()
    {
        // Bones must be the first to reserve pose numbers: DataBuilder.Place computes a place as
        // bone * BoneValue.Count, so the third bone starts at 2 * BoneValue.Count. Anything
        // reserved earlier would shift them all.
        foreach (var bone in armature.Items("bone"))
            ReadBone(bone);
        foreach (var slot in armature.Items("slot"))
            ReadSlot(slot);
        foreach (var ik in armature.Items("ik"))
            ReadReach(ik);
        foreach (var field in armature.Entries())
        {
            if (field.Value is { ValueKind: JsonValueKind.Array } list && list.GetArrayLength() > 0 && !KnownLists.Contains(field.Name))
                _data.LeftOut.Add($"the list '{field.Name}'");
        }

        // Gathered before the skins, because ReadMesh reserves animated offsets just for the
        // meshes in this set.
        var deformed = armature.Items("animation").SelectMany(animation => animation.Items("ffd"))
            .Select(ffd => (_data.Slot(ffd.Text("slot")), ffd.Text("name") ?? "")).ToHashSet();
        // ToArray makes the skins be read here and not on first use; the animations below depend
        // on the _deformed entries that this leaves behind.
        var skins = armature.Items("skin").Select(skin => ReadSkin(skin, deformed)).ToArray();
        // Without a skin that is unnamed or called "default" the first one serves, and without
        // skins there is none.
        var defaultSkin = Array.Find(skins, skin => skin.Name is "" or "default") ?? skins.FirstOrDefault();
        // The file's displayIndex is stored unchanged as an index into these names, so each
        // display keeps its position, if need be with an empty name.
        foreach (var (slot, shapes) in _data.Slots.Zip(defaultSkin?.Shapes ?? []))
            slot.Displays.AddRange(shapes.Select(shape => shape?.Name ?? ""));

        // Of animations with equal names the first one stays.
        var animations = new Dictionary<string, Animation>();
        var reader = new DragonBonesAnimationReader(_data, _frameRate, _deformed, _reaches);
        foreach (var animation in armature.Items("animation").Select(reader.Read))
            animations.TryAdd(animation.Name, animation);

        // Comes after the animations, since reading them can still reserve pose numbers for dark
        // colours.
        return new SkeletonData(armature.Text("name") ?? "", _data)
        {
            Skins = skins, DefaultSkin = defaultSkin, Animations = animations, FirstAnimation = ReadStart(armature, "defaultActions", _data)
        };
    }

    /// <summary>
    /// The first animation that a list of actions starts: {"gotoAndPlay":"name"} or, in older files, ["gotoAndPlay","name"].
    /// </summary>
    public static string? ReadStart(JsonElement owner, string list, DataBuilder data)
    {
        // The loop goes on after a start is found, so that unsupported actions further down are
        // still noted.
        string? start = null;
        foreach (var action in owner.Items(list))
        {
            // ["gotoAndPlay","walk"] gives "walk". A pair with another verb, or without a second
            // entry, gives null and is noted below.
            var name = action is { ValueKind: JsonValueKind.Array } pair
                ? pair.GetArrayLength() > 1 && pair[0].ToString() == "gotoAndPlay" ? pair[1].GetString() : null
                : action.Text("gotoAndPlay");
            if (name is null)
                data.LeftOut.Add("actions other than gotoAndPlay");
            start ??= name;
        }
        return start;
    }

    private void ReadBone(JsonElement bone)
    {
        // Such a bone is still read like a plain one, so that children and slots can refer to it.
        if (bone.Text("type") is { } type and not "bone")
            _data.LeftOut.Add($"{type} bones");
        // Starts with everything inherited, and a flag removes its part only where the file says
        // false.
        var inherit = Inherit.All;
        if (!bone.Flag("inheritTranslation", true)) inherit &= ~Inherit.Translation;
        if (!bone.Flag("inheritRotation", true)) inherit &= ~Inherit.Rotation;
        if (!bone.Flag("inheritScale", true)) inherit &= ~Inherit.Scale;
        if (!bone.Flag("inheritReflection", true)) inherit &= ~Inherit.Reflection;

        // The parent must already have been read, else Bone throws. A parent's index is therefore
        // lower than its child's; −1 marks a root.
        var parent = bone.Text("parent") is { Length: > 0 } name ? _data.Bone(name) : -1;
        var t = ReadTransform(bone);
        // The values follow the order of BoneValue, because animations read them back by place to
        // make their relative keys absolute. One shear is 0, as rotation and the other shear
        // together express the file's two skews.
        _data.AddBone(new BoneData(bone.Text("name") ?? "", parent, bone.Number("length"), inherit),
            t.Place.X, t.Place.Y, t.Rotation, t.Scale.X, t.Scale.Y, 0, t.Shear);
    }

    private void ReadSlot(JsonElement slot)
    {
        var color = ReadColor(slot.Field("color"));
        _data.AddSlot(slot.Text("name") ?? "", _data.Bone(slot.Text("parent")), _data.Blend(slot.Text("blendMode")),
            color.White, slot.Integer("displayIndex"));
        // The slot just added is the last one. It gets a dark colour only if black changes, which
        // saves three pose numbers otherwise.
        if (color.Black != default)
            _data.DarkOf(_data.Slots.Count - 1, color.Black);
        // One entry for each slot, even if null, so that the list shares its indexes with the
        // slots.
        _starts.Add(ReadStart(slot, "actions", _data));
    }

    private void ReadReach(JsonElement ik)
    {
        var bone = _data.Bone(ik.Text("bone"));
        var parent = _data.Bones[bone].Parent;
        // A chain takes in the direct parent and no more, however large its number. A root, or a
        // chain of 0, gives a constraint on the bone alone.
        int[] bones = ik.Integer("chain") > 0 && parent >= 0 ? [parent, bone] : [bone];
        var place = ReachConstraint.Reserve(_data, ik.Number("weight", 1), BendsPositively(ik));
        _data.Constraints.Add(new ReachConstraint(bones, _data.Bone(ik.Text("target")), place));
        _reaches.TryAdd(ik.Text("name") ?? "", place);
    }

    /// <summary>Reversed, because the file counts angles clockwise.</summary>
    public static bool BendsPositively(JsonElement ik) => !ik.Flag("bendPositive", true);

    private Skin ReadSkin(JsonElement skin, HashSet<(int, string)> deformed)
    {
        var shapes = _data.EmptySkin();
        // Covers the displays of the whole skin, because a mesh may share the geometry of one in
        // another slot.
        var meshes = skin.Items("slot").SelectMany(slot => slot.Items("display")).ToLookup(display => display.Text("name") ?? "");
        foreach (var slot in skin.Items("slot"))
        {
            var index = _data.Slot(slot.Text("name"));
            shapes[index] = [.. slot.Items("display").Select(display => ReadDisplay(display, index, meshes, deformed))];
        }
        return new Skin(skin.Text("name") ?? "", shapes);
    }

    /// <summary>
    /// Gives a shape for each display, an empty one where nothing can be drawn, since dropping it
    /// would shift the indexes of those after it.
    /// </summary>
    private Shape? ReadDisplay(JsonElement display, int slot, ILookup<string, JsonElement> meshes, HashSet<(int, string)> deformed)
    {
        var name = display.Text("name") ?? "";
        var type = display.Text("type") ?? "image";
        var bone = _data.Slots[slot].Bone;
        var t = ReadTransform(display);
        var placement = Angles.Matrix(t.Place.X, t.Place.Y, t.Rotation, t.Scale.X, t.Scale.Y, 0, t.Shear);
        if (type == "armature")
        {
            // The display's own action goes before the slot's. The family list is handed on
            // without a search, because armatures read later aren't in it yet.
            var starts = ReadStart(display, "actions", _data) ?? _starts[slot];
            return new Shape { Name = name, Influences = [], Inner = new(family, display.Text("path") ?? name, placement, bone, starts) };
        }
        if (type is not ("image" or "mesh"))
        {
            // Bounding boxes are left out without a note; other unknown types get one.
            if (type != "boundingBox")
                _data.LeftOut.Add($"display type {type}");
            return Shape.Nothing(name);
        }

        // The first atlas that has the picture wins, and a path goes before the display's name.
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
        // Several displays can bear the shared name, perhaps this one too, so the first that has
        // vertices itself is taken.
        var geometry = string.IsNullOrEmpty(shared)
            ? display
            : meshes[shared].FirstOrDefault(mesh => mesh.Field("vertices") is not null);
        // Decides whose movement the mesh follows. A "hat" that shares "cap" moves with the keys
        // for "cap" in its own slot, unless inheritFFD is false; then it listens to "hat".
        return ReadMesh(name, geometry, region, placement, slot,
            deforms: string.IsNullOrEmpty(shared) ? name : display.Flag("inheritFFD", true) ? shared : name, deformed);
    }

    private Shape ReadMesh(
        string name, JsonElement mesh, AtlasRegion region, Matrix3x2 placement, int slot, string deforms, HashSet<(int, string)> deformed)
    {
        var vertices = mesh.Points("vertices", flip: -1);
        // Displays may share one mesh, which is read for each; a vertex takes as much as some 20 numbers.
        _data.MakeRoom(vertices.Length * 20);
        var weights = mesh.Numbers("weights");
        var influences = new List<Influence>();
        var views = new List<Matrix3x2>();
        int[]? counts = null;
        if (weights.Length == 0)
        {
            // Without weights, each vertex hangs fully on the slot's bone. The counts stay null,
            // which stands for one influence per vertex.
            influences.AddRange(vertices.Select(vertex => new Influence(_data.Slots[slot].Bone, Vector2.Transform(vertex, placement), 1)));
            views.AddRange(vertices.Select(_ => placement));
        }
        else
        {
            // Weights are a flat run: for each vertex a count, then pairs of bone and weight. 2,
            // 0, 0.75, 3, 0.25 is one vertex pulled by bone 0 with 0.75 and bone 3 with 0.25.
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
                    // Views run parallel to the influences; ReadDeform relies on the shared order.
                    views.Add(view);
                }
            }
        }

        var moves = deformed.Contains((slot, deforms));
        // The same mesh may occur in several skins. With an equal number of influences it uses the
        // offsets already reserved, so that one timeline moves them all.
        var known = moves && _deformed.TryGetValue((slot, deforms), out var source) && source.Views.Length == views.Count
            ? source.Shape.Deform
            : -1;
        // A Deform of −1 means that no animation moves the points. Otherwise it is the place of an
        // x and a y for each influence, at first 0. A triangle index above 65535 throws instead of
        // wrapping.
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
            _deformed.TryAdd((slot, deforms), new DeformedMesh(shape, [.. views]));
        return shape;
    }

    /// <summary>For each bone that pulls on a mesh: from mesh space to the bone's own.</summary>
    private static Dictionary<int, Matrix3x2> ReadBinds(JsonElement mesh)
    {
        var slotPose = mesh.Numbers("slotPose") is { Length: 6 } pose ? Flipped(pose) : Matrix3x2.Identity;
        var binds = new Dictionary<int, Matrix3x2>();
        // Seven numbers a bone: its index, then its matrix in the bind pose. An incomplete group,
        // or a matrix without an inverse, throws.
        foreach (var bind in mesh.Numbers("bonePose").Chunk(7))
        {
            if (bind.Length < 7 || !Matrix3x2.Invert(Flipped(bind.AsSpan(1)), out var toBone))
                throw new InvalidDataException("a mesh has a broken bind pose");
            // With row vectors the left matrix applies first: out of mesh space by the slot's
            // pose, then into the bone.
            binds[(int)bind[0]] = slotPose * toBone;
        }
        return binds;
    }

    /// <summary>What white and black become: colours are multiplied by a share, then moved by an offset.</summary>
    public static (Vector4 White, Vector3 Black) ReadColor(JsonElement? color)
    {
        if (color is not { } c)
            return (Vector4.One, default);
        // Shares are in percent and offsets in steps of 255. With rM 50 and rO 51, white's red
        // becomes 0.5 + 0.2 = 0.7 and black's red 0.2.
        var factor = new Vector4(c.Number("rM", 100), c.Number("gM", 100), c.Number("bM", 100), c.Number("aM", 100)) / 100;
        var offset = new Vector4(c.Number("rO"), c.Number("gO"), c.Number("bO"), c.Number("aO")) / 255;
        // No offset for the alpha of transparent pixels, else the whole rectangle around a picture would show.
        return (factor + offset, offset.AsVector3());
    }

    private static (Vector2 Place, float Rotation, float Shear, Vector2 Scale) ReadTransform(JsonElement owner)
    {
        var t = owner.Field("transform") ?? default;
        var (skewX, skewY) = (t.Number("skX"), t.Number("skY"));
        // Rotation comes from skY, and the shear is what skX differs by: skX 30 and skY 10 give
        // rotation −10 and shear −20. Equal skews are a plain rotation.
        return (t.Point() * new Vector2(1, -1), -skewY, skewY - skewX, new(t.Number("scX", 1), t.Number("scY", 1)));
    }

    /// <summary>
    /// Mirrors y on both sides of the matrix, so entries that link x with y change sign, as does
    /// the y of the translation.
    /// </summary>
    private static Matrix3x2 Flipped(ReadOnlySpan<float> m) => new(m[0], -m[1], -m[2], m[3], m[4], -m[5]);
}
