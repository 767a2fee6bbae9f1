using SkiaSharp;
using Storvane.Host;
using Storvane.Player;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>
/// Coins and stars. Particles can only bounce off something above them, so these effects are drawn upside down: here y goes down.
/// </summary>
internal static class CoinEffects
{
    public const string Shower = "shower", Fountain = "fountain", Stars = "stars";

    /// <summary>How far the coins fall to the counter, from where the shower begins and from the mouth of the chest.</summary>
    private const float FromAbove = 1235, FromChest = 205;

    private const int Frames = 16;
    private static readonly SKColor Gold = SKColor.Parse("#F9CC62"), DarkGold = SKColor.Parse("#A9662A");

    public static EffectAssets Draw()
    {
        using var page = new AtlasPage(1024, 160)
            .AddAnimation("coin", Frames, 56, 56, Coin)
            .Add("star", 64, 64, sheet =>
            {
                sheet.Disc(30, (0, 0.6f), (0.4f, 0.15f), (1, 0));
                using var star = Shapes.Star(30, 7);
                sheet.Fill(star, SKColors.White, 0.5f);
            });
        return new EffectAssets(new BundleData { emitters = [.. Emitters()] }, page.Describe(""), new Texture(page.Snapshot()));
    }

    /// <summary>A coin that turns about its upright axis; <paramref name="share"/> is the part of the turn that is done.</summary>
    public static void Coin(Sheet sheet, float share)
    {
        var turn = MathF.Cos(share * MathF.Tau);
        var across = MathF.Max(0.1f, MathF.Abs(turn));
        // The edge shows on the side that turns away.
        var edge = 5 * MathF.Sin(share * MathF.Tau) * MathF.Sign(turn);
        sheet.Oval(edge, 0, 24 * across, 24, DarkGold);
        using var face = Shapes.Oval(0, 0, 24 * across, 24);
        sheet.Fill(face, 0, Palette.Cream, Gold, Palette.Amber, DarkGold);
        if (across < 0.3f)
            return;
        sheet.Oval(0, 0, 18.5f * across, 18.5f, DarkGold.Fade(0.55f));
        sheet.Oval(0.5f, 0.8f, 17 * across, 17, Gold);
        sheet.Canvas.Save();
        sheet.Canvas.Scale(across, 1);
        using var star = Shapes.Star(13, 6);
        sheet.Fill(star, DarkGold.Fade(0.8f));
        sheet.Canvas.Restore();
    }

    private static IEnumerable<BundleData.Emitter> Emitters()
    {
        yield return Coins(1, 90, FromAbove).Always(34).FromStrip(660, 30).Thrown(3, 9, -0.42f).Named(Shower);
        yield return Coins(2, -90, FromChest).Once(46).FromPoint(60, 70).Thrown(14, 26, -0.5f).Named(Fountain).With(3);
        yield return Coins(3, -90, FromChest).Always(14).For(6).FromPoint(60, 60).Thrown(12, 22, -0.5f);
        yield return EmitterRecipe.Emitter(4, "star", -90).Always(16).FromPoint(330, 360).Living(1, 2.2f).Travelling(20, 130).AsLight()
            .Colored(Palette.Cream, Palette.Amber).Fading(1, 0, 0.2f).Sized((0.4f, 1.2f), (0.1f, 0.4f)).Named(Stars);
    }

    private static BundleData.Emitter Coins(int id, float heading, float fall) =>
        EmitterRecipe.Emitter(id, "coin", heading).Animated(0.8f, Frames).Living(3, 4).Fading(1, 0, ease: "easeInExpo")
            .Sized((0.6f, 1.15f), (0.6f, 1.15f)).Spinning(160).Bouncing(fall, 0.42f);
}
