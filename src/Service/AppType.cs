namespace Storvane.Service;

/// <summary>The service numbers the kinds of applications, each with languages of its own. This player is of the first.</summary>
public enum AppType
{
    Other = 0,
    First = 1,
    Second = 2,
    Third = 3,
}
