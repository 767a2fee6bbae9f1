namespace Storvane.Service;

/// <summary>Marks a record in whose place the service may write an array. Nothing is read from it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WireMapOrArrayAttribute : Attribute;
