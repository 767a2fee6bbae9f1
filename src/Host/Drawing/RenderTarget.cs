using SkiaSharp;

namespace Storvane.Host;

/// <summary>A texture that can be drawn into, on the graphics card when there is one.</summary>
public sealed class RenderTarget : Texture
{
    private readonly SKSurface _surface;
    private SKImage? _snapshot;

    public RenderTarget(int width, int height, string name = "target") : base(Math.Max(1, width), Math.Max(1, height), name)
    {
        var info = new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        _surface = (Graphics.Context is { } context ? SKSurface.Create(context, true, info) : SKSurface.Create(info))
            ?? throw new InvalidOperationException($"No picture of {Width}×{Height} can be made to draw into.");
    }

    public override SKImage Image
    {
        get
        {
            ObjectDisposedException.ThrowIf(Disposed, this);
            return _snapshot ??= _surface.Snapshot();
        }
    }

    /// <summary>The canvas to draw on, in pixels from the top left. It still holds what was drawn before.</summary>
    public SKCanvas BeginDrawing()
    {
        ObjectDisposedException.ThrowIf(Disposed, this);
        _snapshot?.Dispose();
        _snapshot = null;
        Changed();
        var canvas = _surface.Canvas;
        canvas.ResetMatrix();
        return canvas;
    }

    protected override void Dispose(bool disposing)
    {
        _snapshot?.Dispose();
        _snapshot = null;
        _surface.Dispose();
        base.Dispose(disposing);
    }
}
