/*
 * Turns the keys of one armature's animations into timelines that write absolute pose values. Read
 * goes through the bone, slot, IK, mesh and draw order lists; a private iterator for each kind
 * yields timelines, and the local Add collects them with their pace. ReadKeys turns frame
 * durations into times and easing into tweens, and the resulting Keys build the channels. The
 * DataBuilder must already hold the bones, slots and constraints, and the two dictionaries must be
 * filled from the skins and IK list, since keys are resolved against them. Reading can still
 * enlarge the pose, as a slot may get its dark colour here.
 */
using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>A mesh with animated points, and for each influence the matrix that brings a vertex's offset into the bone's space.</summary>
internal sealed record DeformedMesh(Shape Shape, Matrix3x2[] Views);

/// <summary>Reads the animations of one armature, whose keys are relative to the setup pose.</summary>
/// <param name="meshes">Meshes whose points are animated, by slot and name.</param>
/// <param name="reaches">Where the pose has the numbers of each IK constraint.</param>
internal sealed class DragonBonesAnimationReader(
    DataBuilder data, float frameRate, Dictionary<(int Slot, string Mesh), DeformedMesh> meshes, Dictionary<string, int> reaches)
{
    public Animation Read(JsonElement animation)
    {
        // Durations and offsets count frames; dividing by the frame rate gives seconds.
        var duration = animation.Number("duration", 1) / frameRate;
        var timelines = new List<Timeline>();
        foreach (var bone in animation.Items("bone"))
            Add(bone, ReadBone(bone, data.Bone(bone.Text("name"))));
        foreach (var slot in animation.Items("slot"))
            Add(slot, ReadSlot(slot, data.Slot(slot.Text("name"))));
        foreach (var ik in animation.Items("ik"))
            Add(ik, ReadReach(ik));
        foreach (var ffd in animation.Items("ffd"))
            Add(ffd, ReadDeform(ffd));
        if (animation.Field("zOrder") is { } order)
            Add(order, ReadOrder(order));
        if (animation.Items("timeline").Any())
            data.LeftOut.Add("typed timelines");

        return new Animation(animation.Text("name") ?? "", duration, [.. timelines])
        {
            PlayTimes = animation.Integer("playTimes", 1),
            FadeIn = animation.Number("fadeInTime"),
            Speed = animation.Number("scale", 1),
            Cues = [.. animation.Items("slot").Select(ReadCues).OfType<Cues>()]
        };

        void Add(JsonElement timeline, IEnumerable<Timeline> read)
        {
            var (speed, offset) = (timeline.Number("scale", 1), timeline.Number("offset") / frameRate);
            // Null means that the timeline runs at the animation's own time. That also goes for an
            // animation without length, whatever its scale and offset.
            var pace = (speed, offset) == (1, 0) || duration <= 0 ? null : new Pace(speed, offset, duration);
            // The iterators do their reading during this loop, so errors in the keys surface here.
            foreach (var one in read)
            {
                one.Pace = pace;
                timelines.Add(one);
            }
        }
    }

    private IEnumerable<Timeline> ReadBone(JsonElement timeline, int bone)
    {
        // A bone may have whole transforms in "frame", separate lists for place, turn and size, or
        // both; each list found adds its own timelines.
        if (timeline.Items("frame").Any())
        {
            var keys = ReadKeys(timeline, "frame");
            // A key without a transform counts as neutral: no movement, no turn and a scale of 1.
            var frames = timeline.Items("frame").Select(frame => frame.Field("transform") ?? default).ToArray();
            // Both skews are unwound before their difference is taken, else the shear would jump
            // by 360 when just one of them passes the half turn.
            var skewX = Unwound(frames, "skX");
            var skewY = Unwound(frames, "skY");
            yield return Moved(keys, bone, BoneValue.X, Numbers(frames, "x"), 1);
            yield return Moved(keys, bone, BoneValue.Y, Numbers(frames, "y"), -1);
            yield return Moved(keys, bone, BoneValue.Rotation, skewY, -1);
            // x − y with sign −1 is skY − skX, the same shear that ArmatureReader gives the setup
            // pose.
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
            // Here the file gives the skew as a difference already, so nothing is subtracted.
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
        // The key is added to the setup value, with the sign mirroring y and angles. With a setup
        // y of 10, a key of 4 becomes 10 − 4 = 6.
        var place = DataBuilder.Place(bone, value);
        return new(place, keys.Channel(amounts, sign, data.At(place)));
    }

    private ValueTimeline Scaled(Keys keys, int bone, BoneValue value, float[] factors)
    {
        // Scale keys are factors of the setup value: 1.5 on a setup scale of 2 gives 3.
        var place = DataBuilder.Place(bone, value);
        return new(place, keys.Channel(factors, data.At(place)));
    }

    private IEnumerable<Timeline> ReadSlot(JsonElement timeline, int slot)
    {
        // A "frame" list carries both display and colour, so it is read here and again in the loop
        // below.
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
            var colors = Array.ConvertAll(frames, frame => ArmatureReader.ReadColor(frame.Field("color") ?? frame.Field("value")));
            // The colour's four numbers lie side by side in the pose, and each gets a channel with
            // the same keys.
            for (var i = 0; i < 4; i++)
                yield return new ValueTimeline(data.Slots[slot].Color + i, keys.Channel(Array.ConvertAll(colors, color => color.White[i])));
            // Without a dark colour in the slot or in these keys there is nothing to animate. If
            // the slot has one already, even keys that are all black are kept, since they must
            // replace it.
            if (data.Slots[slot].Dark < 0 && Array.TrueForAll(colors, color => color.Black == default))
                continue;
            // The first DarkOf call may reserve the place, with black as the setup; the next ones
            // return the same.
            for (var i = 0; i < 3; i++)
                yield return new ValueTimeline(data.DarkOf(slot) + i, keys.Channel(Array.ConvertAll(colors, color => color.Black[i])));
        }
    }

    private IEnumerable<Timeline> ReadReach(JsonElement ik)
    {
        // Keys for a constraint that the armature lacks are skipped.
        if (!reaches.TryGetValue(ik.Text("name") ?? "", out var place) || ik.Items("frame").ToArray() is not { Length: > 0 } frames)
            yield break;
        var keys = ReadKeys(ik, "frame");
        yield return new ValueTimeline(place, keys.Channel(Numbers(frames, "weight", 1)));
        // The bend side is a switch and has no meaningful values in between, so it changes in
        // steps while the weight is eased.
        yield return new ValueTimeline(place + (int)ReachValue.Side, keys.Steps(
            Array.ConvertAll(frames, frame => ReachConstraint.Switch(ArmatureReader.BendsPositively(frame)))));
    }

    private IEnumerable<Timeline> ReadOrder(JsonElement order)
    {
        // The numbers are pairs of slot and shift: 2, 1, 4, −2 moves slot 2 by 1 and slot 4 by −2.
        // Each key starts from the setup order, not from the key before.
        var orders = order.Items("frame").Select(frame => data.Order(
            frame.Numbers("zOrder").Chunk(2).Select(pair => ((int)pair[0], (int)pair[^1])))).ToArray();
        if (orders.Length > 0)
            yield return new OrderTimeline(orders, ReadKeys(order, "frame").Progress());
    }

    /// <summary>The animations that a slot's keys start in the character nested there.</summary>
    private Cues? ReadCues(JsonElement timeline)
    {
        var cues = new List<(float, string)>();
        foreach (var list in new[] { "frame", "displayFrame" })
        {
            // Each list counts from the start of the animation, so the time begins at 0 again.
            var start = 0f;
            foreach (var frame in timeline.Items(list))
            {
                if (ArmatureReader.ReadStart(frame, "actions", data) is { } animation)
                    cues.Add((start / frameRate, animation));
                start += Math.Max(frame.Number("duration", 1), 0);
            }
        }
        // Null for a slot that starts nothing; Read filters it out with OfType.
        return cues.Count == 0 ? null : new Cues(data.Slot(timeline.Text("name")), [.. cues]);
    }

    private IEnumerable<Timeline> ReadDeform(JsonElement ffd)
    {
        // No timeline if no skin that was read has this mesh in this slot.
        if (!ffd.Items("frame").Any() || !meshes.TryGetValue((data.Slot(ffd.Text("slot")), ffd.Text("name") ?? ""), out var mesh))
            yield break;
        var (shape, views) = mesh;
        var offsets = ffd.Items("frame").Select(frame =>
        {
            // A key lists only a run of the numbers; points outside it keep a movement of 0. The
            // offset counts numbers, not points: 4 starts at the x of the third vertex.
            var moves = new float[shape.VertexCount * 2];
            var given = frame.Numbers("vertices");
            var start = frame.Integer("offset");
            // Subtracting, unlike start + given.Length, can't overflow for a huge offset, and it
            // also catches a key longer than the whole mesh.
            if (start < 0 || start > moves.Length - given.Length)
                throw new InvalidDataException($"a movement of the mesh '{shape.Name}' has too many points");
            given.CopyTo(moves, start);

            // Counted before the array is made, as even a key that moves one point takes two
            // numbers for every influence.
            data.MakeRoom(shape.Influences.Length * 2);
            var seen = new float[shape.Influences.Length * 2];
            var next = 0;
            foreach (var (vertex, move) in Json.Points(moves, flip: -1).Index())
            {
                // A vertex's movement is written once for each bone that pulls on it, in that
                // bone's space. With counts 2 and 1, the first vertex fills numbers 0 to 3 and the
                // second 4 and 5. The order must match that of ReadMesh.
                for (var i = shape.Counts?[vertex] ?? 1; i > 0; i--, next++)
                    views[next].Linear(move).CopyTo(seen, next * 2);
            }
            return seen;
        }).ToArray();
        yield return new DeformTimeline(shape.Deform, offsets, ReadKeys(ffd, "frame").Progress());
    }

    private Keys ReadKeys(JsonElement timeline, string list)
    {
        var (times, tweens) = (new List<float>(), new List<Tween>());
        var start = 0f;
        foreach (var frame in timeline.Items(list))
        {
            // A key's time is the sum of the durations before it: 6, 0 and 12 frames at a rate of
            // 24 give 0, 0.25 and 0.25 seconds. Of two keys at one time, Channel.KeyAt picks the
            // later.
            times.Add(start / frameRate);
            tweens.Add(ReadTween(frame));
            // Negative durations count as 0, because Channel searches the times and needs them
            // ascending.
            start += Math.Max(frame.Number("duration", 1), 0);
        }
        return new Keys([.. times], [.. tweens]);
    }

    private static Tween ReadTween(JsonElement frame)
    {
        // An explicit curve goes before tweenEasing.
        if (Tween.OfShares(frame.Numbers("curve")) is { } curve)
            return curve;
        // No easing holds the value and 0 is a straight line. Below 0 the change starts slowly, up
        // to 1 it ends slowly, and above 1 it does both, as two curves that meet in the middle.
        // Strength is the distance from 0, or from 1 in the last case, so 1.5 is half strength.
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
        // A point with equal time and value lies on the straight line, so only the value is mixed:
        // at strength 0.5, (1/3, 0) becomes (1/3, 1/6).
        for (var i = 0; i < curve.Length; i += 2)
            curve[i + 1] = curve[i] + (curve[i + 1] - curve[i]) * strength;
        return new Tween(curve);
    }

    private static float[] Numbers(JsonElement[] frames, string name, float otherwise = 0) =>
        Array.ConvertAll(frames, frame => frame.Number(name, otherwise));

    /// <summary>Angles made continuous, so that plain interpolation turns the way the keys ask for.</summary>
    private static float[] Unwound(JsonElement[] frames, string name)
    {
        var angles = Numbers(frames, name);
        for (var key = 1; key < angles.Length; key++)
        {
            // The shorter way round from the key before, which is already unwound: 170 to −170 is
            // 20, and the angle becomes 190.
            var way = Angles.Short(angles[key] - angles[key - 1]);
            // The earlier key sets the direction and number of turns. From 50 to 10 the short way
            // is −40; clockwise 1 makes it 320. From 10 to 50 it stays 40 with 1, and becomes 400
            // with 2 and −320 with −1.
            var turns = frames[key - 1].Integer("clockwise");
            if (turns > 0)
                way += (turns - (way >= 0 ? 1 : 0)) * 360;
            else if (turns < 0)
                way += (turns + (way <= 0 ? 1 : 0)) * 360;
            angles[key] = angles[key - 1] + way;
        }
        return angles;
    }
}
