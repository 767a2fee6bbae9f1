namespace Storvane.Player;

/// <summary>
/// Copies a film's pictures from the texture they are decoded into to one that can be shown, by a native library. Only on the render
/// thread.
/// </summary>
internal sealed unsafe class FrameCopier(IAndroidBridge bridge) : IDisposable
{
    private readonly nint _copier = ((delegate* unmanaged<nint>)Find(bridge, "Create"))();
    private readonly delegate* unmanaged<nint, void> _update = (delegate* unmanaged<nint, void>)Find(bridge, "Update");

    /// <summary>Makes the texture to show and returns its number, 1 or more when it worked.</summary>
    public int Initialize(int width, int height, int source) =>
        ((delegate* unmanaged<nint, int, int, int, int>)Find(bridge, "Initialize"))(_copier, width, height, source);

    public void Copy() => _update(_copier);

    /// <summary>Frees the copier and its texture.</summary>
    public void Dispose() => ((delegate* unmanaged<nint, void>)Find(bridge, "Destroy"))(_copier);

    private static nint Find(IAndroidBridge bridge, string function) =>
        bridge.FindFunction("nativevideoplayerblit", "NativeVideoPlayerBlit_" + function);
}
