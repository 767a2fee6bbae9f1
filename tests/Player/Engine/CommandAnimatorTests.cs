using Xunit;
using static System.FormattableString;

namespace Storvane.Player.Tests;

public class CommandAnimatorTests
{
    private readonly CommandAnimator _animator = new(condition => condition == "yes");
    private readonly List<string> _calls = [];

    /// <summary>What was called since the last look.</summary>
    private string Calls
    {
        get
        {
            var text = string.Join(" ", _calls);
            _calls.Clear();
            return text;
        }
    }

    private void Event(string id, float time, EventKind kind = EventKind.Sets, string? condition = null) =>
        _animator.AddEvent(id, time, late => _calls.Add(late == 0 ? id : Invariant($"{id}+{late:0.###}")), condition, kind);

    private void Lerp(string id, float time, float duration, int order = 0) =>
        _animator.AddLerp(id, time, duration, progress => _calls.Add(Invariant($"{id}:{progress:0.###}")), order: order);

    [Fact]
    public void PlaysASectionInOrderAndStopsAtItsEnd()
    {
        Event("late", 2);
        Event("a", 0);
        Lerp("fade", 0, 1);
        Event("b", 0);
        Event("never", 0, condition: "no");
        Event("sometimes", 0, condition: "yes");
        Lerp("at once", 0, 0);
        _animator.AddSection();
        Event("too early", 1.9f);
        Event("next", 2);

        _animator.Tick(0);
        Assert.Equal("a fade:0 b sometimes at once:1", Calls);
        _animator.Tick(0);
        Assert.Equal("fade:0", Calls);

        // A second is 999 ms.
        _animator.Tick(1);
        Assert.Equal("fade:0.997 fade:0.998 fade:1", Calls);
        _animator.Tick(5);
        Assert.Equal("late", Calls);
        Assert.Equal(0, _animator.RemainingTime);
        _animator.Tick(5);
        Assert.False(_animator.SkipToEnd());
        Assert.Equal("", Calls);
        Assert.False(_animator.HasEvent("too early"));
        Assert.True(_animator.HasEvent("next"));
    }

    /// <summary>Sums of floats aren't exact: 0.1 + 0.6 is more than 0.7.</summary>
    [Fact]
    public void WhatFollowsAChangeComesAfterItsEnd()
    {
        for (var i = 0; i < 400; i++)
        {
            var (start, time) = (i / 20, 1 + i % 20);
            var (from, duration, end) = (start / 10f, time / 10f, (start + time) / 10f);
            var animator = new CommandAnimator();
            animator.AddLerp(null, from, duration, _ => _calls.Add("change"));
            animator.AddEvent(null, from + duration, _ => { });
            animator.AddEvent(null, end, _ => _calls.Add("cut"));
            animator.AddSection();
            animator.AddEvent("next page", end, _ => { });

            Assert.True(animator.HasEvent("next page"), $"{from} + {duration}");
            animator.SkipToEnd();
            Assert.Equal("cut", _calls[^1]);
        }
    }

    [Fact]
    public void LateLerpsHaveTheLastWord()
    {
        Lerp("shake", 0, 2, order: 17);
        Lerp("follow", 0, 2, order: 16);
        Lerp("over", 0, 0.5f, order: 1);
        Event("move", 1);

        _animator.Tick(1);
        Assert.EndsWith(" shake:0.5 follow:0.5 move follow:0.5 shake:0.5", Calls);
    }

    [Fact]
    public void AJumpRunsWhatLeadsToItsTarget()
    {
        Event("intro", 0);
        Event("question", 0, EventKind.Happens);
        Event("count", 1, EventKind.Counts);
        _animator.AddSection("after");
        Lerp("fade", 1, 2);
        Event("other question", 2, EventKind.Happens);
        Event("other count", 2, EventKind.Counts);
        Event("target", 2);
        Event("same time", 2);
        Event("later", 3);

        // Resumed: questions and counts of the target's own section run again.
        _animator.Jump("target", isPlaying: true);
        Assert.Equal("intro+1.999 fade:0 fade:0.5 other question other count target same time", Calls);

        // Ahead in the section: playback gets there by itself.
        _animator.Jump("later", isPlaying: true);
        Assert.Equal("", Calls);

        // Back: everything is built up again.
        _animator.Jump("count", isPlaying: true);
        Assert.Equal("intro+0.999 question+0.999 count", Calls);

        _animator.Jump("after", isPlaying: true);
        Assert.Equal("fade:0", Calls);
        _animator.Jump("unknown", isPlaying: true);
        Assert.Equal("", Calls);

        // Backwards in the same section, even if another event with the target's id is still ahead.
        _animator.AddEvent("target", 9, _ => { });
        _animator.Tick(5);
        _calls.Clear();
        _animator.Jump("target", isPlaying: true);
        Assert.Equal("intro+1.999 fade:0 fade:0.5 other question other count target same time", Calls);
    }

    [Fact]
    public void AJumpForwardsRunsTheRestOfTheSection()
    {
        Event("start", 0);
        Event("picture", 1);
        Event("question", 1, EventKind.Happens);
        Event("count", 1, EventKind.Counts);
        _animator.AddSection();
        Event("target", 3);

        _animator.Tick(0.5f);
        _animator.Leave("target");
        _animator.Jump("target", isPlaying: true);
        Assert.Equal("start+0.499 count picture+2 target", Calls);
    }

    [Fact]
    public void ALerpThatHasEndedDoesNotRunAgain()
    {
        Lerp("darken", 0, 1);
        Lerp("follow", 0, 1, order: 1);
        Event("light", 1);
        _animator.AddSection();
        Lerp("turn", 1, 1);
        Event("target", 2);
        Event("cut", 2);

        _animator.Tick(2);
        Assert.EndsWith("darken:1 follow:1 light follow:1", Calls);
        _animator.Tick(0);
        Assert.Equal("", Calls);
        _animator.Jump("target", isPlaying: true);
        Assert.Equal("turn:0 turn:0.997 turn:0.998 turn:1 target cut", Calls);
        _animator.Tick(0);
        Assert.Equal("", Calls);
    }

    [Fact]
    public void EventsCanJump()
    {
        _animator.AddEvent("go", 1, _ => _animator.Jump("target", isPlaying: true), kind: EventKind.Happens);
        Event("picture", 1);
        _animator.AddSection();
        Event("skipped", 2, EventKind.Happens);
        _animator.AddSection();
        Event("target", 5);
        Event("later", 6);

        _animator.Tick(2);
        Assert.Equal("picture target", Calls);
        _animator.Tick(0.9f);
        Assert.Equal("", Calls);
        _animator.Tick(0.2f);
        Assert.Equal("later", Calls);
    }

    [Fact]
    public void JumpsInACircleEnd()
    {
        _animator.AddEvent("there", 0, _ => _animator.Jump("back", isPlaying: true), kind: EventKind.Happens);
        _animator.AddSection();
        _animator.AddEvent("back", 0, _ => _animator.Jump("there", isPlaying: true), kind: EventKind.Happens);
        Event("alive", 1);

        _animator.Tick(0);
        _animator.Jump("back", isPlaying: true);
        Assert.True(_animator.HasEvent("alive"));
    }

    [Fact]
    public void OnlyAResetStopsTheOtherEvents()
    {
        _animator.AddEvent("broken", 0, _ => throw new InvalidOperationException("broken on purpose"));
        Event("goes on", 0);
        _animator.AddEvent("reset", 0, _ => _animator.Reset());
        Event("never", 0);

        _animator.Tick(0);
        _animator.Tick(1);
        Assert.Equal("goes on", Calls);
    }

    [Theory]
    [InlineData(float.PositiveInfinity)]
    [InlineData(float.NaN)]
    [InlineData(1e10f)]
    [InlineData(-1f)]
    public void TimesOutsideTheStepAreDropped(float time)
    {
        Event("never", time);
        Assert.False(_animator.HasEvent("never"));
        Assert.Equal(0, _animator.EndTime);
    }

    [Fact]
    public void CurvesStartAndEndWhereTheyShould()
    {
        foreach (var easing in Enum.GetValues<Easing>())
        {
            Assert.Equal(0, easing.Ease(0), 0.0011f);
            Assert.Equal(1, easing.Ease(1), 0.0011f);
        }
        Assert.Equal(0.3f, ((Easing)23).Ease(0.3f));
    }

    [Theory]
    [InlineData(Easing.EaseInOutQuad, 0.25f, 0.125f)]
    [InlineData(Easing.EaseInOutCubic, 0.75f, 0.9375f)]
    [InlineData(Easing.EaseInOutExpo, 0.25f, 0.015625f)]
    [InlineData(Easing.EaseInBack, 0.42f, -0.1f)]
    [InlineData(Easing.EaseOutBack, 0.58f, 1.1f)]
    [InlineData(Easing.EaseInOutBack, 0.25f, -0.0997f)]
    [InlineData(Easing.EaseInOutSine, 0.5f, 0.5f)]
    [InlineData(Easing.EaseOutBounce, 0.5f, 0.765625f)]
    [InlineData(Easing.EaseInOutBounce, 0.5f, 0.5f)]
    public void CurvesBend(Easing easing, float progress, float expected) => Assert.Equal(expected, easing.Ease(progress), 0.001f);
}
