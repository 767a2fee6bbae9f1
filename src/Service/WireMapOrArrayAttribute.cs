namespace Storvane.Service;

/// <summary>Marks a record for which the service may send an array instead of a map. The array's content is ignored.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WireMapOrArrayAttribute : Attribute;
