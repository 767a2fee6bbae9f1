using System.Runtime.InteropServices;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// What a program for Android lends to its films: the Java classes beside it, its render thread and its textures. Any call may fail.
/// </summary>
public interface IAndroidBridge
{
    /// <summary>Whether the program draws with OpenGL ES 2 or 3. Films can't be copied to anything else.</summary>
    bool DrawsWithGles { get; }

    T CallStatic<T>(string className, string method);

    /// <summary>A new object of a class whose constructor takes nothing; null when there is no such class.</summary>
    IAndroidObject? Create(string className);

    /// <summary>Queues a step for the thread that draws, on which Java objects can be called, too. Steps keep their order.</summary>
    void OnRenderThread(Action step);

    /// <summary>Shows a texture that the graphics card knows by this number, without a copy.</summary>
    Texture Wrap(int texture, int width, int height);

    /// <summary>The address of a function in a native library that comes with the program.</summary>
    nint FindFunction(string library, string name) => NativeLibrary.GetExport(NativeLibrary.Load(library), name);
}

/// <summary>A Java object. Its methods take numbers, flags, texts and bytes.</summary>
public interface IAndroidObject : IDisposable
{
    void Call(string method);

    T Call<T>(string method, params object[] arguments);
}
