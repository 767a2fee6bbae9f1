using Storvane.Player.Commands;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class StoryDataLoaderTests : IDisposable
{
    private readonly MemoryProvider _provider = new();

    public StoryDataLoaderTests() => ResourceProvider.Current = _provider;

    public void Dispose() => ResourceProvider.Current = null;

    [Fact]
    public void AnUnknownCommandLeavesTheOthersPlayable()
    {
        Command[] script = [new HideText { id = "old", startTime = 2 }, new Jump { nextID = "end" }];
        var file = BinarySerializer.Serialize(new Chapter { states = [new CommandState { commands = script }] }, CompressionKind.None);
        var name = file.AsSpan().IndexOf("UI.HideText"u8);
        "UI.NewThing"u8.CopyTo(file.AsSpan(name));
        _provider.Files["chapter"] = file;

        Chapter? chapter = null;
        StoryDataLoader.LoadChapter("chapter", result =>
        {
            Assert.Equal(0, _provider.Lent);
            chapter = result;
        });

        var commands = Assert.Single(chapter!.states).commands;
        Assert.Equal(("old", 2f), (Assert.IsType<UnknownCommand>(commands[0]).id, commands[0]!.startTime));
        Assert.Equal("end", Assert.IsType<Jump>(commands[1]).nextID);

        // What is no command at all leaves a gap.
        "Xtorvane"u8.CopyTo(file.AsSpan(name - "Storvane.Player.Commands.".Length));
        commands = StoryDataLoader.LoadChapter(file)!.states[0].commands;
        Assert.Null(commands[0]);
        Assert.IsType<Jump>(commands[1]);
    }

    [Fact]
    public void AnEndlessTextIsCut()
    {
        var said = new Text { text = new string('a', 1_000_000) };
        var chapter = StoryDataLoader.LoadChapter(
            BinarySerializer.Serialize(new Chapter { states = [new CommandState { commands = [said] }] }))!;

        Assert.Equal(20_000, Assert.IsType<Text>(chapter.states[0].commands[0]).text!.Length);
    }

    [Theory]
    [InlineData("Storvane.Player.Drama.Scene2DData")]
    [InlineData("Storvane.Player.Ardyle.Scene2DData")]
    public void ScenesReadUnderTheirOldNameToo(string name)
    {
        var file = BinarySerializer.Deserialize<Scene2DData>(Record(name, "width", 1080));
        Assert.Equal((1080, null), (file!.width, file.layers));

        Assert.Null(StoryDataLoader.LoadChapter(Record(name, "width", 1080)));
    }

    [Theory]
    [InlineData("")]
    [InlineData("missing")]
    [InlineData("broken")]
    public void AChapterThatCannotBeReadIsAnsweredOnceWithNothing(string path)
    {
        _provider.Files["broken"] = BinarySerializer.Serialize(new Chapter())[..^20];
        var answers = new List<Chapter?>();

        StoryDataLoader.LoadChapter(path, answers.Add);

        Assert.Null(Assert.Single(answers));
        Assert.Equal(0, _provider.Lent);
    }

    [Fact]
    public void NewRecordsHaveIdsOfTheirOwn()
    {
        string?[] ids = [new Jump().id, new Jump().id, new Chapter().id, new CommandState().id, new DramaData.Chapter().id];

        Assert.All(ids, id => Assert.Matches("^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$", id));
        Assert.Equal(ids.Length, ids.Distinct().Count());
    }

    [Fact]
    public void OldOneWayFadesBecomeOneFadeWithADirection()
    {
        var fadeOut = new ObjectTransition { type = ObjectTransition.Type.FadeOut };
        var blur = new ObjectTransition { type = ObjectTransition.Type.Blur };

        Assert.Same(fadeOut, fadeOut.LegacyFix());
        Assert.Equal((ObjectTransition.Type.Fade, true), (fadeOut.type, fadeOut.outTransition));
        blur.LegacyFix();
        Assert.Equal((ObjectTransition.Type.Blur, false), (blur.type, blur.outTransition));
    }

    private static byte[] Record(string name, string member, int value)
    {
        var file = new MemoryStream();
        using var output = new BinaryWriter(file);
        output.Write("TBSD\x01"u8);
        output.Write(1);
        output.Write(name);
        output.Write((byte)1);
        output.Write(member);
        output.Write(0);
        output.Write((byte)0);
        output.Write((byte)248);
        output.Write(value);
        return file.ToArray();
    }
}
