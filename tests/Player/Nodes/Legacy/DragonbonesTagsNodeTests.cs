using Xunit;

namespace Storvane.Player.Tests;

public sealed class DragonbonesTagsNodeTests
{
    [Theory]
    [InlineData("smile,hair:long,short,eyes:", "tag=smile hair=long|short eyes=")]
    [InlineData(",,smile,:x,y", "tag=smile|y")]
    [InlineData("a:b:c,a:d, e", "a=b:c|d| e")]
    [InlineData(null, "")]
    public void TagsFormGroups(string? tags, string groups) =>
        Assert.Equal(groups, string.Join(' ', DragonbonesTagsNode.ReadTags(tags)
            .Select(group => $"{group.Key}={string.Join('|', group.Values)}")));

    [Theory]
    [InlineData("body:holed,red", "red")]
    [InlineData("body:hol", "holed")]
    [InlineData("body:curly", null)]
    [InlineData("body:red,bod:hol", "holed")]
    [InlineData("body:", null)]
    [InlineData("holed", "red")]
    [InlineData("body:holed", "red", "body")]
    public void ASlotShowsTheFirstDisplayThatItsTagsName(string tags, string? shown, params string[] ignored)
    {
        var content = new DollContent();
        var node = new DragonbonesTagsNode.Description { id = "tags", tags = tags, ignoreSlots = [.. ignored] };
        var scene = content.Build(content.Doll, node);
        Assert.Equal(shown, Shown());

        // A later step may have built the character anew.
        ((TransformNode)scene.FindNode("tree")!).KeepOnly(new HashSet<int> { Node.ToRid("tags", create: false) });
        content.Build(content.Doll, node);
        Assert.Equal(shown, Shown());

        string? Shown()
        {
            ((DragonbonesNode)scene.FindNode("doll")!).Update(0);
            using var picture = content.Draw();
            return picture.ReadPixel(30, 10).Alpha > 0 ? "red" : picture.ReadPixel(22, 2).Alpha > 0 ? "holed" : null;
        }
    }
}
