using SkiaSharp;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>All pictures of the jackpot. They are painted when it is first opened.</summary>
internal sealed record JackpotArt(
    Texture Backdrop,
    Texture Cabinet,
    Texture Rays,
    Texture ClosedChest,
    Texture OpenChest,
    IReadOnlyList<Texture> Symbols,
    EffectAssets Effects)
{
    public static JackpotArt Draw()
    {
        Func<SKImage>[] pictures =
        [
            CabinetArt.Backdrop, CabinetArt.Front, ChestArt.Rays, () => ChestArt.Chest(open: false), () => ChestArt.Chest(open: true),
            .. SymbolArt.All.Select(symbol => (Func<SKImage>)(() => SymbolArt.Draw(symbol.Paint))),
        ];
        var textures = new Texture[pictures.Length];
        EffectAssets? effects = null;
        Parallel.Invoke(
            () => effects = CoinEffects.Draw(),
            () => Parallel.For(0, pictures.Length, i => textures[i] = new Texture(pictures[i]())));
        return new(textures[0], textures[1], textures[2], textures[3], textures[4], textures[5..], effects!);
    }
}
