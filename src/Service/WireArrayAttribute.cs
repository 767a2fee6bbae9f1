namespace Storvane.Service;

/// <summary>Marks a record that travels as an array of its members instead of a map.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WireArrayAttribute : Attribute;
