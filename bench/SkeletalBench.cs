/*
 * Times the two costs of skeletal animation: posing and meshing a crowd on each frame, and reading
 * a large skeleton from text. Write builds the skeleton as JSON, with Mesh and Movement supplying
 * its attachments and keys, and SpineReader turns it into data that all the characters share. Each
 * character has its own player, skeleton and mesh, which keep their state between frames.
 */
using System.Text.Json.Nodes;
using Storvane.Skeletal;

namespace Storvane.Bench;

/// <summary>
/// 20 characters of 60 bones and 40 slots, half of them weighted meshes, moving all at once; and reading a skeleton of 1 MB.
/// </summary>
internal static class SkeletalBench
{
    private const int Characters = 20, Bones = 60, Slots = 40, Columns = 5, Rows = 6;

    public static void Run()
    {
        var atlas = SpineAtlasReader.Read("page.png\nsize: 1024, 1024\npart\nbounds: 0, 0, 200, 200\n");
        var data = SpineReader.Read(Write(animations: 1), atlas);
        var characters = Enumerable.Range(0, Characters).Select(i =>
        {
            var player = new AnimationPlayer();
            // Starts are 0.1 s apart, from 0 to 1.9 s, within the 2 s that the keys cover, so the
            // characters aren't all on the same key.
            player.Start(0, data.FindAnimation("move0")!, playTimes: 0).Time = i * 0.1f;
            return (Player: player, Skeleton: new Skeleton(data), Mesh: new SkeletonMesh());
        }).ToArray();

        Measure.Milliseconds($"{Characters} characters of {Bones} bones and {Slots} slots", () =>
        {
            foreach (var (player, skeleton, mesh) in characters)
            {
                // Each step needs the result of the one before: the time, then the bones' local
                // pose, then their world transforms, then the vertices.
                player.Advance(1 / 30f);
                player.Apply(skeleton);
                skeleton.UpdateWorld();
                mesh.Build(skeleton);
            }
        });
        Console.WriteLine($"meshes a character: {characters[0].Mesh.Runs.Length}");

        var animations = 1;
        // Rebuilds the whole text with one more animation until it is long enough, outside the
        // measured time. The text is plain ASCII, so its length in characters is also its size in
        // bytes.
        while (Write(animations).Length < 1_000_000)
            animations++;
        var text = Write(animations);
        Measure.Milliseconds($"reading {text.Length / 1e6:0.0} MB", () => SpineReader.Read(text, atlas));
    }

    private static string Write(int animations)
    {
        var bones = new JsonArray();
        var (slots, attachments) = (new JsonArray(), new JsonObject());
        bones.Add(new JsonObject { ["name"] = "b0" });
        // Makes a binary tree: b1 and b2 hang on b0, b5 on b2. A parent's number is lower than its
        // child's, so it is written first.
        for (var i = 1; i < Bones; i++)
            bones.Add(new JsonObject { ["name"] = $"b{i}", ["parent"] = $"b{(i - 1) / 2}", ["x"] = 20, ["rotation"] = 7 });
        for (var i = 0; i < Slots; i++)
        {
            // Slot i sits on bone i, and a mesh also uses bone i + 1, so Slots must stay below
            // Bones.
            slots.Add(new JsonObject { ["name"] = $"s{i}", ["bone"] = $"b{i}", ["attachment"] = "part" });
            attachments[$"s{i}"] = new JsonObject { ["part"] = i % 2 == 0 ? new JsonObject { ["width"] = 50, ["height"] = 50 } : Mesh(i) };
        }
        var all = new JsonObject();
        for (var i = 0; i < animations; i++)
            all[$"move{i}"] = new JsonObject { ["bones"] = Movement() };
        return new JsonObject
        {
            ["bones"] = bones, ["slots"] = slots, ["animations"] = all,
            ["skins"] = new JsonArray(new JsonObject { ["name"] = "default", ["attachments"] = attachments })
        }.ToJsonString();
    }

    /// <summary>A mesh in which each point follows two bones.</summary>
    private static JsonObject Mesh(int bone)
    {
        var (uvs, vertices, triangles) = (new JsonArray(), new JsonArray(), new JsonArray());
        for (var i = 0; i < Columns * Rows; i++)
        {
            var (x, y) = (i % Columns, i / Columns);
            foreach (var share in new[] { x / (Columns - 1f), y / (Rows - 1f) })
                uvs.Add(share);
            // A weighted point: the number of bones, then bone, x, y and weight for each. Point 7,
            // in column 2 and row 1, gives 20, 10 at 0.6 and 0, 10 at 0.4; the weights add up to
            // 1. The list is longer than the uvs, which is how the format tells weighted points
            // from plain ones.
            foreach (var number in new float[] { 2, bone, x * 10, y * 10, 0.6f, bone + 1, x * 10 - 20, y * 10, 0.4f })
                vertices.Add(number);
            if (x == Columns - 1 || y == Rows - 1)
                continue;
            // Two triangles for the cell to the right of and below point i: for point 0 they are
            // 0, 1, 5 and 1, 6, 5.
            foreach (var corner in new[] { i, i + 1, i + Columns, i + 1, i + Columns + 1, i + Columns })
                triangles.Add(corner);
        }
        return new JsonObject { ["type"] = "mesh", ["path"] = "part", ["uvs"] = uvs, ["vertices"] = vertices, ["triangles"] = triangles };
    }

    private static JsonObject Movement()
    {
        var bones = new JsonObject();
        for (var i = 0; i < Bones; i++)
        {
            var (turns, places) = (new JsonArray(), new JsonArray());
            for (var key = 0; key <= 4; key++)
            {
                var (time, value) = (key * 0.5f, key % 2 * 12f);
                // Two control points in absolute time and value. The next key's value is 12 -
                // value, so the curve leaves and arrives level: the key at 0.5 has 0.7, 12 and
                // 0.8, 0.
                JsonNode[] curve = [time + 0.2f, value, time + 0.3f, 12 - value];
                turns.Add(new JsonObject { ["time"] = time, ["value"] = value, ["curve"] = new JsonArray(curve) });
                // Four numbers for x, then four for y, which stays 0. The nodes are made anew
                // because a JsonNode can have only one parent.
                JsonNode[] both = [time + 0.2f, value, time + 0.3f, 12 - value, time + 0.2f, 0, time + 0.3f, 0];
                places.Add(new JsonObject { ["time"] = time, ["x"] = value, ["curve"] = new JsonArray(both) });
            }
            bones[$"b{i}"] = new JsonObject { ["rotate"] = turns, ["translate"] = places };
        }
        return bones;
    }
}
