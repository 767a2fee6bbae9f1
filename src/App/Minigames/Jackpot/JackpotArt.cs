using SkiaSharp;
using Storvane.Host;
using Storvane.Player;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>All pictures of the jackpot. They are painted when it is first opened.</summary>
internal sealed record JackpotArt(
    Texture Backdrop,
    Texture Machine,
    Texture ClosedChest,
    Texture OpenChest,
    IReadOnlyList<Symbol> Symbols,
    EffectAssets Effects)
{
    public static JackpotArt Draw()
    {
        var (backdrop, cabinet) = (Begin(CabinetArt.Backdrop), Begin(CabinetArt.Machine));
        var (closed, open) = (Begin(() => ChestArt.Chest(open: false)), Begin(() => ChestArt.Chest(open: true)));
        var symbols = SymbolArt.All.AsParallel().AsOrdered().Select(symbol => Symbol.Draw(symbol.Paint)).ToArray();
        return new(backdrop.Result, cabinet.Result, closed.Result, open.Result, symbols, CoinEffects.Draw());
    }

    private static Task<Texture> Begin(Func<SKImage> draw) => Task.Run(() => new Texture(draw()));
}

/// <summary>A picture on the reels, and the same with motion blur for a fast reel.</summary>
internal sealed record Symbol(Texture Picture, Texture Smear)
{
    public static Symbol Draw(Action<Form> paint)
    {
        var picture = SymbolArt.Draw(paint);
        return new(new Texture(picture), new Texture(SymbolArt.Smear(picture)));
    }
}
