/*
 * Measures frames of the story screen in four states, set through the bridge and drawn in a real
 * window. Each state builds on the one before, so the order matters: the line starts typing, is
 * completed, and only then gets its questions.
 */
using Storvane.Host;
using Storvane.Player;

namespace Storvane.Bench;

/// <summary>The story screen over an empty scene: at rest, with a question, and while a long line types.</summary>
internal static class ScreenBench
{
    private const string Line = "The last tram smelled of <b>rain</b> and oranges. On the back seat lay a letter — no stamp, no name. ";

    public static void Run()
    {
        var loop = new FrameLoop();
        using var window = new Window(loop, "Screen", 540, 960);
        var screen = new Screen();
        var view = new GameUIView();
        var bridge = new GameUIBridge(view, new Content(new Engine(loop.Input)));
        screen.Add(view);
        loop.OnUpdate(UpdateOrder.Controls, seconds => screen.Update(loop.Input, (float)seconds));

        Measure.Milliseconds("nothing shown", Frame);
        bridge.SetText("Mira", Line + Line + Line);
        bridge.SetTextBoxVisible(true);
        // At 1/30 s a frame, 80 runs use up about 2.7 s of typing; with a shorter line or more
        // runs, some frames could show text at rest.
        Measure.Milliseconds("a line types", Frame, 80);
        bridge.CompleteTyping();
        Measure.Milliseconds("a line at rest", Frame);
        bridge.AddQuestion("Open it", null, null, () => { });
        bridge.AddQuestion("Leave it on the seat", null, null, () => { });
        Measure.Milliseconds("a line and a question", Frame);

        void Frame() => window.RunFrame(1 / 30.0, canvas => screen.Draw(canvas, window.Width, window.Height));
    }
}
