using SkiaSharp;
using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class TransitionTests
{
    private static readonly float[] Moments = [0, 0.25f, 0.25f, 0.25f, 0.3f];

    private static Stage NewStage() => new(
        Picture("hill", "back", 0, 0, 270, 480), Picture("room", "back", 0, 0, 270, 480), Picture("person", "front", 70, 0, 140, 350));

    private static ImageNode.Description Picture(string path, string layer, float x, float y, float w, float h) =>
        new() { id = path, path = path, layer = layer, x = x, y = y, w = w, h = h };

    private static AddObject Add(string name) => new() { objectID = name, descriptionID = name };

    [Fact]
    public void ScenesLeadFromTheOldPictureToTheNew()
    {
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
        Pictures.Save("scene-transitions", Art.Sheet(Moments.Length * 2, [.. cells]));
    }

    [Fact]
    public void ObjectsComeAndGo()
    {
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
        Pictures.Save("object-transitions", Art.Sheet(Moments.Length * 2, [.. cells]));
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
