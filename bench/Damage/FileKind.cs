namespace Storvane.Bench;

/// <summary>A kind of file that comes from outside.</summary>
/// <param name="Whole">A small one without faults.</param>
/// <param name="Read">
/// Has the program read a file of this kind and use what it got. False when it got nothing; whatever is in the file, nothing may be thrown.
/// </param>
internal sealed record FileKind(string Name, byte[] Whole, Func<byte[], bool> Read);
