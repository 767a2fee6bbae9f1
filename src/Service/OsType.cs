namespace Storvane.Service;

/// <summary>The kinds of operating system that the service numbers. This player calls all of its own the second.</summary>
public enum OsType
{
    First = 1,
    Second = 2,
}
