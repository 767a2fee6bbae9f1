namespace Storvane.Host;

/// <summary>The drawings of all icons, as paths on a grid of 24 by 24.</summary>
public static class Icons
{
    public const string Close = "M6 6 L18 18 M18 6 L6 18";
    public const string Back = "M14.5 5 L7.5 12 L14.5 19";
    public const string Down = "M6 9.5 L12 15.5 L18 9.5";
    public const string Check = "M5 12.5 L10 17.5 L19 7";
    public const string Play = "M8 5.5 L18 12 L8 18.5 Z";
    public const string Pause = "M9 6 V18 M15 6 V18";
    public const string Lines = "M5 7 H19 M5 12 H19 M5 17 H13";
    public const string Chat = "M6.5 5 H17.5 A2.5 2.5 0 0 1 20 7.5 V13.5 A2.5 2.5 0 0 1 17.5 16 H12 L8 19.5 V16 H6.5 A2.5 2.5 0 0 1 4 13.5 V7.5 A2.5 2.5 0 0 1 6.5 5 Z";
    public const string Ticket = "M4 7 H20 V10 A2 2 0 0 0 20 14 V17 H4 V14 A2 2 0 0 0 4 10 Z M14 7.5 V9 M14 11.2 V12.8 M14 15 V16.5";
    public const string Ruby = "M8 5.5 H16 L20 10 L12 19 L4 10 Z M4.5 10 H19.5 M12 19 L8.8 10 L10.5 5.8 M12 19 L15.2 10 L13.5 5.8";
}
