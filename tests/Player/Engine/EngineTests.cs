using System.Numerics;
using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public class EngineTests
{
    private readonly Input _input = new();
    private readonly Engine _engine;
    private readonly Probe _probe = new();

    public EngineTests()
    {
        _engine = new Engine(_input) { Screen = (100, 50) };
        _engine.RegisterModule(_probe);
        SlowLoader.Forget();
    }

    private static CommandState Step(string id, params Command?[] commands) => new() { id = id, commands = commands };

    private void Frame(float seconds = 0.1f)
    {
        _engine.Update(seconds);
        _input.NextFrame();
    }

    [Fact]
    public void HoldsTimeForTwoFramesAfterAStepHasBegun()
    {
        _engine.SetChapter(new Chapter { states = [Step("one", new Command { id = "a" }, new Command { id = "b", startTime = 1 })] });
        _probe.Calls.Clear();
        _engine.Load(null);
        Assert.Equal(["begin 2", "begin 2"], _probe.Calls);

        for (var i = 0; i < 4; i++)
            Frame();
        Assert.Equal([0, 0, 0.1f, 0.1f], _probe.Times[^4..]);
        Assert.True(_engine.HasId("one") && _engine.HasId("b") && !_engine.HasId("c"));
    }

    [Fact]
    public void PreparesOneStepAtATimeAndCanBeInterrupted()
    {
        var ready = 0;
        _engine.SetChapter(new Chapter { states = [Step("slow", new AddObject { objectID = "slow" }, new Command { id = "end" })] });
        _engine.Load("end", () => ready++);
        Assert.True(_engine.IsPreparing);

        _engine.Jump("slow");
        _engine.Load("slow", () => ready++);
        Assert.Equal((1, 1), (ready, SlowLoader.Pending.Count));

        // Another chapter takes over before the first has loaded: that one must not move it.
        _engine.SetChapter(new Chapter { states = [Step("other", new Command { id = "end", startTime = 9 })] });
        _engine.Load(null);
        _probe.Calls.Clear();
        SlowLoader.Finish();
        Frame();
        Assert.Equal(2, ready);
        Assert.Empty(_probe.Calls);
        Assert.Empty(SlowLoader.Loaded);
        Assert.True(_engine.IsPlaying);
    }

    [Fact]
    public void NoEventRunsAfterTheChapterIsReplaced()
    {
        var calls = new List<string>();
        _engine.RegisterModule(new General(_engine));
        _engine.RegisterExtraCommand<HideText>(null, _ => _engine.SetChapter(null));
        _engine.RegisterExtraCommand<Text>(null, text => calls.Add(text.text!));
        _engine.SetChapter(new Chapter { states = [Step("one", new Text { text = "a" }, new HideText(), new Text { text = "b" })] });
        _engine.Load(null);
        Assert.Equal(["a"], calls);
    }

    [Fact]
    public void StepsShareWhatBothNeed()
    {
        _engine.SetChapter(new Chapter
        {
            states = [Step("1", Add("tree"), Add("dog")), Step("2", Add("tree")), Step("3")],
        });
        foreach (var (step, loaded) in new[] { ("1", "dog,tree"), ("2", "tree"), ("3", "") })
        {
            _engine.Load(step);
            SlowLoader.Finish();
            Assert.Equal(loaded, string.Join(",", SlowLoader.Loaded.Order()));
        }
        Assert.Equal(2, SlowLoader.Started);

        static AddObject Add(string id) => new() { objectID = id };
    }

    [Fact]
    public void StepsThatLeadToEachOtherDontHoldUpTheFrame()
    {
        _engine.RegisterModule(new General(_engine));
        _engine.SetChapter(new Chapter { states = [Step("a", new Jump { nextID = "b" }), Step("b", new Jump { nextID = "a" })] });
        _engine.Load("a");
        Frame();
        Assert.True(_engine.IsPlaying);
    }

    [Fact]
    public void FailingModulesAreReportedOnceAndTheOthersGoOn()
    {
        using var log = new LogLines();
        _engine.UnregisterModule(_probe);
        _engine.RegisterModule(new Broken());
        _engine.RegisterModule(new Failing());
        _engine.RegisterModule(_probe);

        Frame();
        Frame();

        Assert.Equal(2, _probe.Times.Count);
        Assert.Single(log, line => line.Contains("Broken module") && line.Contains("on purpose"));
        Assert.Single(log, line => line.Contains("Failing module"));
    }

    [Fact]
    public void KeepsOneModuleOfEachClass()
    {
        var second = new Probe();
        _engine.RegisterModule(second);
        Assert.Same(_probe, _engine.Find<Probe>());
        _engine.RegisterModule(second, replace: true);
        Assert.Same(second, _engine.Find<Probe>());

        var first = new Failing();
        _engine.RegisterModule(first, order: -100);
        Assert.Same(first, _engine.Find<IModule>());
    }

    [Fact]
    public void OnlyFreeTapsReachTheStory()
    {
        var taps = new List<Tap>();
        _engine.RegisterExtraInput(TakeOnce);

        Tap(120, 10);
        _engine.IsPointerOverControls = () => true;
        Tap(10, 10);
        _engine.IsPointerOverControls = () => false;
        _probe.IsBusy = true;
        Tap(10, 10);
        _probe.IsBusy = false;
        Assert.Empty(taps);

        Tap(10.7f, 20);
        Tap(10, 10);
        Assert.Equal([new Tap(10, 20, 100, 50)], taps);

        // The space key is a tap on no object, unless it is typed or something lies over the story.
        _engine.RegisterExtraInput(TakeOnce);
        _engine.IsCovered = () => true;
        PressSpace();
        _engine.IsCovered = () => false;
        _input.TextEntry = new SkiaSharp.SKRectI(0, 0, 9, 9);
        PressSpace();
        _input.TextEntry = null;
        PressSpace();
        Assert.Equal(new Tap(-1, -1, 100, 50), taps[^1]);
        Assert.Equal(2, taps.Count);

        void PressSpace()
        {
            _input.Space = true;
            Frame();
        }

        void Tap(float x, float y)
        {
            _input.Pointer = new Vector2(x, y);
            _input.WentDown = true;
            Frame();
        }

        bool TakeOnce(Tap tap)
        {
            taps.Add(tap);
            _engine.UnregisterExtraInput(TakeOnce);
            return true;
        }
    }

    [Fact]
    public void ReportsChangedVariablesOnce()
    {
        _engine.Variables["a"] = "1";
        Frame();
        _engine.Variables["a"] = "1";
        Frame();
        _engine.Variables["a"] = "2";
        Frame();
        Frame();
        Assert.Equal(["a=1", "a=2"], _probe.Calls);
    }

    [Fact]
    public void ExtraCommandsApplyOncePerStart()
    {
        var calls = new List<string>();
        _engine.RegisterExtraCommand<HideText>(_ => calls.Add("replaced"), null);
        _engine.RegisterExtraCommand<HideText>(_ => calls.Add("prepare"), command => calls.Add(command.id!));
        _engine.SetChapter(new Chapter
        {
            states = [Step("one", new HideText { id = "a" }, new HideText { id = "a" }, new HideText { id = "b", startTime = 1 })],
        });
        _engine.Load(null);
        Assert.Equal(["prepare", "prepare", "prepare", "a"], calls);
        _engine.SkipToEnd();
        Assert.Equal("b", calls[^1]);
    }

    [Fact]
    public void NamesChoicesByTheirPlace()
    {
        Choice[] choices = [new(), new() { purchaseID = "gem" }, new PremiumChoice(), new()];
        _engine.SetChapter(new Chapter
        {
            id = "c",
            states = [Step("1"), Step("2", choices[0], choices[1], choices[2]), Step("3"), Step("4", null, choices[3])],
        });
        Assert.Equal(["choice_c_0_0", "gem", "choice_c_0_1", "choice_c_1_0"], choices.Select(choice => choice.purchaseID));
    }

    /// <summary>Records the engine's calls, and needs a slow resource for every object.</summary>
    private sealed class Probe : IModule
    {
        public List<string> Calls { get; } = [];
        public List<float> Times { get; } = [];
        public bool IsBusy { get; set; }

        void IModule.Preload(IReadOnlyList<Command> commands, IPreloader preloader)
        {
            foreach (var command in commands.OfType<AddObject>())
                preloader.Register<SlowLoader>(command.objectID!);
        }

        void IModule.BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources) =>
            Calls.Add($"begin {commands.Count}");

        void IModule.UpdateModule(CommandAnimator animator, float dt) => Times.Add(dt);

        void IModule.OnVariablesChanged(IReadOnlyDictionary<string, string> variables) =>
            Calls.AddRange(variables.Select(pair => $"{pair.Key}={pair.Value}"));
    }

    private class Broken : IModule
    {
        void IModule.UpdateModule(CommandAnimator animator, float dt) => throw new InvalidOperationException("broken on purpose");
    }

    private sealed class Failing : Broken;

    private sealed class SlowLoader : ResourceLoader
    {
        public static readonly List<Action> Pending = [];
        public static readonly List<string> Loaded = [];
        private string? _name;

        public static int Started { get; private set; }

        public override bool IsLoaded => _name is not null;

        public override Type ResourceType() => typeof(string);

        public static void Forget()
        {
            Started = 0;
            Pending.Clear();
            Loaded.Clear();
        }

        public static void Finish()
        {
            var pending = Pending.ToArray();
            Pending.Clear();
            foreach (var finish in pending)
                finish();
        }

        public override void Load(string[] args, Action onComplete)
        {
            Started++;
            Pending.Add(() =>
            {
                Loaded.Add(_name = args[0]);
                onComplete();
            });
        }

        public override void Unload() => Loaded.Remove(_name!);
    }
}
