using SkiaSharp;
using Xunit;

namespace Storvane.Host.Tests.Drawing;

public sealed class PictureUploadsTests
{
    [Fact]
    public void PicturesReachTheGraphicsCardBeforeTheyAreShown()
    {
        var told = new List<string>();
        var loop = new FrameLoop();
        using var picture = Texture.FromPixels(300, 300, new byte[300 * 300 * 4]);
        PictureUploads.Add(picture, () => told.Add("nothing to wait for without a window"));
        using (var window = new Host.Window(loop, "Uploads", 300, 300))
        {
            PictureUploads.Add(picture, () => told.Add("uploaded"));
            PictureUploads.Add(Freed(), () => told.Add("nobody waits for one that is gone"));
            told.Add("frames");
            Graphics.Context!.GetResourceCacheUsage(out _, out long before);
            while (told.Count < 4)
                window.RunFrame(1 / 30.0, _ => { });
            Graphics.Context.GetResourceCacheUsage(out _, out long after);
            Assert.True(after >= before + 300 * 300 * 4, $"{before} became {after}");
        }
        Assert.Equal(["nothing to wait for without a window", "frames", "uploaded", "nobody waits for one that is gone"], told);

        static Texture Freed()
        {
            var freed = Texture.FromPixels(1, 1, new byte[4]);
            freed.Dispose();
            return freed;
        }
    }

    [Fact]
    public void ALargePictureIsKeptWholeOnlyWhenItIsShownLarge()
    {
        using var red = new SKBitmap(600, 800);
        red.Erase(SKColors.Red);
        using var file = red.Encode(SKEncodedImageFormat.Png, 100);
        using var picture = Texture.Decode(file.Span)!;
        using var window = new Host.Window(new FrameLoop(), "Uploads", 300, 400);
        try
        {
            PictureUploads.Scale = 0.5f;
            var isThere = false;
            PictureUploads.Add(picture, () => isThere = true);
            window.RunFrame(1 / 30.0, _ => { });
            Assert.True(isThere);
            Assert.Equal(SKColors.Red, picture.ReadPixel(599, 799));

            var seen = new List<int>();
            while (seen.LastOrDefault() != 600)
                window.RunFrame(1 / 30.0, _ => seen.Add(picture.ImageAt(1).Image.Width));
            Assert.Equal(300, seen[0]);
            Assert.Equal(SKColors.Red, picture.ReadPixel(599, 799));

            for (var i = 0; i < 300; i++)
                window.RunFrame(1 / 30.0, _ => { });
            Assert.Equal(300, picture.ImageAt(1).Image.Width);
        }
        finally
        {
            PictureUploads.Scale = 1;
        }
    }
}
