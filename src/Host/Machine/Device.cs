using System.Globalization;
using System.Reflection;

namespace Storvane.Host;

/// <summary>What identifies the program and the machine.</summary>
public static class Device
{
    public static string ApplicationId => "com.storvane.player";

    public static string ApplicationVersion { get; } =
        Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "0.0.0";

    public static string Name => Environment.MachineName;

    /// <summary>Two-letter country of the reader's settings; empty when they name none.</summary>
    public static string Region
    {
        get
        {
            try
            {
                return new RegionInfo(CultureInfo.CurrentCulture.Name).TwoLetterISORegionName;
            }
            catch (ArgumentException)
            {
                return "";
            }
        }
    }
}
