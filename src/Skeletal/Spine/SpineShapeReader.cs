/*
 * Gathers the shapes that slots can show, keyed by skin, slot and attachment name, and finds their
 * pictures in the atlas. Read has to run for every skin before Link, which completes the linked
 * meshes that Read only put aside. Of then lays out one skin's shapes by slot and display number.
 * Display numbers and the places for values that animations change come from the shared
 * DataBuilder, so what is read here adds to the same data as the bones and slots.
 */
using System.Globalization;
using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>Reads what the slots can show in each skin.</summary>
/// <param name="deformed">Shapes of which an animation moves the points.</param>
internal sealed class SpineShapeReader(DataBuilder data, Atlas atlas, IEnumerable<(string Skin, int Slot, string Name)> deformed)
{
    private readonly HashSet<(string Skin, int Slot, string Name)> _deformed = [.. deformed];
    private readonly Dictionary<(string Skin, int Slot, string Name), Shape> _shapes = [];

    /// <summary>The geometry of each mesh, for linked meshes to use.</summary>
    private readonly Dictionary<(string Skin, int Slot, string Name), Shape> _forms = [];

    /// <summary>
    /// Filled by Read and worked off by Link. Until then, Find doesn't know these meshes.
    /// </summary>
    private readonly List<((string Skin, int Slot, string Name) Place, JsonElement Attachment)> _linked = [];
    /// <summary>
    /// Made by the first call of Of and kept, so shapes that are stored after that call won't
    /// appear in any skin.
    /// </summary>
    private ILookup<string, KeyValuePair<(string Skin, int Slot, string Name), Shape>>? _bySkin;

    public void Read(string skin, IEnumerable<JsonProperty> slots)
    {
        foreach (var slot in slots)
        {
            var index = data.Slot(slot.Name);
            foreach (var attachment in slot.Value.Entries())
            {
                var place = (skin, index, attachment.Name);
                // Called for its effect: the name gets a display number even if no shape comes of
                // it, as with a bounding box or a picture that the atlas lacks.
                data.DisplayOf(index, attachment.Name);
                if (attachment.Value.Text("type") == "linkedmesh")
                    _linked.Add((place, attachment.Value));
                else if (ReadShape(place, attachment.Value) is { } shape)
                    _shapes[place] = shape;
            }
        }
    }

    /// <summary>Gives linked meshes the geometry of their parents, which may come later in the file or belong to another skin.</summary>
    public void Link()
    {
        foreach (var (place, attachment) in _linked)
        {
            // The parent is sought in the same slot, and in the skin "default" if none is named.
            // Only attachments of type "mesh" are in _forms, so a mesh that follows another linked
            // one is refused as well.
            if (!_forms.TryGetValue((attachment.Text("skin") ?? "default", place.Slot, attachment.Text("parent") ?? ""), out var form))
                throw new InvalidDataException($"the mesh '{place.Name}' follows one that doesn't exist");
            // "deform" counts before "timelines", and without either the answer is true. The mesh
            // then shares its parent's place for offsets and moves along with it. Otherwise it
            // gets a place of its own, or -1 if no animation deforms it.
            var deform = attachment.Flag("deform", attachment.Flag("timelines", true)) ? form.Deform : DeformOf(place, form.Influences);
            if (ReadMesh(place.Name, attachment, form, deform) is { } shape)
                _shapes[place] = shape;
        }
    }

    public Shape? Find(string skin, int slot, string name) => _shapes.GetValueOrDefault((skin, slot, name));

    /// <summary>A skin's shapes by slot and display, once all are read.</summary>
    public Shape?[][] Of(string skin)
    {
        _bySkin ??= _shapes.ToLookup(entry => entry.Key.Skin);
        var shapes = data.EmptySkin();
        foreach (var ((_, slot, name), shape) in _bySkin[skin])
        {
            if (shapes[slot].Length == 0)
            {
                data.MakeRoom(data.Slots[slot].Displays.Count * 2);
                // The length is the slot's number of displays at this moment, so names have to be
                // registered before Of is called. In a slot with three displays, a skin that has
                // only the last gives [null, null, shape]. Slots without shapes keep their empty
                // array.
                shapes[slot] = new Shape?[data.Slots[slot].Displays.Count];
            }
            shapes[slot][data.DisplayOf(slot, name)] = shape;
        }
        return shapes;
    }

    private Shape? ReadShape((string Skin, int Slot, string Name) place, JsonElement attachment)
    {
        var bone = data.Slots[place.Slot].Bone;
        switch (attachment.Text("type") ?? "region")
        {
            case "region":
                return ReadPictures(place.Name, attachment, region =>
                {
                    // A size that the file leaves out is taken from the atlas, so it can only be
                    // worked out once the region is known.
                    var size = new Vector2(attachment.Number("width", region.FullWidth), attachment.Number("height", region.FullHeight));
                    var placement = Angles.Matrix(attachment.Number("x"), attachment.Number("y"), attachment.Number("rotation"),
                        attachment.Number("scaleX", 1), attachment.Number("scaleY", 1), 0, 0);
                    return Shape.Picture(place.Name, region, size, new(0.5f), placement, bone, SpineReader.Color(attachment.Text("color")));
                });
            case "mesh":
                // The number of texture points is also the number of vertices, which ReadVertices
                // needs to tell its two layouts apart.
                var uvs = attachment.Points("uvs");
                var (points, counts) = ReadVertices(attachment, uvs.Length, bone);
                // Triangle indices are stored in 16 bits. The checked cast makes an index below 0
                // or above 65535 throw instead of wrapping round to another vertex.
                var form = new Shape
                {
                    Name = place.Name, Uvs = uvs, Influences = points, Counts = counts, Deform = DeformOf(place, points),
                    Triangles = Array.ConvertAll(attachment.Numbers("triangles"), index => checked((ushort)index))
                }.Checked(data.Bones.Count);
                // Stored before the picture is looked for, so linked meshes can use this geometry
                // even if the atlas lacks the parent's own picture.
                _forms[place] = form;
                return ReadMesh(place.Name, attachment, form, form.Deform);
            case "clipping":
                // Without an end slot, clipping lasts through the last slot of the skeleton.
                var last = attachment.Text("end") is { } end ? data.Slot(end) : data.Slots.Count - 1;
                return ReadOutline(place, attachment, bone, clipsUntil: last, path: null);
            case "path":
                var path = new PathForm(attachment.Flag("closed"), attachment.Flag("constantSpeed", true));
                return ReadOutline(place, attachment, bone, clipsUntil: null, path);
            case "boundingbox" or "point":
                // Known types that give no shape. Unlike unknown ones, they aren't noted in
                // LeftOut.
                return null;
            case var type:
                data.LeftOut.Add($"attachment type {type}");
                return null;
        }
    }

    /// <summary>
    /// For a sequence the callback runs once for each picture, and all the resulting shapes share
    /// one geometry and one deform place.
    /// </summary>
    private Shape? ReadMesh(string name, JsonElement attachment, Shape form, int deform) => ReadPictures(name, attachment, region =>
    {
        data.MakeRoom(form.Uvs.Length * 2);
        return form.Showing(name, region, SpineReader.Color(attachment.Text("color")), deform);
    });

    private Shape ReadOutline((string, int, string Name) place, JsonElement attachment, int bone, int? clipsUntil, PathForm? path)
    {
        var (points, counts) = ReadVertices(attachment, attachment.Integer("vertexCount"), bone);
        return new Shape
        {
            Name = place.Name, Influences = points, Counts = counts, Deform = DeformOf(place, points), ClipsUntil = clipsUntil, Path = path
        }.Checked(data.Bones.Count);
    }

    /// <summary>One picture, or a sequence of numbered ones; none when the atlas lacks it.</summary>
    private Shape? ReadPictures(string key, JsonElement attachment, Func<AtlasRegion, Shape> show)
    {
        var path = attachment.Text("path") ?? attachment.Text("name") ?? key;
        if (attachment.Field("sequence") is not { } sequence)
            return FindRegion(path) is { } region ? show(region) : null;

        var pictures = new List<Shape>();
        // With path "run_", start 1, digits 2 and count 3, the pictures are "run_01", "run_02" and
        // "run_03". Clamping keeps the number format valid whatever the file says.
        var (start, digits) = (sequence.Integer("start", 1), Math.Clamp(sequence.Integer("digits"), 0, 10));
        for (var i = 0; i < sequence.Integer("count"); i++)
        {
            // One missing picture drops the whole sequence, so the numbering of those that remain
            // can't shift.
            if (FindRegion(path + (start + i).ToString($"D{digits}", CultureInfo.InvariantCulture)) is not { } region)
                return null;
            pictures.Add(show(region));
        }
        if (pictures is not [var first, ..])
            return null;
        // The first picture's shape stands for the sequence and is itself the first in its list.
        // The reserved value starts at the picture of the setup pose.
        first.Sequence = ([.. pictures], data.Reserve(sequence.Number("setup")));
        return first;
    }

    private AtlasRegion? FindRegion(string path)
    {
        var region = atlas.Find(path);
        if (region is null)
            data.LeftOut.Add($"picture {path}, which the atlas lacks");
        return region;
    }

    /// <summary>
    /// Reserves an x and a y for each influence, not for each vertex: two vertices with one and two
    /// bones have three influences and take six numbers. -1 means that no animation moves the
    /// points.
    /// </summary>
    private int DeformOf((string, int, string) place, Influence[] points) =>
        _deformed.Contains(place) ? data.Reserve(new float[points.Length * 2]) : -1;

    /// <summary>
    /// Either x and y of each vertex within the slot's bone, or for each vertex its number of bones, then index, x, y and weight for each.
    /// </summary>
    private static (Influence[], int[]?) ReadVertices(JsonElement attachment, int vertexCount, int bone)
    {
        var numbers = attachment.Numbers("vertices");
        // Four vertices in the plain layout are exactly 8 numbers, while four weighted ones with a
        // bone each take at least 20. The parity test is needed because 9 / 2 is 4 as well. Plain
        // points hang on the slot's bone with weight 1, and null counts tell that there is one
        // influence for each.
        if (numbers.Length / 2 == vertexCount && numbers.Length % 2 == 0)
            return (Array.ConvertAll(Json.Points(numbers), point => new Influence(bone, point, 1)), null);
        var influences = new List<Influence>(numbers.Length / 4);
        var counts = new List<int>();
        // The numbers 2, 0, 10, 0, 0.5, 3, 4, 5, 0.5 are one vertex: the count 2, then bone 0 at
        // (10, 0) and bone 3 at (4, 5), half each. The inner loop moves on by four numbers, which
        // leaves "at" on the next vertex's count.
        for (var at = 0; at < numbers.Length;)
        {
            counts.Add((int)numbers[at++]);
            for (var i = 0; i < counts[^1]; i++, at += 4)
                influences.Add(new((int)numbers[at], new(numbers[at + 1], numbers[at + 2]), numbers[at + 3]));
        }
        return counts.Count == vertexCount
            ? ([.. influences], [.. counts])
            : throw new InvalidDataException($"{vertexCount} vertices are announced, and {counts.Count} are there");
    }
}
