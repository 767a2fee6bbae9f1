using System.Numerics;
using Xunit;

namespace Storvane.Host.Tests.Drawing;

public sealed class WorldObjectTests
{
    [Theory]
    [InlineData(1, 1)]
    [InlineData(-2, 2)]
    public void MovingToAnotherParentCanKeepTheWorldPlacement(float scaleX, float scaleY)
    {
        var old = new WorldObject("old") { Position = new Vector3(5, 7, 2), Turn = 30, Scale = new Vector2(2) };
        var next = new WorldObject("next") { Position = new Vector3(-3, 1, 1), Turn = -50, Scale = new Vector2(0.5f) };
        var moved = new WorldObject("moved", old) { Position = new Vector3(1, 2, 3), Turn = 10, Scale = new Vector2(scaleX, scaleY) };
        var before = (moved.ToWorld(new Vector2(1, 2)), moved.WorldDepth);

        moved.SetParent(next, keepWorldPlacement: true);

        Assert.Equal(before.Item1.X, moved.ToWorld(new Vector2(1, 2)).X, 3);
        Assert.Equal(before.Item1.Y, moved.ToWorld(new Vector2(1, 2)).Y, 3);
        Assert.Equal(before.WorldDepth, moved.WorldDepth);
        Assert.Equal(1, moved.FromWorld(before.Item1).X, 3);
    }

    [Fact]
    public void DestroyingTakesAllBelowAlong()
    {
        var root = new WorldObject("root");
        var child = new WorldObject("child", root);
        var leaf = new WorldObject("leaf", child) { Drawable = new Sprite(Texture.White, new Material()) };

        child.Destroy();

        Assert.True(leaf.Destroyed);
        Assert.Null(leaf.Drawable);
        Assert.Empty(root.Children);
    }

    [Fact]
    public void NothingCanBePlacedBelowItself()
    {
        var root = new WorldObject("root");
        var leaf = new WorldObject("leaf", new WorldObject("child", root));
        Assert.Throws<ArgumentException>(() => root.SetParent(leaf));
    }
}
