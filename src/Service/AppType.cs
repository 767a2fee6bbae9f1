namespace Storvane.Service;

/// <summary>The kinds of application that the service numbers and offers different languages. This player is of the first kind.</summary>
public enum AppType
{
    Other = 0,
    First = 1,
    Second = 2,
    Third = 3,
}
