using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>A hand that holds paper by its lower edge, its palm drawn before the paper and its thumb after it, or one held up.</summary>
/// <param name="IsKnitted">Whether it wears a woollen glove; otherwise it comes bare out of a short sleeve.</param>
internal sealed record HoldingHand(SKColor Skin, SKColor Shade, SKColor Sleeve, bool IsKnitted = false)
{
    /// <summary>The reader's, whom nobody ever sees: a woollen glove and a plum-coloured coat.</summary>
    public static readonly HoldingHand Reader =
        new(SKColor.Parse("#C9824A"), SKColor.Parse("#6E4034"), SKColor.Parse("#7A5068"), IsKnitted: true);

    public SKColor SleeveShade => Sleeve.To(Palette.Night, 0.65f);

    /// <param name="tip">Where the thumb ends.</param>
    /// <param name="side">1 for a hand that comes from the right, −1 from the left.</param>
    public void DrawPalm(Sheet s, SKPoint tip, float side = 1) => Draw(s, tip, side, form =>
    {
        using var palm = Shapes.Curve(true, new(0, 42), new(80, 12), new(146, 82), new(160, 202), new(154, 312), new(50, 352), new(16, 242),
            new(-16, 132));
        if (!IsKnitted)
        {
            DrawBareArm(form, palm);
            return;
        }
        using var sleeve = Shapes.Curve(true, new(26, 352), new(170, 302), new(270, 522), new(340, 1000), new(335, 1600), new(60, 1600),
            new(50, 1000), new(32, 562));
        form.Fill(sleeve, Sleeve, SleeveShade, 46, 7, 26);
        form.Fill(palm, Skin, Shade, 26, 6, 14);
    });

    private void DrawBareArm(Form form, SKPath palm)
    {
        using (var arm = Limb.Along((new(88, 250), 64), (new(98, 350), 56), (new(160, 700), 84)))
        using (var whole = palm.Op(arm, SKPathOp.Union))
            form.Fill(whole, Skin, Shade, 26, 6, 14);
        using var sleeve = Limb.Along((new(140, 550), 116), (new(200, 1000), 150));
        form.Fill(sleeve, Sleeve, SleeveShade, 46, 7, 26);
        using var hem = Limb.Along((new(139, 542), 118), (new(145, 582), 121));
        form.Fill(hem, Palette.Ink.To(Palette.Deep, 0.4f), Palette.Ink, 20, 0, 12);
    }

    public void DrawThumb(Sheet s, SKPoint tip, float side = 1) => Draw(s, tip, side, form =>
    {
        using (var shadow = Taper.Line(_ => 62, new(100, 142), new(50, 72), new(0, 14)))
            s.Fill(shadow, SKColors.Black.Fade(0.25f), 9);
        using (var line = Taper.Line(t => 84 - 24 * t * t, new(116, 202), new(80, 102), new(32, 34), new(0, -2)))
        using (var end = Shapes.Oval(0, 0, 31, 31))
        using (var thumb = line.Op(end, SKPathOp.Union))
        {
            if (!IsKnitted)
            {
                s.Canvas.SaveLayer();
                Fill(form, thumb, new(116, 202), -38);
                Limb.Soften(form, new(116, 206), 90, 36, 16);
                s.Canvas.Restore();
                return;
            }
            Fill(form, thumb, new(116, 202), -38);
        }
        using var cuff = Shapes.Curve(true, new(20, 298), new(140, 242), new(186, 302), new(196, 352), new(70, 414), new(26, 362));
        Fill(form, cuff, new(110, 322), 65);
    });

    /// <summary>Both of the reader's hands in the air, 1080×1000.</summary>
    public static SKImage Raised()
    {
        using var s = new Sheet(1080, 1000);
        Reader.DrawRaised(s, new(190, 530), 1);
        Reader.DrawRaised(s, new(890, 530), -1);
        return s.Snapshot();
    }

    private void DrawRaised(Sheet s, SKPoint wrist, float side) => Draw(s, wrist, side, form =>
    {
        using (var sleeve = Shapes.Curve(true, new(-84, 60), new(84, 60), new(110, 300), new(120, 520), new(-170, 520), new(-130, 300)))
            form.Fill(sleeve, Sleeve, SleeveShade, 46, 7, 26);
        s.Canvas.SaveLayer();
        s.Canvas.Save();
        s.Canvas.RotateDegrees(174);
        Hand.DrawSpread(form, SKPoint.Empty, -1, Skin, Shade, 2.6f);
        s.Canvas.Restore();
        using (var rib = new SKPaint { Color = Shade.Fade(0.28f), StrokeWidth = 3, BlendMode = SKBlendMode.SrcATop, IsAntialias = true })
            for (var x = -240; x < 240; x += 15)
                s.Canvas.DrawLine(x, -480, x, 60, rib);
        s.Canvas.Restore();
        using var cuff = Shapes.Curve(true, new(-78, -10), new(78, -10), new(92, 44), new(88, 96), new(-88, 96), new(-92, 44));
        Fill(form, cuff, SKPoint.Empty, 0);
    });

    /// <param name="turn">Of the wool's ribs around a point, in degrees.</param>
    public void Fill(Form form, SKPath shape, SKPoint at, float turn)
    {
        form.Fill(shape, Skin, Shade, 14, 5, 9);
        if (IsKnitted)
            form.Inside(shape, () =>
            {
                form.Sheet.Canvas.RotateDegrees(turn, at.X, at.Y);
                for (var x = at.X - 220; x < at.X + 220; x += 15)
                    form.Sheet.Line(x, at.Y - 330, x, at.Y + 220, 3, Shade.Fade(0.28f), 1);
            });
    }

    private static void Draw(Sheet s, SKPoint tip, float side, Action<Form> draw)
    {
        s.Canvas.Save();
        s.Canvas.Translate(tip);
        s.Canvas.Scale(side, 1);
        draw(new Form(s, -side));
        s.Canvas.Restore();
    }
}
