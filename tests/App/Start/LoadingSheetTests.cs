using SkiaSharp;
using Storvane.App.Tests.Menu;
using Storvane.Host;
using Storvane.Player;
using Storvane.Service;
using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests.Start;

/// <summary>The loading screen in windows of all shapes, to be looked at.</summary>
public sealed class LoadingSheetTests
{
    [Theory]
    [InlineData("upright", 540, 960)]
    [InlineData("wide", 1280, 720)]
    [InlineData("narrow", 300, 960)]
    public void ShowsHowMuchHasCome(string shape, int width, int height)
    {
        var loading = new LoadingUI(new CachedWebProvider());
        var screen = new Screen();
        screen.Add(loading);
        using var picture = SKSurface.Create(new SKImageInfo(width, height));
        loading.SetVisible(true);
        loading.ShowDownloadProgress(new DownloadProgress(12_800, 20_480));
        for (var frame = 0; frame < 4; frame++)
        {
            screen.Update(new Input(), 1);
            screen.Draw(picture.Canvas, width, height);
        }
        Pictures.Save($"loading-{shape}", picture.Snapshot());
        Assert.Contains($"{12.5}MB / 20MB", screen.Words());
    }

    [Theory]
    [InlineData("upright", 540, 960)]
    [InlineData("narrow", 300, 960)]
    public async Task ALongSilenceLeavesAWayOut(string shape, int width, int height)
    {
        using var silent = new RequestRunner(1, new SilentHandler());
        var loading = new LoadingUI(new CachedWebProvider()) { Services = [silent] };
        var screen = new Screen();
        screen.Add(loading);
        loading.SetVisible(true);
        var asked = silent.Send(new HttpRequestMessage(HttpMethod.Get, "http://service/"));
        using var picture = SKSurface.Create(new SKImageInfo(width, height));
        for (var second = 0; second < 12; second++)
        {
            Assert.Equal(second > 9, screen.All<Dialog>().Any());
            screen.Update(new Input(), 1);
            screen.Draw(picture.Canvas, width, height);
        }
        Pictures.Save($"silence-{shape}", picture.Snapshot());
        screen.All<Button>().Last().Clicked!();
        await Assert.ThrowsAsync<HttpRequestException>(() => asked);
        screen.Update(new Input(), 1);
        Assert.False(screen.All<ModalUI>().Single().HasModals);
    }

    [Fact]
    public async Task WhoeverLeavesASilentStrangerStillGetsTheAnswer()
    {
        var (loading, strangersPage, screen) = (new LoadingUI(new CachedWebProvider()), new ModalUI(), new Screen());
        screen.Add(loading, strangersPage);
        var (answer, late) = (new TaskCompletionSource<int>(), 0);
        var waiting = loading.WaitFor(answer.Task, given => late = given);
        strangersPage.OpenModal(new Dialog(null, "Read this first."));
        Pass(seconds: 20);
        Assert.Empty(loading.All<Dialog>());
        strangersPage.CloseAll();
        Pass(seconds: 10);
        loading.All<Dialog>().Single().All<Button>().Last().Clicked!();
        Assert.Equal((0, false), (await waiting, loading.IsBusy));
        answer.SetResult(7);
        Assert.Equal(7, late);

        void Pass(int seconds)
        {
            for (; seconds > 0; seconds--)
                screen.Update(new Input(), 1);
        }
    }

    [Fact]
    public async Task NewsDontWaitForTheirPicture()
    {
        var pictures = new LatePictures();
        var loading = new LoadingUI(pictures);
        var hand = new Hand(loading);
        Assert.False(await loading.ShowAnnouncement("", "\n", null));

        var thread = new MainThread();
        using var here = thread.Enter();
        var read = loading.ShowAnnouncement("Welcome", "", "a");
        Assert.Equal("Welcome", See<Label>().Text);
        Assert.Empty(loading.All<Image>());
        pictures.Come();
        var picture = See<Image>().Texture!;
        hand.Look();
        hand.Tap(See<Button>());
        for (var frame = 0; frame < 15; frame++)
            hand.Do(new Input());
        thread.Continue();
        Assert.Equal((true, true), (read.IsCompletedSuccessfully, picture.Disposed));

        T See<T>() where T : Control
        {
            Patience.Until(() =>
            {
                thread.Continue();
                return loading.All<ModalAnnouncement>().Any(news => news.All<T>().Any());
            });
            return loading.All<ModalAnnouncement>().Single().All<T>().First();
        }
    }

    private sealed class LatePictures : ResourceProvider
    {
        public Action Come { get; private set; } = () => { };

        protected override void LoadDataImplementation(string path, Action<byte[]?> onLoaded) =>
            Come = () => LoadData(new MenuStage.Picture(), path, onLoaded);
    }

    private sealed class SilentHandler : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            await Task.Delay(Timeout.Infinite, cancellation);
            return new HttpResponseMessage();
        }
    }

    [Fact]
    public void WhileItIsBusyNothingCanBePressed()
    {
        using var stage = new MenuStage();
        var pressed = false;
        stage.Story.Modals.ShowChapterEnd(false, () => { }, () => pressed = true, () => { });
        var loading = new LoadingUI(new CachedWebProvider()) { Curtain = { Visible = false } };
        loading.SetVisible(false);
        var hand = new Hand(stage.Story, loading);
        var work = new TaskCompletionSource();
        var busy = loading.Busy(() => work.Task);
        var next = stage.Story.Modals.All<Button>().First();
        hand.Tap(next);
        using var picture = SKSurface.Create(new SKImageInfo(540, 960));
        Backdrop.Dawn(picture.Canvas, 540, 960);
        hand.Screen.Draw(picture.Canvas, 540, 960);
        Pictures.Save("busy", picture.Snapshot());
        Assert.False(pressed);
        work.SetResult();
        stage.Thread.Continue();
        hand.Tap(next);
        Assert.True(busy.IsCompleted && pressed);
    }
}
