namespace Storvane.App;

/// <summary>The save on this machine, and whose it is.</summary>
public sealed class LocalSaveData
{
    public string? userId;
    public SaveData? data;
}
