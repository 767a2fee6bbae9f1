using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>A loaded Spine character. Its materials are shared: a tint on one node colours all nodes of the same data.</summary>
public sealed record SpineData(SkeletonData Skeleton, PageMaterials Materials, IReadOnlyList<Texture> Textures);
