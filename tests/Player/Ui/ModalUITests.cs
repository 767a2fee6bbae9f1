using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests.Ui;

public sealed class ModalUITests
{
    private readonly GameModalUI _modals = new();
    private readonly List<string> _answers = [];

    /// <summary>Without texts, buttons show their keys.</summary>
    public ModalUITests() => LocalizedText.SetI18N(new Dictionary<string, string?>());

    [Fact]
    public void TheNewestDialogShowsAndAnswersOnce()
    {
        _modals.ShowMessage("first", "", () => _answers.Add("first"));
        var first = Assert.Single(_modals.Children);
        _modals.ShowYesNoModal(null, "", () => _answers.Add("yes"), () => _answers.Add("no"));
        Assert.Equal([false, true], _modals.Children.Select(view => view.Visible));

        var hand = new Hand(_modals);
        var no = Find(_modals.Children[1], MessageKeys.No);
        hand.Tap(no);
        no.Clicked!();
        Assert.True(first.Visible);
        Assert.True(_modals.TryCloseTopmost());
        Assert.False(_modals.TryCloseTopmost());
        Assert.Equal(["no", "first"], _answers);
        Assert.False(_modals.Visible);
    }

    [Fact]
    public void TheEndOfAChapterStaysUntilEverythingCloses()
    {
        _modals.ShowChapterEnd(true, () => _answers.Add("restart"), () => _answers.Add("continue"), null);
        var end = _modals.Children[0];
        Find(end, MessageKeys.Continue).Clicked!();
        Find(end, MessageKeys.Continue).Clicked!();
        Assert.False(_modals.TryCloseTopmost());
        _modals.ShowMessage(null, "", () => _answers.Add("ok"));
        Assert.True(_modals.TryCloseTopmost());
        Assert.True(end.Visible);
        _modals.ShowMessage(null, "", () => _answers.Add("never"));
        _modals.CloseAll();
        Assert.False(_modals.HasModals);
        Assert.Equal(["continue", "continue", "ok"], _answers);
        Assert.Throws<InvalidOperationException>(() => Find(end, MessageKeys.StoryList));
    }

    [Fact]
    public void WhoeverTapsOnAtTheEndOfAChapterStaysInTheProgram()
    {
        _modals.ShowChapterEnd(true, null, () => _answers.Add("continue"), () => _answers.Add("more stories"));
        var (end, hand) = (_modals.Children[0], new Hand(_modals));
        var moreStories = Find(end, MessageKeys.StoryList);
        hand.Tap(Find(end, MessageKeys.Continue)); // after half a second
        hand.TapAtOnce(moreStories.Box.MidX, moreStories.Box.MidY);
        hand.Tap(moreStories);
        Assert.Equal(["continue", "more stories"], _answers);
    }

    [Fact]
    public void ABannerWithoutAPictureCountsAsClosed()
    {
        _modals.ShowBannerModal(null, () => _answers.Add("follow"), () => _answers.Add("close"));
        Assert.False(_modals.HasModals);
        _modals.ShowBannerModal(Texture.White, () => _answers.Add("follow"), () => _answers.Add("close"));
        _modals.CloseTopmost();
        Assert.Equal(["close", "close"], _answers);
    }

    [Fact]
    public void EnterClosesABannerAndLeavesItsLink()
    {
        _modals.ShowBannerModal(Texture.White, () => _answers.Add("follow"), () => _answers.Add("close"));
        var hand = new Hand(_modals);
        hand.Tap(0, 0); // beside it
        hand.Type("", EditKey.Enter);
        Assert.Equal(["close"], _answers);
    }

    private static Button Find(Control view, string caption) => view.All<Button>().First(button => button.Caption?.Text == caption);
}
