using System.Security.Cryptography;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player.Commands;
using Xunit;

namespace Storvane.Player.Tests;

/// <summary>Reads random chapters with random moves and resumes them again and again: everything must look as it was left.</summary>
public sealed class WanderingTests : IDisposable
{
    private const int Chapters = 60;

    /// <summary>After so many moves without a new place, the story is stuck.</summary>
    private const int Patience = 15;

    private readonly string _folder = Directory.CreateTempSubdirectory("wandering").FullName;

    public WanderingTests() => RandomScene.Load();

    public void Dispose()
    {
        ResourceProvider.Current = null;
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void FindEverythingAsTheyLeftIt()
    {
        for (var seed = 0; seed < Chapters; seed++)
        {
            var chapter = RandomChapter.Write(seed);
            var random = new Random(seed);
            var moves = new List<string>();
            var lastReport = 0;
            var left = new Visit(chapter, _folder, random).Begin();
            while (moves.Count < 40 && !left.HasEnded)
            {
                var place = left.Save;
                moves.Add(left.Move());
                lastReport = left.Save == place ? lastReport : moves.Count;
                Assert.True(moves.Count - lastReport < Patience, $"Chapter {seed} leads nowhere.\n{Describe()}");
                if (random.Next(3) == 0)
                    continue;

                left.Look();
                var back = left.Return();
                Assert.True(left.Sight == back.Sight, $"Chapter {seed} isn't as it was left.\n{Describe()}\n\nFound: {back.Sight}");
                if (random.Next(2) == 0)
                    left = back;
            }

            string Describe() => $"{RandomChapter.Describe(chapter)}\n\nMoves: {string.Join(", ", moves)}\n"
                + $"Place: {left.Save?.Position}\n\nLeft: {left.Sight}";
        }
    }

    /// <summary>
    /// The cat jumps before it is seen. The hen stays as she is dressed, and as a talk has left her. The dog has only one of its costumes
    /// on, although the room knows both.
    /// </summary>
    [Fact]
    public void FindARoomTheSameFromWhereverTheyCome()
    {
        Command[] hall =
        [
            new AddObject { objectID = "cat", descriptionID = "cat" },
            new SetObjectVars { objectID = "cat", variables = new() { ["outfit"] = "fine" } },
            new AddObject { objectID = "dog", descriptionID = "other dog" },
            new AddObject { objectID = "hen", descriptionID = "hen" },
            new SetObjectVars { objectID = "hen", variables = new() { ["outfit"] = "fine", ["expression"] = "sad" } },
            new AnimateObject { objectID = "hen", animation = "bow", time = 1 },
            new AIChat { objectID = "hen" },
            new WaitInput { startTime = 1, nextID = "room" },
        ];
        Command[] room =
        [
            new AddObject { id = "room", objectID = "dog", descriptionID = "dog", startTime = 1 },
            new AddObject { objectID = "dog", descriptionID = "other dog", condition = "x == 1", startTime = 1 },
            new AddObject { objectID = "hen", descriptionID = "hen", startTime = 1 },
            new AddObject { objectID = "cat", descriptionID = "cat", startTime = 1 },
            new AnimateObject { objectID = "cat", animation = "jump", startTime = 1 },
            new SetObjectVars { objectID = "cat", variables = new() { ["outfit"] = "fine" }, startTime = 1 },
            new WaitInput { startTime = 1 },
        ];
        var asPage = Read([.. hall, .. room]);
        var asStep = Read(hall, room);
        Assert.Equal(asPage.Sight, asStep.Sight);
        Assert.Equal(asPage.Sight, asPage.Return().Sight);
        Assert.Equal(asStep.Sight, asStep.Return().Sight);

        Visit Read(params Command[][] steps)
        {
            var states = steps.Select((commands, i) => new CommandState { id = i == 0 ? "hall" : "room", commands = commands });
            var visit = new Visit(new Chapter { states = [.. states] }, _folder, new Random(0)).Begin();
            visit.Talk("glad");
            visit.GoOn();
            return visit;
        }
    }

    [Theory]
    [InlineData("{")]
    [InlineData("""{"hen":null}""")]
    [InlineData("""{"hen":{"Description":"hen","Characters":null}}""")]
    [InlineData("""{"hen":{"Description":"hen","Characters":{"body":null}}}""")]
    [InlineData("""{"hen":{"Description":"hen","Characters":{"body":{"Borrowed":[null,["nowhere"]],"Motions":[null]}}}}""")]
    public void FindEveryoneDespiteADamagedSave(string scene)
    {
        Command[] commands = [new AddObject { objectID = "hen", descriptionID = "hen" }, new WaitInput()];
        var chapter = new Chapter { states = [new CommandState { id = "room", commands = commands }] };
        var visit = new Visit(chapter, _folder, new Random(0)).Begin("room", new() { [StepNotes.Variable] = $"\t\t{scene}" });
        visit.Look();
        Assert.Contains("\nhen ", visit.Sight);
    }

    /// <summary>A reader with a scene and a backlog, from one opening of the chapter to the next.</summary>
    private sealed class Visit
    {
        private const int Size = 100;

        private readonly Chapter _chapter;
        private readonly string _folder;
        private readonly Random _random;
        private readonly Reader _reader;
        private readonly Backlog _backlog;
        private readonly WorldObject _world = new("world");
        private Scene2D? _scene;

        /// <summary>From an earlier visit, until this one has its own.</summary>
        private (string Position, Dictionary<string, string> Variables)? _oldSave;

        public Visit(Chapter chapter, string folder, Random random)
        {
            (_chapter, _folder, _random) = (chapter, folder, random);
            _reader = new Reader(chapter, NewScene);
            _reader.Content.SetExpression = (id, mood) => _scene!.SetObjectVariable(id, "expression", mood);
            _backlog = new Backlog(_reader.Engine, new LocalStore(folder), wrapLines: false);
            _reader.Engine.RegisterModule(_backlog);
        }

        public bool HasEnded => _reader.Reports.Contains("chapter end");

        public (string Position, Dictionary<string, string> Variables)? Save => _reader.Save ?? _oldSave;

        /// <summary>
        /// Page, picture, variables and backlog. Reads the variables one by one, because the engine takes any use of their dictionary for a
        /// change.
        /// </summary>
        public string Sight => string.Join('\n',
        [
            _reader.TextBox ? _reader.Line : "",
            $"options {string.Join(", ", _reader.Questions.Select(question => question.Text))}",
            $"dialogs {_reader.Popups.Count}, talks {_reader.Chat is not null}",
            $"camera {_scene!.Camera.Root.Position} {_scene.Camera.Root.Scale}",
            .. _scene.Objects.Where(pair => pair.Value.Visible).OrderBy(pair => pair.Value.Order)
                .Select(pair => Describe(pair.Key, pair.Value)),
            .. RandomChapter.Variables.Select(name => $"{name}={_reader.Engine.EvaluateValue(name)}"),
            $"pixels {Convert.ToHexString(SHA1.HashData(Draw()))}",
            _backlog.GetText(),
        ]);

        public Visit Begin(string? position = null, Dictionary<string, string>? variables = null)
        {
            _backlog.Load("backlog");
            _backlog.Clear();
            _reader.Start(position, variables);
            return this;
        }

        /// <summary>Waits until the page has played.</summary>
        public void Look()
        {
            for (var quiet = 0f; quiet < RandomChapter.PageTime;)
            {
                var (save, seconds) = (_reader.Save, _random.Next(1, 40) / 100f);
                _reader.Frame(seconds);
                quiet = _reader.Save == save ? quiet + seconds : 0;
            }
        }

        public void Talk(string mood)
        {
            Look();
            _reader.Talk(yes: true, mood);
        }

        /// <summary>Reads the page and the next one.</summary>
        public void GoOn()
        {
            Look();
            _reader.GoOn();
            Look();
        }

        /// <summary>Comes back to the place that was saved last.</summary>
        public Visit Return()
        {
            _backlog.Save();
            var back = new Visit(_chapter, _folder, _random);
            back._backlog.Load("backlog");
            back._oldSave = Save;
            back._reader.Start(Save?.Position, Save?.Variables);
            back.Look();
            return back;
        }

        /// <summary>Does something that the page asks for, perhaps before all of it has played.</summary>
        public string Move()
        {
            if (_random.Next(2) == 0)
                Look();
            if (_reader.Popups.Count > 0)
            {
                var yes = _random.Next(2) == 0;
                _reader.Answer(yes);
                return yes ? "yes" : "no";
            }
            if (_reader.Chat is not null)
            {
                _reader.Talk(_random.Next(2) == 0, _random.Next(2) == 0 ? "glad" : null);
                return "talk";
            }
            if (_reader.Questions.Count > 0)
            {
                var (text, take) = _reader.Questions[_random.Next(_reader.Questions.Count)];
                take();
                return text!;
            }
            if (_random.Next(4) == 0)
            {
                _reader.Wait(RandomChapter.Clock);
                return "wait";
            }
            _reader.Tap();
            return "tap";
        }

        private static string Describe(string id, SceneObject placed) =>
            $"{id} {placed.Transform.Position} {placed.Transform.Scale} {placed.Transform.Flipped} "
            + $"{placed.Variables.GetValueOrDefault("expression")} {placed.Variables.GetValueOrDefault("sign")} {placed.ClickTarget}";

        private Scene2D NewScene(Engine engine)
        {
            _scene = new Scene2D(engine, _world);
            _scene.SetCanvasSize(Size, Size);
            _scene.SetLayers([new LayerDescription { name = "all" }]);

            _scene.SetDescriptions([.. RandomScene.Describe("all")]);
            return _scene;
        }

        private byte[] Draw()
        {
            using var picture = new RenderTarget(Size, Size);
            new Renderer().Draw(_world, default, Scene2D.ViewHalfHeight, picture, SKColors.Black);
            return picture.ReadPixels();
        }
    }
}
