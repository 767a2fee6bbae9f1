using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests;

/// <summary>The moments of a win and of a loss, to be looked at.</summary>
public sealed class JackpotSheetTests : IDisposable
{
    /// <summary>When the player taps: to begin, and for each reel. The last one has settled at 4.7 seconds.</summary>
    private static readonly double[] Taps = [.7, 2, 2.6, 3.1];

    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    [Fact]
    public void Win() => Photograph("win", 360, 640, Result(250, "cherry"),
        .6, 1.6, 2.1, 2.75, 4.1, 6.5, 7.9, 9, 10.2, 12, 14.5, 15.6, 16.3, 17.5, 18.8, 19.6, 20.5, 21.5);

    [Fact]
    public void Loss() => Photograph("loss", 640, 360, Result(0), .6, 2.1, 4.7, 5.1, 6, 8);

    [Fact]
    public void Close() => Photograph("close", 720, 1280, Result(250, "cherry"), 2.1, 6.5, 16.3);

    public void Dispose() => Directory.Delete(_folder, true);

    private static MinigameStartResult Result(int points, string? symbol = null) => new(points, symbol, 0, null, true, 0);

    private void Photograph(string name, int width, int height, MinigameStartResult result, params double[] times)
    {
        const double frame = 1 / 30.0;
        BuiltInTexts.SetLanguage("English");
        var jackpot = new Jackpot(new SoundMix(), new Preferences(Path.Combine(_folder, "preferences")));
        var screen = new Screen();
        screen.Add(jackpot);
        jackpot.StartGame(() => Task.FromResult(result), () => Task.CompletedTask, () => { });
        jackpot.SetAvailable(true);
        jackpot.SetPoints(1250);

        var across = height > width ? Math.Min(times.Length, 6) : 2;
        using var sheet = SKSurface.Create(new SKImageInfo(width * across, height * ((times.Length + across - 1) / across)));
        using var moment = SKSurface.Create(new SKImageInfo(width, height));
        var time = 0.0;
        for (var i = 0; i < times.Length; i++)
        {
            for (; time < times[i]; time += frame)
            {
                if (time == 0 || times[i] - time < 2 * frame)
                    screen.Draw(moment.Canvas, width, height);
                var taps = Taps.Any(tap => tap >= time && tap < time + frame);
                screen.Update(new Input { Pointer = new(width / 2, height / 2), WentDown = taps, WentUp = taps }, (float)frame);
            }
            screen.Draw(moment.Canvas, width, height);
            sheet.Canvas.DrawSurface(moment, i % across * width, i / across * height);
        }
        using var picture = sheet.Snapshot();
        Pictures.Save("jackpot/" + name, picture);
    }
}
