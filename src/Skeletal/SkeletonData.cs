using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>How a slot is blended with what lies behind it. Files call these modes by the same names.</summary>
public enum SlotBlend { Normal, Additive, Multiply, Screen, Darken, Lighten, Overlay, HardLight, Difference, Subtract, Invert }

/// <param name="Inherit">In the setup pose; animations may change it.</param>
/// <param name="OfSkins">Works only while a skin is worn that lists it.</param>
internal sealed record BoneData(string Name, int Parent, float Length, Inherit Inherit, bool OfSkins = false);

/// <param name="Displays">Names of what the slot can show; its display index counts in this list.</param>
/// <param name="Color">Place of its four colour numbers in the pose: what white becomes.</param>
internal sealed record SlotData(string Name, int Bone, SlotBlend Blend, List<string> Displays, int Color)
{
    /// <summary>Place in the pose of the red, green and blue that black becomes; −1 where it stays black.</summary>
    public int Dark { get; init; } = -1;
}

/// <summary>What the slots can show: for each slot a shape for each of its display names, or none.</summary>
public sealed class Skin
{
    internal Skin(string name, Shape?[][] shapes) => (Name, Shapes) = (name, shapes);

    public string Name { get; }

    internal Shape?[][] Shapes { get; }

    /// <summary>Bones that work only with this skin, or with another that lists them.</summary>
    internal IReadOnlySet<int> Bones { get; init; } = new HashSet<int>();

    internal Shape? Find(int slot, int display) =>
        (uint)display < (uint)Shapes[slot].Length ? Shapes[slot][display] : null;

    /// <summary>This skin fitted to a skeleton of other data: slots and bones are matched by name, other slots stay as they are.</summary>
    internal Skin For(SkeletonData owner, Skeleton wearer)
    {
        var bones = Array.ConvertAll(owner.Bones, bone => wearer.Data.BoneIndex(bone.Name));
        var shapes = new Shape?[wearer.Data.Slots.Length][];
        for (var slot = 0; slot < shapes.Length; slot++)
        {
            var own = owner.SlotIndex(wearer.Data.Slots[slot].Name);
            shapes[slot] = own >= 0 && Shapes[own].Length > 0
                ? Array.ConvertAll(Shapes[own], shape => shape?.On(bones))
                : wearer.Skin?.Shapes[slot] ?? [];
        }
        return new Skin(Name, shapes);
    }
}

/// <summary>
/// A character as its files describe it, bound to its atlases: bones, slots, skins and animations. It never changes, so
/// any number of <see cref="Skeleton"/>s share it. y goes up, angles are degrees counter-clockwise, whatever the file had.
/// </summary>
public sealed class SkeletonData
{
    internal SkeletonData(string name, DataBuilder parts)
    {
        Name = name;
        Bones = [.. parts.Bones];
        Slots = [.. parts.Slots];
        Constraints = [.. parts.Constraints];
        Rest = parts.Rest();
        LeftOut = parts.LeftOut;
    }

    public string Name { get; }

    public IReadOnlyDictionary<string, Animation> Animations { get; internal init; } = new Dictionary<string, Animation>();

    public Skin? DefaultSkin { get; internal init; }

    public IReadOnlyList<Skin> Skins { get; internal init; } = [];

    /// <summary>Started when the character is shown inside another.</summary>
    internal string? FirstAnimation { get; init; }

    /// <summary>What the file asks for and this player leaves out; empty for most characters.</summary>
    public IReadOnlyCollection<string> LeftOut { get; }

    internal BoneData[] Bones { get; }
    internal SlotData[] Slots { get; }
    internal Constraint[] Constraints { get; }
    internal Pose Rest { get; }

    public Animation? FindAnimation(string name) => Animations.GetValueOrDefault(name);

    /// <summary>Names of the displays that a slot can show, in index order; null for an unknown slot.</summary>
    public IReadOnlyList<string>? DisplaysOf(string slot) => Array.Find(Slots, s => s.Name == slot)?.Displays;

    internal int BoneIndex(string? name) => Array.FindIndex(Bones, bone => bone.Name == name);

    internal int SlotIndex(string? name) => Array.FindIndex(Slots, slot => slot.Name == name);
}
