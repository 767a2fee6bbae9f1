using SkiaSharp;
using Storvane.Host;
using Storvane.Player;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>
/// Coins and stars. They are turned upside down when they are placed, since particles bounce only off what is above them:
/// so y goes down here, and the floor is at <see cref="Floor"/>.
/// </summary>
internal static class CoinEffects
{
    public const string Coins = "coins", Stars = "stars";

    /// <summary>Below the middle of the screen.</summary>
    public const float Floor = 480;

    private const int Frames = 16;

    public static EffectAssets Draw()
    {
        using var page = new AtlasPage(1024, 256)
            .AddAnimation("coin", Frames, 56, 56, Coin)
            .Add("star", 64, 64, sheet => sheet.Disc(30, (0, 1), (.3f, .5f), (1, 0)));
        var bundle = new BundleData
        {
            emitters =
            [
                EmitterRecipe.Emitter(1, "coin", 90).Animated(.7f, Frames).Always(24).FromStrip(620, 40).Living(2.6f, 3.4f)
                    .Thrown(2, 6, -.5f).Spinning(200),
                EmitterRecipe.Emitter(2, "star", -90).Always(12).FromPoint(260, 360).Living(1, 2).Travelling(20, 90).AsLight()
                    .Coloured(Palette.Cream, Palette.Amber).Fading(1, 0, .2f).Sized((.3f, 1), (.1f, .5f)),
            ],
        };
        (bundle.emitters[0].name, bundle.emitters[1].name) = (Coins, Stars);
        return new EffectAssets(bundle, page.Describe(""), new Texture(page.Snapshot()));
    }

    private static void Coin(Sheet sheet, float share)
    {
        var across = MathF.Max(.12f, MathF.Abs(MathF.Cos(share * MathF.Tau)));
        sheet.Oval(0, 0, 24 * across, 24, SKColor.Parse("#B8742A"));
        sheet.Oval(0, 0, 20 * across, 20, SKColor.Parse("#F7C659"));
    }
}
