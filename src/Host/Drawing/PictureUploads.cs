using System.Diagnostics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// Uploads pictures to the graphics card before they are shown, in each frame as many as it has time for. Otherwise the first frame of a
/// scene with many large ones would take too long.
/// </summary>
public static class PictureUploads
{
    private static readonly TimeSpan TimeInFrame = TimeSpan.FromMilliseconds(4);

    [ThreadStatic]
    private static Queue<(Func<SKImage?> Picture, Action OnDone)>? _waiting;

    /// <summary>The scale at which most pictures are shown.</summary>
    public static float Scale { get; set; } = 1;

    /// <summary>
    /// Calls back when the picture is uploaded; at once where there is no graphics card. If its half-size copy is enough, the whole picture
    /// is freed.
    /// </summary>
    public static void Add(Texture picture, Action onDone) => Add(() => picture.Disposed ? null : picture.KeepFor(Scale), onDone);

    /// <summary>Takes over a picture that is in no texture yet, and gives back one that lies on the graphics card alone.</summary>
    internal static void Move(SKImage? picture, Action<SKImage?> onDone) => Add(() => null, () => onDone(Move(picture)));

    private static void Add(Func<SKImage?> picture, Action onDone)
    {
        if (Graphics.Context is null)
            onDone();
        else
            (_waiting ??= []).Enqueue((picture, onDone));
    }

    /// <summary>One frame's share of the work: at least one picture, however slow the machine is.</summary>
    internal static void Continue()
    {
        if (_waiting is not { Count: > 0 })
            return;
        var start = Stopwatch.GetTimestamp();
        using var dot = new RenderTarget(1, 1);
        do
        {
            var next = _waiting.Dequeue();
            if (next.Picture() is { } picture)
                Upload(picture, dot);
            next.OnDone();
        }
        while (_waiting.Count > 0 && Stopwatch.GetElapsedTime(start) < TimeInFrame);
    }

    private static SKImage? Move(SKImage? picture)
    {
        if (Graphics.Context is not { } card || picture?.ToTextureImage(card) is not { } moved)
            return picture;
        card.Flush();
        picture.Dispose();
        return moved;
    }

    /// <summary>
    /// Draws the picture once, because the drawing library uploads what it draws, and keeps it. All are drawn on the same dot and submitted
    /// with the frame: a software renderer has a place for each target and each submission, and holds on to the pictures drawn there until
    /// it needs the place again.
    /// </summary>
    private static void Upload(SKImage picture, RenderTarget dot)
    {
        dot.BeginDrawing().DrawImage(picture, new SKRect(0, 0, 1, 1), new SKSamplingOptions(SKFilterMode.Linear));
        Graphics.Context?.Flush(submit: false);
    }
}
