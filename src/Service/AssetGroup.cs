namespace Storvane.Service;

/// <summary>What the shop trades in.</summary>
public enum AssetGroup
{
    Other = 1,
    Ruby = 2,
    Ticket = 3,
    Point = 4,
}
