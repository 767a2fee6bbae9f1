using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public class ResourceSetTests
{
    [Fact]
    public void EverythingAskedForIsLoadedOnceAndHandedOutByItsType()
    {
        var set = new ResourceSet();
        set.Register<Words>("a");
        set.Register<Numbers>("a");
        set.Register<Words>("b", "c");
        set.Register<Words>("b@c");
        set.Register<Words>("");
        var loaded = 0;

        set.Load(() => loaded++);

        Assert.Equal(1, loaded);
        Assert.Equal("a", set.Get<string>("a"));
        Assert.Null(set.Get<int[]>("a"));
        Assert.Equal("b", set.Get<string>("b", "c"));
        Assert.Null(set.Get<string>("b"));
    }

    [Fact]
    public void WhileLoadingASetNeitherTakesNorGives()
    {
        var set = new ResourceSet();
        set.Register<Words>("now");
        set.Register<Later>("later");
        var loaded = 0;
        set.Load(() => loaded++);

        set.Register<Words>("too late");
        Assert.Null(set.Get<string>("now"));
        Assert.Equal(0, loaded);

        Later.Finish!();
        Later.Finish!();
        Assert.Equal(1, loaded);
        Assert.Equal("now", set.Get<string>("now"));
        Assert.Null(set.Get<string>("too late"));
    }

    [Fact]
    public void WhatIsMissingIsNamedAndDoesNotHoldUpTheOthers()
    {
        using var lines = new LogLines(Host.LogLevel.Warning);
        var set = new ResourceSet();
        set.Register<Numbers>("no such file");
        set.Register<Failing>("x");
        set.Register<Words>("y");
        var loaded = 0;

        set.Load(() => loaded++);

        Assert.Equal(1, loaded);
        Assert.Null(set.Get<string>("x"));
        Assert.Equal("y", set.Get<string>("y"));
        Assert.Single(lines, line => line.Contains("no such file"));
    }

    [Fact]
    public void ErrorsOfTheCallbackReachTheCaller()
    {
        var set = new ResourceSet();
        set.Register<Words>("x");

        Assert.Throws<InvalidOperationException>(() => set.Load(() => throw new InvalidOperationException("later")));
        Assert.Equal("x", set.Get<string>("x"));
    }

    [Fact]
    public void TheNextSetTakesOverWhatItNeedsAndWhatIsRecent()
    {
        var first = new ResourceSet();
        first.SetCacheSize<Words>(2);
        first.SetCacheSize<Numbers>(1);
        foreach (var name in new[] { "x", "y", "z", "unused", "shared" })
            first.Register<Words>(name);
        first.Load(() => { });
        foreach (var name in new[] { "y", "x", "y", "z" })
            Assert.Equal(name, first.Get<string>(name));

        var second = new ResourceSet();
        second.Register<Words>("shared");
        var own = second.Get<string>("shared");
        second.TakeOver(first, keepRecent: true);

        // The second set never loads: whatever it hands out was loaded by the first.
        Assert.Null(own);
        Assert.Equal(["shared", "y", "z"], new[] { "shared", "x", "y", "z", "unused" }.Where(name => second.Get<string>(name) != null));
        Assert.Equal(["x", "unused"], new[] { "shared", "x", "y", "z", "unused" }.Where(name => first.Get<string>(name) != null));

        var third = new ResourceSet();
        third.TakeOver(second, keepRecent: false);
        Assert.Null(third.Get<string>("y"));
        second.UnloadAll();
        Assert.Null(second.Get<string>("y"));
    }

    [Fact]
    public void NothingIsRecentWhileCachesAreOff()
    {
        var (first, second) = (new ResourceSet(), new ResourceSet());
        ResourceSet.CacheLimitsEnabled = false;
        first.SetCacheSize<Words>(2);
        ResourceSet.CacheLimitsEnabled = true;
        first.Register<Words>("x");
        first.Load(() => { });
        Assert.Equal("x", first.Get<string>("x"));

        second.TakeOver(first, keepRecent: true);

        Assert.Null(second.Get<string>("x"));
    }

    [Fact]
    public void AResourceThatArrivesAfterUnloadingIsFreed()
    {
        var set = new ResourceSet();
        set.Register<Later>("x");
        var completed = 0;
        set.Load(() => completed++);
        set.UnloadAll();
        Later.Finish!();

        Assert.Equal(1, completed);
        Assert.Null(Later.Last!.Resource);
    }

    private class Words : TypedResourceLoader<string>
    {
        public override void Load(string[] args, Action onComplete)
        {
            Resource = args[0];
            onComplete();
        }

        public override void Unload() => Resource = null;
    }

    private sealed class Numbers : TypedResourceLoader<int[]>
    {
        public override void Load(string[] args, Action onComplete) => onComplete();

        public override void Unload() => Resource = null;
    }

    private sealed class Later : Words
    {
        public static Action? Finish { get; private set; }

        public static Later? Last { get; private set; }

        public override void Load(string[] args, Action onComplete) => (Last, Finish) = (this, () => base.Load(args, onComplete));
    }

    private sealed class Failing : Words
    {
        public override void Load(string[] args, Action onComplete) => throw new InvalidOperationException("broken");
    }
}
