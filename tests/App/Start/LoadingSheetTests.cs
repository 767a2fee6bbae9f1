using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests.Start;

/// <summary>The loading screen in windows of all shapes, to be looked at.</summary>
public sealed class LoadingSheetTests
{
    [Theory]
    [InlineData("upright", 540, 960)]
    [InlineData("wide", 1280, 720)]
    [InlineData("narrow", 300, 960)]
    public void ShowsHowMuchHasCome(string shape, int width, int height)
    {
        var loading = new LoadingUI(new CachedWebProvider());
        var screen = new Screen();
        screen.Add(loading);
        using var picture = SKSurface.Create(new SKImageInfo(width, height));
        loading.SetVisible(true);
        loading.ShowDownloadProgress(new DownloadProgress(12_800, 20_480));
        for (var frame = 0; frame < 4; frame++)
        {
            screen.Update(new Input(), 1);
            screen.Draw(picture.Canvas, width, height);
        }
        Pictures.Save($"loading-{shape}", picture.Snapshot());
        Assert.Contains("12.5MB / 20MB", screen.All<Label>().Where(label => label.IsShown).Select(label => label.Text));
    }
}
