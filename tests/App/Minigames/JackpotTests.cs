using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests;

public sealed class JackpotTests : IDisposable
{
    private readonly Gambler _gambler = new();

    public JackpotTests() => BuiltInTexts.SetLanguage("English");

    public void Dispose() => _gambler.Dispose();

    [Theory]
    [InlineData("heart")]
    [InlineData(null)]
    public void AWinShowsOneSymbolAndCountsItsPoints(string? symbol)
    {
        _gambler.Play = () => Task.FromResult(Gambler.Result(250, symbol));
        _gambler.PlayRound();
        Assert.Single(_gambler.Symbols.Distinct());
        Assert.Equal(symbol ?? _gambler.Symbols[0], _gambler.Symbols[0]);

        _gambler.Tap();
        _gambler.Wait(14);
        _gambler.Tap();
        Assert.Contains("250 pts", _gambler.Texts);
        _gambler.Jackpot.SetPoints(1250);
        Assert.Contains("1250", _gambler.Texts);
        Assert.Equal(["play"], _gambler.Told);

        _gambler.Wait(2);
        _gambler.Tap();
        _gambler.Wait(0.1);
        Assert.Equal(["play", "end"], _gambler.Told);
        Assert.Contains("Tap to play", _gambler.Texts);
    }

    [Fact]
    public void ALossShowsDifferentNeighbours()
    {
        _gambler.Play = () => Task.FromResult(Gambler.Result(0, "heart"));
        for (var round = 0; round < 30; round++)
        {
            _gambler.PlayRound();
            Assert.NotEqual(_gambler.Symbols[0], _gambler.Symbols[1]);
            Assert.NotEqual(_gambler.Symbols[1], _gambler.Symbols[2]);
            Assert.Contains("Next time!", _gambler.Texts);
            _gambler.Wait(3);
            _gambler.Tap();
        }
    }

    [Fact]
    public void AFailedPlayCanBeTriedAgain()
    {
        var answer = new TaskCompletionSource<MinigameStartResult>();
        _gambler.Play = () => answer.Task;
        _gambler.Tap();
        _gambler.Tap();
        _gambler.Wait(1);
        Assert.DoesNotContain("Tap to play", _gambler.Texts);

        answer.SetException(new ClientException("no line"));
        _gambler.Wait(0.1);
        Assert.Contains("Tap to play", _gambler.Texts);
        _gambler.Tap();
        Assert.Equal(["play", "play"], _gambler.Told);
    }

    /// <summary>Left with one reel stopped, or with the last one about to settle.</summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(3, 1.3)]
    public void ARoundThatWasLeftGoesOnLater(int reels, double seconds)
    {
        _gambler.Play = () => Task.FromResult(Gambler.Result(5, "chan"));
        for (var tap = 0; tap <= reels; tap++)
            _gambler.Tap();
        _gambler.Wait(seconds);
        _gambler.Jackpot.Stop();
        _gambler.Wait(0.6);
        Assert.False(_gambler.Jackpot.Visible);
        Assert.Equal(["play", "exit"], _gambler.Told);

        _gambler.Open();
        _gambler.Wait(0.6);
        for (var reel = 0; reel < 3; reel++)
            _gambler.Tap();
        _gambler.Wait(18);
        Assert.Equal(["chan", "chan", "chan"], _gambler.Symbols);

        // Whoever leaves after the show gets their points first.
        _gambler.Jackpot.Stop();
        _gambler.Wait(0.6);
        Assert.Equal(["play", "exit", "end", "exit"], _gambler.Told);
    }

    [Fact]
    public void NobodyLeavesOrPlaysBeforeTheirPointsAreBooked()
    {
        var booked = new TaskCompletionSource();
        _gambler.Book = () => booked.Task;
        _gambler.PlayRound();
        _gambler.Wait(3);
        _gambler.Tap();
        _gambler.Tap();
        _gambler.Jackpot.Stop();
        _gambler.Wait(1);
        Assert.Equal(["play", "end"], _gambler.Told);

        booked.SetResult();
        _gambler.Wait(0.1);
        _gambler.Jackpot.Stop();
        _gambler.Wait(0.6);
        Assert.Equal(["play", "end", "exit"], _gambler.Told);
    }

    [Fact]
    public void TheSpeakerTurnsItsSoundOnAndOff()
    {
        TapSpeaker();
        Assert.Equal(0, _gambler.Preferences.GetInt("jackpot.mute"));
        // The music is made beside the frames.
        Patience.Until(IsHeard);

        // Whoever goes back to the story reads it in peace.
        _gambler.Jackpot.Stop();
        _gambler.Wait(0.6);
        _gambler.Mix.Hear(0.5);
        Assert.False(IsHeard());
        _gambler.Open();
        _gambler.Wait(0.6);
        Assert.True(IsHeard());

        TapSpeaker();
        Assert.Equal(1, _gambler.Preferences.GetInt("jackpot.mute"));
        _gambler.Mix.Hear(0.5);
        Assert.False(IsHeard());

        void TapSpeaker() => _gambler.Tap(0.93f, 0.96f);

        bool IsHeard()
        {
            _gambler.Wait(0.1);
            return _gambler.Mix.Hear(0.1).Peak() > 0.01;
        }
    }

    [Fact]
    public void WithoutAPlayItTellsWhenToComeBack()
    {
        _gambler.Jackpot.SetAvailable(false, DateTimeOffset.UtcNow.AddHours(30));
        _gambler.Tap();
        Assert.Empty(_gambler.Told);
        Assert.Contains(_gambler.Texts, text => text.StartsWith("The next play is ready in 29:59:", StringComparison.Ordinal));
    }
}
