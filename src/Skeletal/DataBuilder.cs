using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>Collects a character while a file is read, and lays out its pose.</summary>
internal sealed class DataBuilder
{
    /// <summary>Far above what any drawn character needs, and still read in a moment.</summary>
    private const int MostNumbers = 16_000_000;

    private readonly List<float> _values = [];
    private readonly Dictionary<string, int> _bones = [];
    private readonly Dictionary<string, int> _slots = [];
    private readonly Dictionary<(int Slot, string Name), int> _displays = [];
    private long _numbers;

    public List<BoneData> Bones { get; } = [];
    public List<SlotData> Slots { get; } = [];
    public List<Constraint> Constraints { get; } = [];
    public List<int> Displays { get; } = [];
    public SortedSet<string> LeftOut { get; } = [];

    /// <summary>
    /// Counts what takes far more memory than text in the file, such as a key that moves one point of thousands, and fails when it gets
    /// too much. A small file could otherwise fill the memory.
    /// </summary>
    public void MakeRoom(int numbers)
    {
        _numbers += numbers;
        if (_numbers > MostNumbers)
            throw new InvalidDataException("it would take too much memory");
    }

    /// <summary>Gives numbers a place in the pose.</summary>
    public int Reserve(params ReadOnlySpan<float> values)
    {
        MakeRoom(values.Length);
        var place = _values.Count;
        _values.AddRange(values);
        return place;
    }

    public float At(int place) => _values[place];

    public static int Place(int bone, BoneValue value) => bone * (int)BoneValue.Count + (int)value;

    public int Bone(string? name) => Find(_bones, "bone", name);

    public int Slot(string? name) => Find(_slots, "slot", name);

    /// <param name="setup">The bone's setup pose, in the order of <see cref="BoneValue"/>.</param>
    public void AddBone(BoneData bone, params ReadOnlySpan<float> setup)
    {
        _bones.TryAdd(bone.Name, Bones.Count);
        Bones.Add(bone);
        Reserve(setup);
    }

    public void AddSlot(string name, int bone, SlotBlend blend, Vector4 color, int display)
    {
        _slots.TryAdd(name, Slots.Count);
        Slots.Add(new SlotData(name, bone, blend, [], Reserve(color.X, color.Y, color.Z, color.W)));
        Displays.Add(display);
    }

    /// <summary>The index of a slot's display of this name, which is added if it is new.</summary>
    public int DisplayOf(int slot, string name)
    {
        if (_displays.TryGetValue((slot, name), out var known))
            return known;
        var displays = Slots[slot].Displays;
        displays.Add(name);
        return _displays[(slot, name)] = displays.Count - 1;
    }

    /// <summary>The place of a slot's dark colour, which only slots that have one get.</summary>
    public int DarkOf(int slot, Vector3 setup = default)
    {
        if (Slots[slot].Dark < 0)
            Slots[slot] = Slots[slot] with { Dark = Reserve(setup.X, setup.Y, setup.Z) };
        return Slots[slot].Dark;
    }

    /// <summary>A skin in which no slot has anything to show.</summary>
    public Shape?[][] EmptySkin()
    {
        // A reference takes as much as two numbers.
        MakeRoom(Slots.Count * 2);
        var shapes = new Shape?[Slots.Count][];
        Array.Fill(shapes, []);
        return shapes;
    }

    /// <summary>The draw order with some slots moved.</summary>
    public int[] Order(IEnumerable<(int Slot, int By)> shifts)
    {
        MakeRoom(Slots.Count);
        return OrderTimeline.Shift(Slots.Count, shifts);
    }

    public Pose Rest() =>
        new([.. _values], [.. Displays], [.. Enumerable.Range(0, Slots.Count)], [.. Bones.Select(bone => bone.Inherit)]);

    public SlotBlend Blend(string? name) => name == "add" ? SlotBlend.Additive : Choice<SlotBlend>("blend mode", name);

    /// <summary>The value of that name. Without a name, or for an unknown one, the first value.</summary>
    public T Choice<T>(string what, string? name) where T : struct, Enum
    {
        if (!Enum.TryParse<T>(name, ignoreCase: true, out var choice) && !string.IsNullOrEmpty(name))
            LeftOut.Add($"{what} {name}");
        return choice;
    }

    private static int Find(Dictionary<string, int> indexes, string kind, string? name) =>
        name is not null && indexes.TryGetValue(name, out var index)
            ? index
            : throw new InvalidDataException($"there is no {kind} '{name}'");
}
