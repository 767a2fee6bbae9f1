using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests;

/// <summary>The moments of a win and of a loss, to be looked at.</summary>
public sealed class JackpotSheetTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    [Fact]
    public void Win() => Photograph("win", new MinigameResult(250, "cherry"), 0, 1, 3, 5, 6, 9, 12, 14, 17, 19, 22);

    [Fact]
    public void Loss() => Photograph("loss", new MinigameResult(0), 0, 1, 3, 5, 6, 9);

    public void Dispose() => Directory.Delete(_folder, true);

    private void Photograph(string name, MinigameResult result, params int[] times)
    {
        var jackpot = new Jackpot(new SoundMix(), new Preferences(Path.Combine(_folder, "preferences")));
        var screen = new Screen();
        screen.Add(jackpot);
        jackpot.StartGame(() => Task.FromResult(result), () => Task.CompletedTask, () => { });
        jackpot.SetAvailable(true);
        jackpot.SetPoints(1250);
        const int width = 360, height = 640, across = 6;
        var rows = (times.Length + across - 1) / across;
        using var sheet = SKSurface.Create(new SKImageInfo(width * across, height * rows));
        using var moment = SKSurface.Create(new SKImageInfo(width, height));
        var frame = 0;
        for (var i = 0; i < times.Length; i++)
        {
            for (; frame <= times[i] * 30 + 20; frame++)
            {
                var input = new Input { Pointer = new(width / 2, height / 2) };
                input.WentDown = frame is 18 or 60 or 80 or 100;
                screen.Update(input, 1 / 30f);
                if (frame > times[i] * 30 + 18)
                    screen.Draw(moment.Canvas, width, height);
            }
            sheet.Canvas.DrawSurface(moment, i % across * width, i / across * height);
        }
        using var picture = sheet.Snapshot();
        Pictures.Save("jackpot/" + name, picture);
    }
}
