namespace Storvane.Service;

/// <summary>The kinds of operating system for which the service knows different newest versions. This player counts to the second kind.</summary>
public enum OsType
{
    First = 1,
    Second = 2,
}
