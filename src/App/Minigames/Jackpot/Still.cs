using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>Controls that never change. They are drawn once for each size of the window, and shown as one picture from then on.</summary>
internal sealed class Still : Overlay
{
    private RenderTarget? _picture;

    public Still(params ReadOnlySpan<Control> parts) => Add(parts);

    protected override void DrawContent(SKCanvas canvas)
    {
        var place = SKRectI.Ceiling(canvas.TotalMatrix.MapRect(Box));
        if (_picture is null || _picture.Width != place.Width || _picture.Height != place.Height)
        {
            _picture?.Dispose();
            _picture = new RenderTarget(place.Width, place.Height);
            var inner = _picture.BeginDrawing();
            inner.Translate(-place.Left, -place.Top);
            inner.Concat(canvas.TotalMatrix);
            base.DrawContent(inner);
        }
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawImage(_picture.Image, place.Left, place.Top, new SKSamplingOptions());
        canvas.Restore();
    }
}
