using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;
using static Storvane.Player.Tests.Stage;

namespace Storvane.Player.Tests;

public sealed class NodeTests
{
    private static readonly Dictionary<string, string> NoVariables = [];

    [Fact]
    public void EveryKindShowsItsPicture()
    {
        var person = new ImageNode.Description { id = "person", path = "person", layer = "front", w = 160, h = 400, x = 55 };
        // Each kind with a colour that the picture must have at a place, or a few pixels to its right.
        (string Name, NodeDescription Node, int X, int Y, uint Color)[] kinds =
        [
            ("image", person, 134, 113, 0xF4A64A),
            ("plain colour", new ImageNode.Description
            {
                layer = "front", x = 40, y = 60, w = 190, h = 120, r = 0.9f, g = 0.4f, b = 0.25f, a = 0.7f,
            }, 87, 113, 0xB15F4E),
            ("text", new TransformNode.Description
            {
                x = 135, y = 240,
                children =
                [
                    new TextNode.Description
                    {
                        layer = "front", text = "Good evening\nДобрый вечер\nこんばんは", fontSize = 32, r = 1, g = 0.9f, b = 0.8f,
                    },
                ],
            }, 100, 285, 0xFFE6CC),
            ("scaled group", new TransformNode.Description { x = 30, y = 40, scale = 0.6f, children = [person] }, 112, 110, 0xAC8658),
            ("scrolling street", Scroll(0, 0.6f, 0.25f), 40, 150, 0xB35436),
            ("scrolling rain", Scroll(0, 0, 0.5f), 60, 210, 0xFFD9A0),
            ("scrolling wall", Scroll(0.5f, 0, 0.5f), 60, 210, 0x824331),
        ];

        var cells = kinds.Select(kind =>
        {
            kind.Node.id = "shown";
            var stage = new Stage(kind.Node, new ImageNode.Description { id = "hill", path = "hill", layer = "back", w = 270, h = 480 });
            return stage.Play(Add("hill"), Add("shown")).Advance(0.4f).Draw();
        }).ToArray();
        Pictures.Save("nodes", Art.Sheet(7, [.. kinds.Zip(cells, (kind, cell) => (kind.Name, (Texture)cell))]));
        Assert.All(kinds.Zip(cells), pair => Assert.Contains(
            Enumerable.Range(pair.First.X, 12), x => Film.Alike(new SKColor(pair.First.Color), pair.Second.ReadPixel(x, pair.First.Y))));

        static ImageScrollNode.Description Scroll(float perspx, float perspy, float scale) => new()
        {
            path = "room", layer = "front", x = 20, y = 20, w = 230, h = 260, speedy = 0.5f, perspx = perspx, perspy = perspy,
            scalex = scale, scaley = scale,
        };
    }

    /// <summary>Where texture coordinates jump, a graphics card may take the smallest mipmap. Only a window uses one.</summary>
    [Fact]
    public void ARepeatedPictureHasNoSeam()
    {
        using var window = new Window(new FrameLoop(), "Seam", Stage.Width, Stage.Height);
        var stage = new Stage(new ImageScrollNode.Description
        {
            id = "stripes", path = "stripes", layer = "front", w = Stage.Width, h = Stage.Height,
            scalex = 0.31f, scaley = 0.31f, speedy = 0.1f,
        });
        // Columns of black and white, each of the same colour from top to bottom.
        stage.Textures["stripes"] = Art.Draw(256, 256, canvas =>
        {
            canvas.Clear(SKColors.White);
            canvas.DrawRect(0, 0, 128, 256, new SKPaint { Color = SKColors.Black });
        });
        var picture = stage.Play(Add("stripes")).Advance(0.7f).Draw();

        Assert.All(Enumerable.Range(0, Stage.Height), y => Assert.Equal(picture.ReadPixel(20, 0), picture.ReadPixel(20, y)));
    }

    [Fact]
    public void ASequenceShowsOneFrameAtATime()
    {
        var frames = new[] { "a", "b" }
            .Select(id => new SequenceNode.Frame { node = new TransformNode.Description { id = id }, delay = 0.5f });
        var looping = Build(new SequenceNode.Description { frames = [null, .. frames] });
        var ending = new SequenceNode.Description { frames = [.. frames], loop = false };
        ending.AddFrame(new TransformNode.Description(), 0.5f);
        var once = Build(ending);

        Assert.Equal(["a", "b", "a"], [Shown(looping, 0.2f), Shown(looping, 0.5f), Shown(looping, 0.5f)]);
        Assert.Equal(["a", "b", "", ""], [Shown(once, 0.2f), Shown(once, 0.5f), Shown(once, 0.5f), Shown(once, 5)]);
        once.SetVisible(true);
        Assert.Equal("a", Shown(once, 0.1f));

        static string Shown(TransformNode sequence, float dt)
        {
            sequence.Update(dt);
            return string.Concat(new[] { "a", "b" }.Where(id => sequence.FindChild(id) is TransformNode { Visible: true }));
        }
    }

    [Fact]
    public void VariantsFollowTheirVariableAndKeepTheirNodes()
    {
        var face = new VariantsNode.Description
        {
            name = "expression",
            values = new() { ["happy"] = new TransformNode.Description { id = "1" }, ["sad"] = new TransformNode.Description { id = "2" } },
        };
        var kinds = new NodeKinds(new VideoBackends());
        var parent = new TransformNode("parent", null);
        TransformNode? happy = null;
        foreach (var (value, shown) in new[] { ("happy", "1"), ("sad", "2"), ("happy", "1"), ("Happy", ""), ("", "") })
        {
            kinds.BuildNode(new Stage(), face, parent, new Dictionary<string, string> { ["expression"] = value });
            var variants = (TransformNode)parent.Children[0];
            Assert.Equal(shown, string.Concat(new[] { "1", "2" }.Where(id => variants.FindChild(id) is TransformNode { Visible: true })));
            Assert.Same(happy ??= (TransformNode)variants.Children[0], variants.Children[0]);
        }
    }

    [Fact]
    public void OnlyWhatCanBeSeenOfAPictureIsHit()
    {
        var stage = new Stage(
            new ImageNode.Description { id = "person", path = "person", layer = "front", x = 50, y = 100, w = 120, h = 300 });
        stage.Play(Add("person"));
        var person = stage.Scene.GetObject("person")!;

        Assert.True(person.IsHit(stage.Scene.View.ScreenToWorld(new Vector2(110, 330))));
        Assert.False(person.IsHit(stage.Scene.View.ScreenToWorld(new Vector2(52, 398))), "an empty corner of the picture");
        Assert.False(person.IsHit(stage.Scene.View.ScreenToWorld(new Vector2(20, 330))), "beside the picture");
        person.Transform.ExtraScale = Vector2.UnitY;
        Assert.False(person.IsHit(stage.Scene.View.ScreenToWorld(new Vector2(0, 330))), "a picture without width");
    }

    [Fact]
    public void AFailingKindLeavesItsSiblings()
    {
        var kinds = new NodeKinds(new VideoBackends());
        kinds.RegisterBuilder(new Broken());
        var parent = new TransformNode("parent", null);
        var group = new TransformNode.Description { children = [new Broken.Description(), null, new TransformNode.Description()] };
        kinds.BuildNode(new Stage(), group, parent, NoVariables);

        Assert.Single(((TransformNode)parent.Children[0]).Children);
    }

    private static TransformNode Build(NodeDescription description)
    {
        var parent = new TransformNode("parent", null);
        new NodeKinds(new VideoBackends()).BuildNode(new Stage(), description, parent, NoVariables);
        return (TransformNode)parent.Children[0];
    }

    private sealed class Broken : NodeBuilder<Broken.Description>
    {
        protected override Node Create(IResources resources, Description description, TransformNode parent) =>
            throw new InvalidOperationException("broken");

        public sealed class Description : NodeDescription;
    }
}
