using SkiaSharp;
using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;
using static Storvane.Player.Tests.Stage;

namespace Storvane.Player.Tests;

public sealed class TransitionTests
{
    private static readonly float[] Moments = [0, 0.25f, 0.25f, 0.25f, 0.3f];

    private static Stage NewStage() => new(
        Picture("hill", "back", 0, 0, 270, 480), Picture("room", "back", 0, 0, 270, 480), Picture("person", "front", 70, 0, 140, 350));

    private static ImageNode.Description Picture(string path, string layer, float x, float y, float w, float h) =>
        new() { id = path, path = path, layer = layer, x = x, y = y, w = w, h = h };

    /// <summary>With and without a window, because a graphics card shrinks and blends pictures differently from a bitmap.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SceneTransitionsLeadFromTheOldPictureToTheNew(bool inWindow)
    {
        using var window = inWindow ? new Window(new FrameLoop(), "Transitions", Stage.Width, Stage.Height) : null;
        TransitionCommand[] kinds =
        [
            new Fade(), new Fade { r = 1, g = 0.95f, b = 0.9f }, new Blend(), new Mask { maskTexture = "rays", soft = 0.2f },
            new PageCurl(), new WaterDrop(), new Zoom(),
        ];
        var before = NewStage().Play(Add("hill"), Add("person")).Draw();
        var after = NewStage().Play(Add("room"), Add("person")).Draw();
        var cells = new List<(string, Texture)>();
        foreach (var kind in kinds)
        {
            kind.time = 1;
            var stage = NewStage().Play(
                Add("hill"), Add("person"), kind, new RemoveObject { objectID = "hill" }, Add("room"), Add("person"));
            foreach (var step in Moments)
                cells.Add((kind.GetType().Name, stage.Advance(step).Draw()));

            AssertSame(before, cells[^Moments.Length].Item2, kind);
            AssertSame(after, cells[^1].Item2, kind);
        }
        Pictures.Save(inWindow ? "scene-transitions-in-window" : "scene-transitions", Art.Sheet(Moments.Length * 2, [.. cells]));
    }

    /// <summary>Also with odd widths, where the middles of window and canvas are half a pixel apart.</summary>
    [Theory]
    [InlineData(270)]
    [InlineData(271)]
    [InlineData(480)]
    [InlineData(481)]
    public void NothingChangesInTheMomentInWhichATransitionBegins(int screenWidth)
    {
        using var window = new Window(new FrameLoop(), "Transitions", Stage.Width, Stage.Height);

        Assert.Equal(Play(Add("hill")).ReadPixels(), Play(Add("hill"), new Blend { time = 1 }).ReadPixels());

        Texture Play(params Command[] commands)
        {
            var stage = new Stage(Picture("hill", "back", -120, 0, 510, 480)).Widen(screenWidth).Play(commands);
            var picture = stage.Draw();
            stage.Advance(2); // The transition frees its own picture.
            return picture;
        }
    }

    [Fact]
    public void AnEmptySceneKeepsTheColorOfTheWindow() =>
        Assert.Equal(Window.Background, new Stage().Play(new Blend { time = 1 }).Draw().ReadPixel(9, 9));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ObjectsComeAndGo(bool inWindow)
    {
        using var window = inWindow ? new Window(new FrameLoop(), "Transitions", Stage.Width, Stage.Height) : null;
        var without = NewStage().Play(Add("hill")).Draw();
        var with = NewStage().Play(Add("hill"), Add("person")).Draw();
        var cells = new List<(string, Texture)>();
        for (var type = ObjectTransition.Type.Fade; type <= ObjectTransition.Type.WipeRight; type++)
        {
            var stage = NewStage().Play(Add("hill"), Add("person"), new ObjectTransition { objectID = "person", time = 1, type = type });
            foreach (var step in Moments)
                cells.Add((type.ToString(), stage.Advance(step).Draw()));

            AssertSame(without, cells[^Moments.Length].Item2, type);
            AssertSame(with, cells[^1].Item2, type);
            stage = NewStage().Play(
                Add("hill"), Add("person"), new ObjectTransition { objectID = "person", time = 1, type = type, outTransition = true },
                new AddObject { objectID = "person", descriptionID = "person", startTime = 2 });
            AssertSame(with, stage.Draw(), type);
            AssertSame(without, stage.Advance(1.5f).Draw(), type);
            AssertSame(with, stage.Advance(1).Draw(), type);
        }
        Pictures.Save(inWindow ? "object-transitions-in-window" : "object-transitions", Art.Sheet(Moments.Length * 2, [.. cells]));
    }

    [Fact]
    public void TextFadesLikePictures()
    {
        var sign = new TransformNode.Description
        {
            id = "sign", x = 135, y = 240,
            children = [new TextNode.Description { layer = "front", text = "■", fontSize = 200, r = 1, g = 1, b = 1 }],
        };
        var stage = new Stage(sign).Play(Add("sign"), new ObjectTransition { objectID = "sign", time = 1 }).Advance(0.5f);

        Assert.InRange(stage.Draw().ReadPixel(135, 240).Red, 120, 135);
    }

    /// <summary>The light alone, and as a part of an object with a person.</summary>
    [Theory]
    [InlineData(ImageNode.BlendMode.Multiply)]
    [InlineData(ImageNode.BlendMode.Screen)]
    [InlineData(ImageNode.BlendMode.LinearDodge)]
    [InlineData(ImageNode.BlendMode.Overlay)]
    public void BlendModesKeepTheirEffectDuringATransition(ImageNode.BlendMode mode)
    {
        var light = new ImageNode.Description
        {
            id = "light", layer = "front", w = 270, h = 480, blendMode = mode, r = 0.6f, g = 0.5f, b = 0.4f,
        };
        var lamp = new TransformNode.Description { id = "lamp", children = [Picture("person", "front", 70, 0, 140, 350), light] };
        ObjectTransition.Type[] types = [ObjectTransition.Type.Fade, ObjectTransition.Type.Blur, ObjectTransition.Type.WipeLeft];
        foreach (var thing in (NodeDescription[])[light, lamp])
        {
            foreach (var type in types)
            {
                var stage = new Stage(thing, Picture("room", "back", 0, 0, 270, 480)).Play(
                    Add("room"), Add(thing.id!), new ObjectTransition { objectID = thing.id, time = 10, type = type });
                var nearlyThere = stage.Advance(9.99f).Draw();

                AssertSame(stage.Advance(1).Draw(), nearlyThere, $"{thing.id}, {mode}, {type}");
            }
        }
    }

    /// <summary>Times that should be equal may differ by a rounding error, so many are tried.</summary>
    [Fact]
    public void ATransitionEndsOnlyWhatItHasBegun()
    {
        var random = new Random(1);
        for (var i = 0; i < 400; i++)
        {
            var type = (ObjectTransition.Type)random.Next((int)ObjectTransition.Type.Fade, (int)ObjectTransition.Type.WipeRight + 1);
            var (start, time) = (random.Next(1, 100) * 0.03f, random.Next(1, 100) * 0.03f);
            var (half, end) = (start + time / 2, start + time);
            var again = new AddObject { objectID = "person", descriptionID = "person", startTime = end };
            var gone = new RemoveObject { objectID = "person", startTime = half };

            Assert.True(IsSeen(Turn(start, comes: false), again), $"{type}, added again as it is gone: {start} + {time}");
            Assert.True(IsSeen(Turn(start, comes: false), Turn(end, comes: true)), $"{type}, out and in: {start} + {time}");
            Assert.False(IsSeen(Turn(start, comes: true), gone), $"{type}, taken away as it comes: {start} + {time}");
            Assert.False(IsSeen(Turn(start, comes: true), Turn(half, comes: false)), $"{type}, in and out: {start} + {time}");

            ObjectTransition Turn(float at, bool comes) =>
                new() { objectID = "person", type = type, startTime = at, time = time, outTransition = !comes };
        }

        static bool IsSeen(params Command[] commands)
        {
            var stage = NewStage().Play([Add("person"), .. commands]);
            for (var i = 0; i < 100; i++)
                stage.Advance(0.1f);
            var person = stage.Scene.GetObject("person")!;
            Assert.Null(person.Imposter);
            return person.Visible;
        }
    }

    [Fact]
    public void AnAfterimageFadesOverTheObjectThatHasComeBack()
    {
        var stage = NewStage().Play(
            Add("person"), new ObjectTransition { objectID = "person", time = 1, outTransition = true }, Add("person")).Advance(0.5f);

        AssertSame(NewStage().Play(Add("person")).Draw(), stage.Draw(), "one person");
        Assert.NotNull(stage.Scene.GetObject("person")!.Imposter);
    }

    [Theory]
    [InlineData(0.4f)]
    [InlineData(2)]
    public void FlipsAndPopsFitEveryZoom(float zoom)
    {
        Assert.Equal(SKColors.White, Play(ObjectTransition.Type.Flip, 0.5f).ReadPixel(Stage.Width / 2, Stage.Height / 2));
        Assert.DoesNotContain(byte.MaxValue, Reds(Play(ObjectTransition.Type.PopLeft, 0)));
        Assert.DoesNotContain(byte.MaxValue, Reds(Play(ObjectTransition.Type.PopRight, 0)));

        Texture Play(ObjectTransition.Type type, float moment) =>
            new Stage(new ImageNode.Description { id = "square", layer = "front", x = 200, y = 200, w = 40, h = 40 }).Play(
                Add("square"),
                new MoveCameraXY { x = 220 - Stage.Width / 2, y = 220 - Stage.Height / 2, scale = zoom },
                new ObjectTransition { objectID = "square", time = 1, type = type }).Advance(moment).Draw();

        static IEnumerable<byte> Reds(Texture picture) => picture.ReadPixels().Where((_, i) => i % 4 == 0);
    }

    [Fact]
    public void ANewStepEndsTheTransitionsOfTheLast()
    {
        var stage = NewStage().Play(Add("hill"), new Fade { time = 10 }, new ObjectTransition { objectID = "hill", time = 10 }).Advance(5);

        AssertSame(NewStage().Play(Add("room")).Draw(), stage.Play(Add("room")).Draw(), "the room alone");
    }

    private static void AssertSame(Texture expected, Texture seen, object what)
    {
        var difference = expected.ReadPixels().Zip(seen.ReadPixels(), (a, b) => Math.Abs(a - b)).Average();
        Assert.True(difference < 0.5, $"{what} differs by {difference:0.0} of 255");
    }
}
