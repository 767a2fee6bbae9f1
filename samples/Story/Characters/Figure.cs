using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>A bone: its place in the drawing and what it hangs on.</summary>
internal sealed record Joint(string Name, string? Parent, SKPoint Place);

/// <summary>
/// A character being drawn: joints, parts from back to front, and motions. Everything is given in pixels of one drawing, y down;
/// <see cref="Ground"/> is the point that stands on the bottom of the canvas.
/// </summary>
internal sealed class Figure(string name, int width, int height, SKPoint ground)
{
    public string Name => name;
    public int Width => width;
    public int Height => height;
    public SKPoint Ground => ground;

    /// <summary>
    /// When they blink in each <see cref="Acting.BlinkRound"/>, in the steps in which morphs are sampled: everybody at moments of their own.
    /// As a blink also turns on these steps, it needs few keys. Each key has all points of a lid, and they fill much of a figure's file.
    /// </summary>
    public int[] Blinks { get; init; } = [51, 131, 237, 312, 323];

    public List<Joint> Joints { get; } = [new("root", null, ground)];
    public List<Part> Parts { get; } = [];
    public List<Motion> Motions { get; } = [];

    /// <summary>Slots that show nothing until a motion says so.</summary>
    public HashSet<string> Hidden { get; } = [];

    /// <summary>Names of the places that show parts, from back to front.</summary>
    public IReadOnlyList<string> Slots => [.. Parts.Select(part => part.Slot).Distinct()];

    public IEnumerable<string?> Outfits => Parts.Select(part => part.Outfit).Distinct();

    public Joint this[string joint] =>
        Joints.Find(other => other.Name == joint) ?? throw new KeyNotFoundException($"{name} has no joint '{joint}'");

    public int IndexOf(string joint) => Joints.IndexOf(this[joint]);

    public void Joint(string joint, string parent, float x, float y) => Joints.Add(new(joint, this[parent].Name, new(x, y)));

    /// <summary>Adds a part; the first of a slot is what the slot shows at first.</summary>
    public Part Part(string slot, string joint, Action<Sheet> draw, string? show = null)
    {
        var part = new Part(slot, show ?? slot, this[joint].Name, draw);
        Parts.Add(part);
        return part;
    }

    public Motion Motion(string motion, float seconds)
    {
        var made = new Motion(motion, seconds);
        Motions.Add(made);
        return made;
    }
}
