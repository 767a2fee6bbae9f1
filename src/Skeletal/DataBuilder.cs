using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>Collects a character while a file is read, and lays out its pose.</summary>
internal sealed class DataBuilder
{
    private readonly List<float> _values = [];

    public List<BoneData> Bones { get; } = [];
    public List<SlotData> Slots { get; } = [];
    public List<Constraint> Constraints { get; } = [];
    public List<int> Displays { get; } = [];
    public SortedSet<string> LeftOut { get; } = [];

    /// <summary>Gives numbers a place in the pose.</summary>
    public int Reserve(params ReadOnlySpan<float> values)
    {
        var place = _values.Count;
        _values.AddRange(values);
        return place;
    }

    public float At(int place) => _values[place];

    public static int Place(int bone, BoneValue value) => bone * (int)BoneValue.Count + (int)value;

    public int Bone(string? name) => Found(Bones.FindIndex(bone => bone.Name == name), "bone", name);

    public int Slot(string? name) => Found(Slots.FindIndex(slot => slot.Name == name), "slot", name);

    /// <summary>An angle of a bone's setup pose, degrees, and its other numbers, in the order of the pose.</summary>
    public void AddBone(BoneData bone, params ReadOnlySpan<float> setup)
    {
        Bones.Add(bone);
        Reserve(setup);
    }

    public void AddSlot(string name, int bone, SlotBlend blend, Vector4 color, int display)
    {
        Slots.Add(new SlotData(name, bone, blend, [], Reserve(color.X, color.Y, color.Z, color.W)));
        Displays.Add(display);
    }

    /// <summary>The index of what a slot can show under a name, new or known.</summary>
    public int DisplayOf(int slot, string name)
    {
        var displays = Slots[slot].Displays;
        var index = displays.IndexOf(name);
        if (index >= 0)
            return index;
        displays.Add(name);
        return displays.Count - 1;
    }

    /// <summary>The place of a slot's dark colour, which only slots that have one get.</summary>
    public int DarkOf(int slot, Vector3 setup = default)
    {
        if (Slots[slot].Dark < 0)
            Slots[slot] = Slots[slot] with { Dark = Reserve(setup.X, setup.Y, setup.Z) };
        return Slots[slot].Dark;
    }

    public Pose Rest() =>
        new([.. _values], [.. Displays], [.. Enumerable.Range(0, Slots.Count)], [.. Bones.Select(bone => bone.Inherit)]);

    public SlotBlend Blend(string? name) => name == "add" ? SlotBlend.Additive : Choice<SlotBlend>("blend mode", name);

    /// <summary>The choice of that name; the first one for none, and in place of an unknown one.</summary>
    public T Choice<T>(string what, string? name) where T : struct, Enum
    {
        if (!Enum.TryParse<T>(name, ignoreCase: true, out var choice) && !string.IsNullOrEmpty(name))
            LeftOut.Add($"{what} {name}");
        return choice;
    }

    private static int Found(int index, string kind, string? name) =>
        index >= 0 ? index : throw new InvalidDataException($"there is no {kind} '{name}'");
}
