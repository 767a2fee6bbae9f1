namespace Storvane.Service;

/// <summary>The key of a record's member on the wire, where it is not the member's name in snake_case.</summary>
[AttributeUsage(AttributeTargets.Parameter)]
public sealed class WireKeyAttribute(string key) : Attribute
{
    public string Key { get; } = key;
}
