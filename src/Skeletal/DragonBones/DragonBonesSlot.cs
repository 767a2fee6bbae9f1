namespace Storvane.Skeletal;

/// <summary>A place of an armature that shows one of its displays at a time.</summary>
public sealed class DragonBonesSlot
{
    private readonly Skeleton _skeleton;
    private readonly int _index;

    internal DragonBonesSlot(Skeleton skeleton, string name, int index) => (_skeleton, Name, _index) = (skeleton, name, index);

    public string Name { get; }

    /// <summary>−1 shows nothing. What is set here stays, except while the playing animation keys this slot.</summary>
    public int DisplayIndex
    {
        get => _skeleton.Pose.Displays[_index];
        set => _skeleton.Rest.Displays[_index] = _skeleton.Pose.Displays[_index] = value;
    }
}
