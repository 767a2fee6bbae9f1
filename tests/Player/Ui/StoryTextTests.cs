using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests.Ui;

public sealed class StoryTextTests
{
    [Theory]
    [InlineData("the quick brown fox jumps", 10, "the quick|brown fox|jumps")]
    [InlineData("hello world", 5, "hello|world")]
    [InlineData("one\ntwo", 20, "one|two")]
    [InlineData("ab  cd", 3, "ab |cd")]
    [InlineData("abcdefghij klm", 4, "abcd|efgh|ij|klm")]
    [InlineData("いろは🏮に", 4, "いろは|🏮に")]
    [InlineData("", 5, "")]
    public void BacklogLinesBreakAtSpacesAndLoseNothing(string text, int charsPerLine, string lines) =>
        Assert.Equal(lines, string.Join('|', DynamicVScrollText.Split(text, charsPerLine)));

    [Theory]
    [InlineData("Ann: Hi\nNote: rain\n\nBo: So?\n", "Ann:+ Hi|+Note: rain|Bo:+ So?")]
    [InlineData("Ann: あの手紙、だれが忘れたのか\nな。\n雨。\n", "Ann:+ あの手紙、だれが忘れたのか\nな。|+雨。")]
    [InlineData("午前一時半。港には、雨とあなただけ。\n\n時刻表の\n\n", "+午前一時半。港には、雨とあなただけ。|+時刻表の")]
    public void TheBacklogKnowsItsEntriesAndWhoSpeaks(string text, string entries) =>
        Assert.Equal(entries, string.Join('|', BacklogEntry.Read(text, ["Bo", "Ann"]).Select(entry => $"{entry.Speaker}+{entry.Text}")));

    [Theory]
    [InlineData("a <b>b</b> <color=#fff>c</color><size=3>d</size>", "a b cd")]
    [InlineData("<u>a</u> < b", "<u>a</u> < b")]
    public void TheBacklogDropsTagsOfStyle(string text, string shown) => Assert.Equal(shown, BacklogUI.StripMarkup(text));

    [Fact]
    public void ALongBacklogLosesAllItsTags() =>
        Assert.DoesNotContain("<", BacklogUI.StripMarkup(string.Concat(Enumerable.Repeat("<b>a</b>", 2000))));

    [Fact]
    public void ALineTypesItselfOutAndATapCompletesIt()
    {
        var box = new GameTextUI();
        var hand = new Hand(box);
        box.SetText("Last <b>stop</b>, everybody out.");
        box.SetPanelActive(true);
        hand.Do(new Input());
        Assert.False(box.IsTextComplete);
        Assert.True(box.CompleteText());
        Assert.False(box.CompleteText());
        box.SetText("Again");
        hand.Do(new Input());
        Assert.False(box.IsTextComplete);
        for (var i = 0; i < 2; i++)
            hand.Do(new Input());
        Assert.True(box.IsTextComplete); // 5 letters at 100 a second
        box.SetText("And again");
        box.SetPanelActive(false);
        Assert.True(box.IsTextComplete);
    }

    [Fact]
    public void AnAnswerCanBeTypedAtOnce()
    {
        var answers = new List<string>();
        var box = new GameTextUI { SubmitHandler = answers.Add };
        box.SetText("Your <b>name</b>");
        Assert.Contains("Your <b>name</b>", box.All<Label>().Select(label => label.Text));
        box.SetPanelActive(true);
        var hand = new Hand(box);
        hand.Do(new Input());
        hand.Type("Ми");
        hand.Type("ра", EditKey.Enter);
        Assert.Equal(["Мира"], answers);
    }

    [Fact]
    public void ALongLineHasRoom()
    {
        var view = new GameUIView();
        var hand = new Hand(view);
        view.TextBox.SetText(string.Concat(Enumerable.Repeat("All the lamps on the hill. ", 60)));
        view.TextBox.CompleteText();
        view.TextBox.SetPanelActive(true);
        hand.Look();
        Assert.Empty(hand.Screen.TextsWithoutRoom());
    }

    [Fact]
    public void LabelsFollowTheLanguage()
    {
        var label = new Label("GREETING", Theme.Body);
        LocalizedText.SetI18N(new Dictionary<string, string?>());
        LocalizedText.LocalizeLabel(label);
        Assert.Equal("GREETING", label.Text);
        LocalizedText.SetI18N(new Dictionary<string, string?> { ["GREETING"] = new('a', 30_000) });
        Assert.Equal(20_000, label.Text.Length);
        LocalizedText.SetI18N(new Dictionary<string, string?> { ["GREETING"] = "Good\\nmorning", ["EMPTY"] = "" });
        Assert.Equal("Good\nmorning", label.Text);
        Assert.Equal(("", false), (new LocalizedText("EMPTY").Value, LocalizedText.HasWords("EMPTY")));
        LocalizedText.SetBuiltIn(new Dictionary<string, string> { ["EMPTY"] = "Hello" });
        Assert.Equal(("Hello", true), (new LocalizedText("EMPTY").Value, LocalizedText.HasWords("EMPTY")));
        LocalizedText.Unregister(label);
        LocalizedText.SetI18N(new Dictionary<string, string?>());
        Assert.Equal("Good\nmorning", label.Text);
    }

    [Fact]
    public void ABuiltInPictureIsHeldOnlyWhileItShows()
    {
        var resources = new BuiltInResources(typeof(StoryTextTests).Assembly);
        var (picture, missing) = (new DynamicImage(resources, "dot.png"), new DynamicImage(resources, "nothing.png"));
        var hand = new Hand(picture, missing);
        hand.Do(new Input());
        var texture = picture.Texture!;
        Assert.Equal((3, 2), (texture.Width, texture.Height));
        Assert.Same(Texture.Black, missing.Texture);
        picture.Visible = missing.Visible = false;
        hand.Do(new Input());
        Assert.Null(picture.Texture);
        Assert.True(texture.Disposed);
        Assert.False(Texture.Black.Disposed);
    }

    [Fact]
    public void EachTapPlaysOneEffect()
    {
        var effect = new TapEffect();
        var hand = new Hand(effect);
        hand.TapAtOnce(10, 10);
        hand.Do(new Input());
        hand.TapAtOnce(500, 10);
        Assert.Equal(2, effect.Count);
        Assert.False(hand.Screen.Covers(Hand.Pixel(10, 10)));
        effect.Enabled = false;
        hand.TapAtOnce(10, 10);
        Assert.Equal(2, effect.Count);
    }
}
