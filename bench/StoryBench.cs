/*
 * Times three uses of a very long step: preparing it, resuming at its last page, and running
 * frames in which no command falls due. Page makes five commands for each unit of time, and 400
 * pages make the 2,000. All measurements share one engine with its modules registered before the
 * chapter is set, and BlankView stands in for the screen so that no drawing is counted.
 */
using Storvane.Host;
using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Bench;

/// <summary>A step with 2,000 commands, prepared and played.</summary>
internal static class StoryBench
{
    private const int Pages = 400;

    public static void Run()
    {
        var engine = new Engine(new Input()) { Screen = (540, 960) };
        foreach (var module in (IModule[])[new Player.Content(engine) { View = new BlankView() }, new QTE(engine), new General(engine)])
            engine.RegisterModule(module);
        Command[] commands = [.. Enumerable.Range(0, Pages).SelectMany(Page)];
        engine.SetChapter(new Chapter { states = [new CommandState { id = "long", commands = commands }] });

        Measure.Milliseconds("Prepare a step with 2,000 commands", () => engine.Load("long"));
        // Loads by the id of a text inside the step, "page 399", and not by the id of the step
        // itself.
        Measure.Milliseconds("Resume at its last page", () => engine.Load($"page {Pages - 1}"));

        // Steps of time so short that the next page isn't reached.
        engine.Load("long");
        // 400 steps of 0.001 add up to 0.4, short of 0.5, when the first page's HideText is due.
        // More runs or longer steps would bring commands into the measurement.
        Measure.Milliseconds("A frame in which nothing happens", () => engine.Update(0.001f), runs: 400);
    }

    /// <summary>Five commands, which all play in one go.</summary>
    private static Command[] Page(int number) =>
    [
        new Text { id = $"page {number}", speaker = "Ann", text = "On page <variable number/>", startTime = number },
        new Expression { expression = "number++", startTime = number },
        new HideText { startTime = number + 0.5f },
        new SetObjectColor { objectID = "ann", startTime = number },
        new Choice { condition = "number == 0", text = "Never", startTime = number },
    ];

    private sealed class BlankView : IContentView
    {
        /// <summary>
        /// Text counts as typed at once, so nothing has to wait for it.
        /// </summary>
        public bool IsTypingDone => true;
        public void SetTextBoxVisible(bool visible) { }
        public void SetText(string? speaker, string? text) { }
        public void SetBoxOpacity(float opacity) { }
        public void CompleteTyping() { }
        public void SetAutoIndicator(bool auto) { }
        public void SetReadyIndicator(bool ready) { }
        public void ClearQuestions() { }
        public void AddQuestion(string? text, string? purchaseID, string? label, Action onChoice) { }
        public void CloseModals() { }
        public void ShowPopup(string? title, string? text, Action onClose) { }
        public void ShowYesNoModal(string? title, string? text, Action onYes, Action onNo) { }
        public void ShowBannerModal(Texture texture, Action onOK, Action onCancel) { }
    }
}
