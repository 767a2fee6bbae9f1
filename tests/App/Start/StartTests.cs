using Xunit;

namespace Storvane.App.Tests;

/// <summary>From the program's start to the story and back again, with all that can come between.</summary>
public sealed class StartTests : IDisposable
{
    private readonly Evening _evening = new();

    public void Dispose() => _evening.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverLeavesInTheMiddleComesBackToTheSameLine(bool killed)
    {
        _evening.Begin().ReadTo("The tram came.");
        _evening.Frames(25); // two seconds and a bit
        var backlog = _evening.Backlog;
        _evening.Close(killed);

        _evening.Open();
        _evening.See("The tram came.");
        Assert.Equal(backlog, _evening.Backlog);
        _evening.ReadTo("Hello, Ada.");
    }
}
