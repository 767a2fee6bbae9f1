namespace Storvane.App;

/// <summary>The story's variables as old saves on the service still have them, in JSON.</summary>
public sealed class LegacyVarsData
{
    public Dictionary<string, float>? fvar;
    public Dictionary<string, string?>? svar;
}
