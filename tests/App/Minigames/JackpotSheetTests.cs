using SkiaSharp;
using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests;

/// <summary>The moments of a win and of a loss, to be looked at.</summary>
public sealed class JackpotSheetTests
{
    /// <summary>When the player taps: to begin, and for each reel. The last one has settled at 4.7 seconds.</summary>
    private static readonly double[] Taps = [0.7, 2, 2.6, 3.1];

    [Fact]
    public void Win() => Photograph("win", 360, 640, 6, Gambler.Result(250, "cherry"),
        0.6, 1.6, 2.1, 2.75, 4.1, 5.4, 6.5, 7.9, 9, 10.2, 12, 14.5, 15.6, 16.3, 17.5, 18.8, 19.6, 21.5);

    [Fact]
    public void Loss() => Photograph("loss", 640, 360, 2, Gambler.Result(0), 0.6, 2.1, 4.7, 5.1, 6, 8);

    private static void Photograph(string name, int width, int height, int across, MinigameStartResult result, params double[] times)
    {
        BuiltInTexts.SetLanguage("English");
        using var gambler = new Gambler(width, height) { Play = () => Task.FromResult(result) };
        gambler.Jackpot.SetPoints(1250);
        using var sheet = SKSurface.Create(new SKImageInfo(width * across, height * ((times.Length + across - 1) / across)));
        var now = 0.0;
        foreach (var time in times.Concat(Taps).Order())
        {
            // A reel runs from where it was seen last.
            gambler.Wait(time - now - 0.03);
            gambler.Look();
            gambler.Wait(0.03);
            now = time;
            if (Taps.Contains(time))
                gambler.Tap();
            else
                sheet.Canvas.DrawSurface(gambler.Look(), Place(Array.IndexOf(times, time)));
        }
        using var picture = sheet.Snapshot();
        Pictures.Save("jackpot/" + name, picture);

        // Warm wood under the machine.
        using var pixels = SKBitmap.FromImage(picture);
        var counter = pixels.GetPixel(width / 2, height * 4 / 5);
        Assert.True(counter.Red > 1.5 * counter.Blue, counter.ToString());

        SKPoint Place(int moment) => new(moment % across * width, moment / across * height);
    }
}
