namespace Storvane.App;

/// <summary>A second copy of the two identifiers of <see cref="InstallIdentity"/>, should the preferences get lost.</summary>
public sealed class UG
{
    public string? u;
    public string? g;
}
