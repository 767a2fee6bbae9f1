namespace Storvane.Host;

/// <summary>The drawings of all icons, as paths on a grid of 24 by 24.</summary>
public static class Icons
{
    public const string Close = "M6 6 L18 18 M18 6 L6 18";
    public const string Eye = "M3.5 12 C8.5 4.5 15.5 4.5 20.5 12 C15.5 19.5 8.5 19.5 3.5 12 Z M12 9.3 A2.7 2.7 0 1 1 11.99 9.3";
    public const string Back = "M14.5 5 L7.5 12 L14.5 19";
    public const string Down = "M6 9.5 L12 15.5 L18 9.5";
    public const string Home = "M4.5 11 L12 4.5 L19.5 11 M6.5 9.5 V19 H17.5 V9.5";
    public const string Seasons = "M4.5 9 H19.5 V19 H4.5 Z M6.5 6 H17.5 M9 3.2 H15";
    public const string Shop = "M6 8.5 H18 L19 19.5 H5 Z M9 11 V7.5 A3 3 0 0 1 15 7.5 V11";
    public const string Person = "M12 4.5 A3.6 3.6 0 1 1 11.99 4.5 M5 19.5 A7 5.5 0 0 1 19 19.5";
    public const string Sliders =
        "M4 7.5 H11 M15 7.5 H20 M13 5.5 A2 2 0 1 1 12.99 5.5 "
        + "M4 16.5 H7 M11 16.5 H20 M9 14.5 A2 2 0 1 1 8.99 14.5";
    public const string Restart = "M6.2 9 A6.7 6.7 0 1 1 5.3 12.5 M5.6 4.8 L6.2 9 L10.4 8.6";
    public const string Dice =
        "M7 4.5 H17 A2.5 2.5 0 0 1 19.5 7 V17 A2.5 2.5 0 0 1 17 19.5 H7 A2.5 2.5 0 0 1 4.5 17 V7 A2.5 2.5 0 0 1 7 4.5 Z "
        + "M9 9 H9.01 M12 12 H12.01 M15 15 H15.01";
    public const string Book =
        "M12 7 C10 5.2 7 4.8 4 5.2 V17.8 C7 17.4 10 17.8 12 19.5 "
        + "C14 17.8 17 17.4 20 17.8 V5.2 C17 4.8 14 5.2 12 7 V19.5";
    public const string Film = "M4.5 6 H19.5 V18 H4.5 Z M10.5 9.3 L14.7 12 L10.5 14.7 Z";
    public const string Copy = "M9 9 H18.5 V19 H9 Z M6 15 H5 V5 H15 V6";
    public const string Star = "M12 4 L14.4 9.2 L20 9.9 L15.9 13.8 L17 19.4 L12 16.6 L7 19.4 L8.1 13.8 L4 9.9 L9.6 9.2 Z";
    public const string Play = "M8 5.5 L18 12 L8 18.5 Z";
    public const string Pause = "M9 6 V18 M15 6 V18";
    public const string Lines = "M5 7 H19 M5 12 H19 M5 17 H13";
    public const string Chat =
        "M6.5 5 H17.5 A2.5 2.5 0 0 1 20 7.5 V13.5 A2.5 2.5 0 0 1 17.5 16 H12 "
        + "L8 19.5 V16 H6.5 A2.5 2.5 0 0 1 4 13.5 V7.5 A2.5 2.5 0 0 1 6.5 5 Z";
    public const string Ticket = "M4 7 H20 V10 A2 2 0 0 0 20 14 V17 H4 V14 A2 2 0 0 0 4 10 Z M14 7.5 V9 M14 11.2 V12.8 M14 15 V16.5";
    public const string Sound = "M4 9.5 H7.5 L12 5.5 V18.5 L7.5 14.5 H4 Z M15.5 9 A4.5 4.5 0 0 1 15.5 15 M18 6.5 A8 8 0 0 1 18 17.5";
    public const string Muted = "M4 9.5 H7.5 L12 5.5 V18.5 L7.5 14.5 H4 Z M15.5 9.5 L20.5 14.5 M20.5 9.5 L15.5 14.5";
    public const string Ruby = "M8 5.5 H16 L20 10 L12 19 L4 10 Z M4.5 10 H19.5 M12 19 L8.8 10 L10.5 5.8 M12 19 L15.2 10 L13.5 5.8";
    public const string Point =
        "M12 4 A8 8 0 1 1 11.99 4 M12 7.8 L13.2 10.4 L16 10.7 L13.9 12.6 L14.5 15.4 L12 14 L9.5 15.4 L10.1 12.6 L8 10.7 L10.8 10.4 Z";
}
