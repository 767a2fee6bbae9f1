namespace Storvane.Service;

/// <summary>The service numbers two kinds of operating systems. Whatever this player runs on counts as the second.</summary>
public enum OsType
{
    First = 1,
    Second = 2,
}
