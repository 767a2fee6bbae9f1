using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Draws a page with a question and some shrunken pictures off the screen while the program starts. What is drawn for the first time can
/// take longer than a frame, which would make the first lines of the story stutter.
/// </summary>
internal static class Rehearsal
{
    public static IEnumerator<Wait> Play()
    {
        var page = new GameUIView();
        page.TextBox.SetSpeaker("Somebody");
        page.TextBox.SetText("A line with <b>strong</b> and <i>soft</i> words.");
        page.TextBox.SetPanelActive(true);
        page.TextBox.IsReady = true;
        page.Questions.AddChoice("An answer", 0, null, () => { });
        page.Questions.SetPanelActive(true);
        var screen = new Screen();
        screen.Add(page);

        using var target = new RenderTarget(540, 960);
        var nobody = new Input();
        // Once while it fades in, and once whole.
        foreach (var seconds in (float[])[Theme.Gentle / 2, 1])
        {
            screen.Update(nobody, seconds);
            screen.Draw(target.BeginDrawing(), target.Width, target.Height);
            Graphics.Context?.Flush();
            yield return Wait.Frame;
        }

        // Drawing shrunken pictures needs shaders of its own, and others if the sides are powers of two.
        foreach (var side in (int[])[60, 64])
        {
            using var picture = new RenderTarget(side, side);
            var small = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Nearest);
            target.BeginDrawing().DrawImage(picture.Image, new SKRect(0, 0, side / 8, side / 8), small);
            Graphics.Context?.Flush();
            yield return Wait.Frame;
        }
    }
}
