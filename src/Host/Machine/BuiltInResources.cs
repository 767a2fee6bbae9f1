using System.Reflection;

namespace Storvane.Host;

/// <summary>Bytes and text that ship inside an assembly, by the name the project file gives them.</summary>
public sealed class BuiltInResources(Assembly assembly)
{
    public byte[]? Bytes(string name)
    {
        using var stream = assembly.GetManifestResourceStream(name);
        if (stream is null)
            return null;
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }

    public string? Text(string name)
    {
        using var stream = assembly.GetManifestResourceStream(name);
        if (stream is null)
            return null;
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
