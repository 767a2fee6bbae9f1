using SkiaSharp;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>An invitation to write the next story, 900×1040: a page of script that breaks off.</summary>
internal static class InvitationArt
{
    private static readonly (string Words, SKColor Color)[] Script =
    [
        ("== stop", Palette.Ember),
        ("> It rained.", Palette.Slate),
        ("Mira: Last tram.", Palette.Slate),
        ("* Get on -> tram", Palette.Rose.To(Palette.Ink, 0.45f)),
        ("* Write a better one", Palette.Rose.To(Palette.Ink, 0.45f)),
        ("== ", Palette.Ember)
    ];

    public static SKImage Draw()
    {
        using var s = new Sheet(900, 1040, 57);
        s.Rect(0, 0, 900, 1040, 28, Palette.Night, Palette.Deep);
        s.Glow(450, 420, 470, Palette.Amber, 0.5f);
        s.Canvas.Save();
        s.Canvas.RotateDegrees(-2.5f, 450, 400);
        s.Rect(136, 96, 640, 640, SKColors.Black.Fade(0.35f), 18, 18);
        s.Rect(124, 80, 640, 640, 10, SKColors.White.To(Palette.Paper, 0.5f), Palette.Paper, Palette.Paper.To(Palette.Cream, 0.4f));
        for (var i = 0; i < Script.Length; i++)
        {
            using var line = new TextBlock(Script[i].Words, new TextStyle(46) { Color = Script[i].Color, Markup = false });
            line.Draw(s.Canvas, 190, 140 + i * 92);
        }
        // A pencil where the next word would be.
        s.Canvas.Translate(262, 640);
        s.Canvas.RotateDegrees(-10);
        s.Rect(34, -15, 330, 30, 4, Palette.Amber, Palette.Ember);
        s.Rect(364, -15, 40, 30, 6, Palette.Rose);
        using var tip = Shapes.Polygon(new(34, -15), new(0, 0), new(34, 15));
        s.Fill(tip, 0, Palette.Cream, Palette.Cream);
        s.Oval(6, 0, 5, 3, Palette.Ink);
        s.Canvas.Restore();
        TramArt.Letters(s, "Your story here", 450, 880, 92, Palette.Paper);
        TramArt.Letters(s, "Здесь будет ваша история · つぎはあなたの物語", 450, 956, 33, Palette.Cream);
        return s.Snapshot();
    }
}
