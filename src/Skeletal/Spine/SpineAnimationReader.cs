/*
 * Turns the JSON of an animation into timelines for the pose. Read goes through the sections for
 * bones, slots, constraints, shapes and draw order, finds what an entry moves, and hands its keys
 * to the method for that sort of thing. ReadKeys pairs the frames with their times and curves, and
 * from this KeyList come the channels, one for each number that moves. Shapes and constraints must
 * have been read before, because they tell where the moved numbers lie. Timeline kinds that no
 * method knows are noted in LeftOut and yield nothing.
 */
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>Reads the animations of a Spine skeleton, after everything that they can move.</summary>
/// <param name="oldest">Before version 3.8: curves given as lists are shares of the way from key to key, not times and values.</param>
internal sealed class SpineAnimationReader(DataBuilder data, SpineShapeReader shapes, SpineConstraintReader constraints, bool oldest)
{
    /// <summary>
    /// On/off fields of an ik key, each with its offset from the constraint's place in the pose.
    /// </summary>
    private static readonly (ReachValue, string)[] ReachSwitches =
        [(ReachValue.Side, "bendPositive"), (ReachValue.Stretch, "stretch"), (ReachValue.Compress, "compress")];

    /// <summary>The shapes of which an animation moves the points.</summary>
    public static IEnumerable<(string Skin, int Slot, string Name)> Deformed(JsonElement animation, DataBuilder data) =>
        ShapeTimelines(animation, data).Where(timeline => timeline.Kind == "deform")
            .Select(timeline => (timeline.Skin, timeline.Slot, timeline.Name));

    public Animation Read(string name, JsonElement animation)
    {
        var timelines = new List<Timeline>();
        foreach (var bone in animation.Entries("bones"))
            timelines.AddRange(Read(bone.Value, data.Bone(bone.Name), ReadBone));
        foreach (var slot in animation.Entries("slots"))
            timelines.AddRange(Read(slot.Value, data.Slot(slot.Name), ReadSlot));
        foreach (var ik in animation.Entries("ik"))
        {
            // Keys for a constraint that was left out have no place in the pose and are passed
            // over.
            if (constraints.PlaceOf("ik", ik.Name) is { } place && ReadKeys(ik.Value) is { } keys)
                timelines.AddRange(ReadReach(place, keys));
        }
        foreach (var follow in animation.Entries("transform"))
        {
            // A transform constraint has all six mixes; a path constraint, further down, has the
            // first three.
            if (constraints.PlaceOf("transform", follow.Name) is { } place && ReadKeys(follow.Value) is { } keys)
                timelines.AddRange(ReadMixes(place, 6, keys));
        }
        foreach (var path in animation.Entries("path"))
        {
            if (constraints.PlaceOf("path", path.Name) is { } place)
                timelines.AddRange(Read(path.Value, place, ReadPath));
        }
        foreach (var (skin, slot, shape, kind, list) in ShapeTimelines(animation, data))
        {
            // Keys for a shape that can't be found are passed over, as are empty lists.
            if (shapes.Find(skin, slot, shape) is { } found && ReadKeys(list) is { } keys)
                timelines.AddRange(ReadShape(found, kind, keys));
        }
        if ((animation.Field("drawOrder") ?? animation.Field("draworder")) is { } order && ReadKeys(order) is { } orderKeys)
            timelines.Add(new OrderTimeline(
                orderKeys.Convert(frame => data.Order(
                    frame.Items("offsets").Select(moved => (data.Slot(moved.Text("slot")), moved.Integer("offset"))))),
                orderKeys.Keys.Progress()));
        // Events do nothing here, but the last one often marks the end.
        var ends = timelines.Select(timeline => timeline.End).Concat(animation.Items("events").Select(key => key.Number("time")));
        // The length is the latest end or event time. DefaultIfEmpty makes it 0 when there are
        // neither, where Max alone would throw.
        return new Animation(name, ends.DefaultIfEmpty().Max(), [.. timelines]);
    }

    /// <summary>All timelines of one thing that is moved.</summary>
    private IEnumerable<Timeline> Read(JsonElement owner, int place, Func<int, string, KeyList, IEnumerable<Timeline>> read) =>
        owner.Entries().SelectMany(timeline => ReadKeys(timeline.Value) is { } keys ? read(place, timeline.Name, keys) : []);

    /// <summary>
    /// File numbers are relative to the setup pose, while timelines hold final ones, so the setup
    /// value is worked into the channel here: added for rotation, position and shear, multiplied
    /// for scale.
    /// </summary>
    private IEnumerable<Timeline> ReadBone(int bone, string kind, KeyList keys)
    {
        // A missing field counts as 0 and so gives the setup value. With a setup x of 10, a key of
        // 5 becomes 15. The component tells which of a key's numbers is meant, 0 for x and 1 for
        // y.
        ValueTimeline Moved(BoneValue value, string field, int component = 0)
        {
            var place = DataBuilder.Place(bone, value);
            return new(place, keys.Channel(field, 0, 1, data.At(place), component));
        }

        // Here the setup value is the factor, and a missing field counts as 1: a setup scale of 2
        // and a key of 1.5 give 3.
        ValueTimeline Scaled(BoneValue value, string field, int component = 0)
        {
            var place = DataBuilder.Place(bone, value);
            return new(place, keys.Channel(field, 1, data.At(place), 0, component));
        }

        switch (kind)
        {
            case "rotate" when keys.Has("angle"):
                // The older form turns the short way, the newer one goes through the numbers as they are.
                var angles = keys.Numbers("angle");
                // Each angle is measured from the corrected one before it, so that turns add up:
                // 170, −170, −150 become 170, 190, 210. The loop must therefore run forwards and
                // change the array in place.
                for (var key = 1; key < angles.Length; key++)
                    angles[key] = angles[key - 1] + Angles.Short(angles[key] - angles[key - 1]);
                var place = DataBuilder.Place(bone, BoneValue.Rotation);
                // Takes the corrected angles straight to Keys; the channel method of KeyList would
                // read the raw ones from the frames again.
                return [new ValueTimeline(place, keys.Keys.Channel(angles, 1, data.At(place)))];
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
            // The inherit mode is a choice and not a number, so it gets a timeline of its own kind
            // instead of a channel.
            case "inherit":
                var inherits = keys.Convert(frame => SpineReader.ReadInherit(frame.Text("inherit"), data));
                return [new InheritTimeline(bone, inherits, keys.Keys.Progress())];
            default: return LeaveOut(kind);
        }
    }

    private IEnumerable<Timeline> ReadSlot(int slot, string kind, KeyList keys)
    {
        // Place of the red; green, blue and alpha follow it, which is why alpha alone is written
        // at color + 3.
        var color = data.Slots[slot].Color;

        // Splits one colour text per key into a timeline for each number. The argument first is
        // the component at which this colour begins within the key, and otherwise stands in for a
        // missing text.
        IEnumerable<Timeline> Colors(int place, string field, int components, int first = 0, string? otherwise = null)
        {
            var colors = keys.Convert(frame => SpineReader.Color(frame.Text(field) ?? otherwise));
            return Enumerable.Range(0, components).Select(i =>
                new ValueTimeline(place + i, keys.Keys.Channel(Array.ConvertAll(colors, value => value[i]), component: first + i)));
        }

        // The dark colour's components follow those of the light one: with four light numbers they
        // are 4 to 6, with three they are 3 to 5. The dark one has no alpha, hence the fixed 3.
        IEnumerable<Timeline> TwoColors(int components) =>
            [.. Colors(color, "light", components), .. Colors(data.DarkOf(slot), "dark", 3, components, "000000")];

        switch (kind)
        {
            case "attachment":
                // A key without a name gives −1, an index for which Skin.Find returns null, so the
                // slot shows nothing from there on.
                var displays = keys.Convert(frame => frame.Text("name") is { } shown ? data.DisplayOf(slot, shown) : -1);
                return [new DisplayTimeline(slot, displays, keys.Keys.Progress())];
            case "color" or "rgba": return Colors(color, "color", 4);
            case "rgb": return Colors(color, "color", 3);
            case "alpha": return [new ValueTimeline(color + 3, keys.Channel("value"))];
            case "twoColor" or "rgba2": return TwoColors(4);
            case "rgb2": return TwoColors(3);
            default: return LeaveOut(kind);
        }
    }

    /// <summary>
    /// Mix and softness run along curves, as components 0 and 1. The switches can't be blended and
    /// go through Steps. Where a key lacks them, bendPositive counts as true, stretch and compress
    /// as false.
    /// </summary>
    private static IEnumerable<Timeline> ReadReach(int place, KeyList keys) =>
    [
        new ValueTimeline(place + (int)ReachValue.Mix, keys.Channel("mix", 1)),
        new ValueTimeline(place + (int)ReachValue.Softness, keys.Channel("softness", component: 1)),
        .. ReachSwitches.Select(value => new ValueTimeline(place + (int)value.Item1, keys.Keys.Steps(
            keys.Convert(frame => ReachConstraint.Switch(frame.Flag(value.Item2, otherwise: value.Item1 == ReachValue.Side))))))
    ];

    /// <summary>
    /// Each key is read as all six mixes, of which the first count are used; they must lie side by
    /// side in the pose in the order that Mixes returns. A key with just mixX 0.5 gives 0.5 for x
    /// and y and 1 for the others.
    /// </summary>
    private static IEnumerable<Timeline> ReadMixes(int place, int count, KeyList keys)
    {
        var mixes = keys.Convert(SpineConstraintReader.Mixes);
        return Enumerable.Range(0, count).Select(i =>
            new ValueTimeline(place + i, keys.Keys.Channel(Array.ConvertAll(mixes, mix => mix[i]), component: i)));
    }

    /// <summary>
    /// Newer files call the number "value", older ones by the kind's own name. One key that has
    /// "value" decides for the whole timeline, since others may leave it out.
    /// </summary>
    private IEnumerable<Timeline> ReadPath(int place, string kind, KeyList keys) => kind switch
    {
        "position" => [new ValueTimeline(place + (int)PathValue.Position, keys.Channel(keys.Has("value") ? "value" : "position"))],
        "spacing" => [new ValueTimeline(place + (int)PathValue.Spacing, keys.Channel(keys.Has("value") ? "value" : "spacing"))],
        "mix" => ReadMixes(place + (int)PathValue.MixRotate, 3, keys),
        _ => LeaveOut(kind)
    };

    private IEnumerable<Timeline> ReadShape(Shape shape, string kind, KeyList keys)
    {
        switch (kind)
        {
            // A key holds one run of numbers that begins at its offset; what lies outside stays 0.
            // Every influence has two numbers, so offset 4 with two numbers moves the third
            // influence. A run that reaches past the end throws.
            case "deform" when shape.Deform >= 0:
                return [new DeformTimeline(shape.Deform, keys.Convert(frame =>
                {
                    // Asked for each key, because each gets an array of full length however few
                    // numbers the file gives.
                    data.MakeRoom(shape.Influences.Length * 2);
                    var moves = new float[shape.Influences.Length * 2];
                    frame.Numbers("vertices").CopyTo(moves.AsSpan(frame.Integer("offset")));
                    return moves;
                }), keys.Keys.Progress())];
            case "sequence" when shape.Sequence is { } sequence:
                // Shared by all calls of the converter below, which therefore relies on Convert
                // going through the keys in file order. It is 0 until a key sets it.
                var delay = 0f;
                return [new SequenceTimeline(sequence.Shown, sequence.Pictures.Length, keys.Convert(frame =>
                {
                    var play = frame.Text("mode") ?? "hold";
                    // The direction is a suffix of the mode: "loopReverse" becomes "loop" played
                    // backwards. A missing mode is "hold".
                    var backwards = play.EndsWith("Reverse", StringComparison.Ordinal);
                    // A key without a delay keeps the last one's.
                    delay = frame.Number("delay", delay);
                    // Negative indices are raised to 0.
                    return new SequenceKey(
                        data.Choice<SequencePlay>("sequence mode", backwards ? play[..^"Reverse".Length] : play),
                        backwards, Math.Max(frame.Integer("index"), 0), delay);
                }), keys.Keys.Progress())];
            // Reached by known kinds whose shape has no room for moves or no sequence. They yield
            // nothing and, unlike unknown kinds, aren't noted as left out.
            case "deform" or "sequence": return [];
            default: return LeaveOut(kind);
        }
    }

    /// <summary>
    /// Returns an empty list so that a switch can end with it and the rest of the animation is
    /// still read.
    /// </summary>
    private Timeline[] LeaveOut(string kind)
    {
        data.LeftOut.Add($"{kind} timelines");
        return [];
    }

    /// <summary>Newer files have several kinds for each shape, older ones only what moves its points.</summary>
    private static IEnumerable<(string Skin, int Slot, string Name, string Kind, JsonElement Keys)> ShapeTimelines(
        JsonElement animation, DataBuilder data) =>
        from form in new[] { "deform", "attachments" }
        from skin in animation.Entries(form)
        from slot in skin.Value.Entries()
        from shape in slot.Value.Entries()
        from timeline in form == "deform" ? [("deform", shape.Value)] : shape.Value.Entries().Select(kind => (kind.Name, kind.Value))
        select (skin.Name, data.Slot(slot.Name), shape.Name, timeline.Item1, timeline.Item2);

    /// <summary>Null for an empty timeline.</summary>
    private KeyList? ReadKeys(JsonElement list)
    {
        // Anything that isn't a list is treated like an empty one. A KeyList thus has at least one
        // frame.
        if (list.ValueKind != JsonValueKind.Array || list.GetArrayLength() == 0)
            return null;
        JsonElement[] frames = [.. list.EnumerateArray()];
        // Frames, times and curves share their indices, so values converted from the frames fit
        // the keys without further matching.
        return new KeyList(frames, new Keys(
            Array.ConvertAll(frames, frame => frame.Number("time")), Array.ConvertAll(frames, ReadTween)));
    }

    /// <summary>
    /// The form of "curve" decides: none is the default, any text is stepped, a single number is
    /// the first of four whose others stand in c2 to c4, with 1 for a missing c3 or c4. Lists are
    /// read as shares or as times and values, depending on the file's age.
    /// </summary>
    private Tween ReadTween(JsonElement frame) => frame.Field("curve") switch
    {
        null => default,
        { ValueKind: JsonValueKind.String } => Tween.Stepped,
        { ValueKind: JsonValueKind.Number } first =>
            new Tween([first.GetSingle(), frame.Number("c2"), frame.Number("c3", 1), frame.Number("c4", 1)]),
        _ when oldest => Tween.OfShares(frame.Numbers("curve")) ?? default,
        _ => new Tween(frame.Numbers("curve"), Absolute: true)
    };

    /// <summary>The keys of a timeline as the file has them, with their times and curves.</summary>
    private sealed record KeyList(JsonElement[] Frames, Keys Keys)
    {
        /// <summary>
        /// One key with the field is enough, as files may omit it from others.
        /// </summary>
        public bool Has(string field) => Array.Exists(Frames, frame => frame.Field(field) is not null);

        public T[] Convert<T>(Converter<JsonElement, T> read) => Array.ConvertAll(Frames, read);

        public float[] Numbers(string field, float otherwise = 0) => Convert(frame => frame.Number(field, otherwise));

        /// <summary>A channel of one field · factor + offset.</summary>
        public Channel Channel(string field, float otherwise = 0, float factor = 1, float offset = 0, int component = 0) =>
            Keys.Channel(Numbers(field, otherwise), factor, offset, component);
    }
}
