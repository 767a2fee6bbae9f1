using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class DamagedCharacterTests
{
    [Theory]
    [InlineData("doll/doll_ske.json", "{\"armature\":")]
    [InlineData("doll/doll_ske.json", "{\"armature\":[{\"slot\":[{\"parent\":\"nobody\"}]}]}")]
    [InlineData("spine/doll.json", "{\"bones\":[]}")]
    [InlineData("spine/doll.atlas", "doll.png\nsize: a, b\n")]
    public void DamageGivesNoCharacterAndIsExplainedOnce(string file, string text)
    {
        var content = new DollContent();
        content.Files[file] = DollContent.Bytes(text);
        using var log = new LogLines();
        Assert.Null(content.Build(file.StartsWith("spine") ? content.SpineDoll : content.Doll).FindNode("doll"));
        Assert.Single(log, line => !line.EndsWith("the story goes on without it"));
    }
}
