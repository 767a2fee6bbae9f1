namespace Storvane.Service;

/// <summary>The kinds of application that the service numbers, each with languages of its own. This player is of the first.</summary>
public enum AppType
{
    Other = 0,
    First = 1,
    Second = 2,
    Third = 3,
}
