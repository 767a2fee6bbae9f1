using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests.Ui;

public sealed class GameUIBridgeTests
{
    private readonly GameUIView _view = new();
    private readonly Shop _shop = new();
    private readonly GameUIBridge _bridge;
    private readonly Hand _hand;

    public GameUIBridgeTests()
    {
        _bridge = new GameUIBridge(_view, new Content(new Engine(new Input()))) { Listener = _shop };
        _hand = new Hand(_view);
        _view.TextBox.UseTypeAnimation = false;
    }

    [Fact]
    public void APaidChoiceRunsOnceAfterItsPurchase()
    {
        var chosen = new List<string>();
        _bridge.AddQuestion("free", null, null, () => chosen.Add("free"));
        _bridge.AddQuestion("paid", "letter", null, () => chosen.Add("paid"));
        _hand.Look();
        _hand.Tap(Choice("paid"));
        Assert.Empty(chosen);
        _hand.Tap(Choice("paid")); // refused or failed: a second tap starts over
        _shop.Purchase!();
        _hand.Tap(Choice("free"));
        Assert.True(_view.TextBox.IsAsking);
        _bridge.ClearQuestions();
        Assert.False(_view.TextBox.IsAsking);
        Assert.Equal(["paid", "free"], chosen);
        Assert.Equal(["questions True", "questions True", "buy letter", "buy letter", "questions False"], _shop.Heard);
    }

    [Fact]
    public void TapsOnTheTextReachTheStory()
    {
        _bridge.SetText("Mira", "Last stop.");
        _bridge.SetTextBoxVisible(true);
        _hand.Do(new Input());
        Assert.False(_hand.Screen.Covers(Hand.Pixel(360, 1150)));
        _bridge.AddQuestion("Open it", null, null, () => { });
        _hand.Do(new Input());
        Assert.True(_hand.Screen.Covers(PixelOf(Choice("Open it"))));
        _bridge.ShowPopup(null, "Wait", () => { });
        _hand.Look();
        Assert.True(_hand.Screen.Covers(Hand.Pixel(360, 1150)));
    }

    [Fact]
    public void APageWithoutTextSaysThatATapGoesOn()
    {
        _view.TextBox.GoesOnWithTap = () => true;
        _bridge.SetReadyIndicator(true);
        _bridge.ShowPopup(null, "A letter", () => { });
        _hand.Rest();
        _bridge.CloseModals();
        _hand.Rest();
        Assert.True(_view.Children[0].Opacity > 0);
        Assert.Contains(_view.All<Icon>(), icon => icon.IsShown);
        _bridge.AddQuestion("Open it", null, null, () => { });
        _hand.Do(new Input());
        Assert.DoesNotContain(_view.All<Icon>(), icon => icon.IsShown);
    }

    [Fact]
    public void TheBacklogOpensWithTextOnlyAndPausesTheStory()
    {
        _shop.Backlog = " \n";
        _bridge.OnBacklogVisible(true);
        Assert.False(_view.Backlog.Visible);
        _shop.Backlog = "Mira: Last stop.";
        _bridge.OnBacklogVisible(true);
        Assert.True(_view.Backlog.Visible);
        _bridge.HideBacklog();
        Assert.False(_view.Backlog.Visible);
        Assert.Equal(["backlog False", "backlog True", "backlog False"], _shop.Heard);
    }

    [Fact]
    public void ACaptureHasTheWholeLineAndLeavesTheScreenAsItWas()
    {
        _view.TextBox.UseTypeAnimation = true;
        _bridge.SetText(null, "Last stop.");
        _bridge.SetTextBoxVisible(true);
        _hand.Do(new Input());
        var before = _view.TextBox.Box;
        using var picture = new RenderTarget(1280, 720);
        _bridge.RenderTo(picture);
        Assert.True(_bridge.IsTypingDone);
        Assert.Equal(before, _view.TextBox.Box);
    }

    /// <summary>Checks the contrast on a white and on a black scene, the extremes.</summary>
    [Theory]
    [InlineData(0xFF)]
    [InlineData(0x00)]
    public void TextStandsOutOnAnyScene(byte grey)
    {
        _bridge.SetBoxOpacity(new EngineSettings().textBackgroundAlpha);
        _bridge.SetText("Mira", "x");
        _bridge.SetTextBoxVisible(true);
        _bridge.AddQuestion("", null, null, () => { });
        _bridge.AddQuestion("", "letter", null, () => { });
        for (var i = 0; i < 10; i++)
            _hand.Do(new Input());
        using var surface = SKSurface.Create(new SKImageInfo(720, 1280));
        surface.Canvas.Clear(new SKColor(grey, grey, grey));
        _hand.Screen.Draw(surface.Canvas, 720, 1280);
        using var pixels = SKBitmap.FromImage(surface.Snapshot());
        Assert.True(Contrast(Theme.Paper, pixels.GetPixel(400, 1200)) >= 4.5);
        Assert.True(Contrast(Theme.Amber, pixels.GetPixel(400, 1200)) >= 4.5 || grey == 0xFF);
        foreach (var choice in Choices())
            Assert.True(Contrast(Theme.Ink, pixels.GetPixel((int)choice.Box.MidX, (int)choice.Box.MidY)) >= 4.5);
    }

    private static double Contrast(SKColor one, SKColor other)
    {
        var (a, b) = (Luminance(one), Luminance(other));
        return (Math.Max(a, b) + 0.05) / (Math.Min(a, b) + 0.05);
        static double Luminance(SKColor color) => 0.2126 * Linear(color.Red) + 0.7152 * Linear(color.Green) + 0.0722 * Linear(color.Blue);
        static double Linear(byte value) => value <= 10 ? value / 255.0 / 12.92 : Math.Pow((value / 255.0 + 0.055) / 1.055, 2.4);
    }

    private static System.Numerics.Vector2 PixelOf(Control control) => Hand.Pixel(control.Box.MidX, control.Box.MidY);

    private IEnumerable<QuestionChoiceUI> Choices() => _view.Questions.All<QuestionChoiceUI>();

    private QuestionChoiceUI Choice(string text) =>
        Choices().Single(choice => choice.All<Label>().Any(label => label.Text == text));
}
