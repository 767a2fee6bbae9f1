/*
 * Checks how ScriptReader turns a story script into steps of commands, and which mistakes and
 * warnings it tells. Short scripts mostly go behind a heading "== a" and through Read; Write then
 * flattens one of the steps into a line of text that is compared with the expected one. Tests of
 * mistakes look at the exception's message, which names the script and the line, so lines that a
 * test puts before its script count too. Read hands over no Props, so cat and dog need no
 * description there, while AMisspeltNameIsTold brings its own lists. Tests of warnings collect
 * them with LogLines during the reading.
 */
using System.Globalization;
using Storvane.Host;
using Storvane.Player;
using Storvane.Tests;
using Xunit;

namespace Storvane.Samples.Story.Tests;

public sealed class ScriptReaderTests
{
    [Theory]
    [InlineData("> One.\n> Two.", "Text One. | WaitInput a/2 | Text Two. | WaitInput a/4 | ChapterEnd")]
    // A line that was read goes with its picture, unless it says what the reader has to do.
    [InlineData("> One.\n+1\nPlaySFX bell.wav\n+1\n> Two.\nMoveCameraXY\n+1\n* Go. -> a",
        "Text One. | WaitInput a/2 | @1 PlaySFX bell.wav | @1 HideText | @2 Text Two. | @2 WaitInput a/6 | @2 MoveCameraXY | "
        + "@3 Choice a Go. | @3 WaitInput")]
    // A page behind a jump begins when all motion has ended.
    [InlineData("MoveCameraXY time=2\nJump a/far\n-- far\n> Far.",
        "MoveCameraXY time=2 | Jump a/far | far @2 Text Far. | @2 WaitInput a/4 | @2 ChapterEnd")]
    [InlineData("Condition \"x=1\" a/far\n> Near.\n-- far\n> Far.",
        "Condition x=1 a/far a/1 | Text Near. | WaitInput a/far | far HideText | Text Far. | WaitInput a/6 | ChapterEnd")]
    [InlineData("Jump a/one\n-- one\n-- two\n> Two.", "Jump a/one | one Command | two Text Two. | WaitInput a/4 | ChapterEnd")]
    // Nothing plays under an open question, whether it is answered with a button or in the picture.
    [InlineData("* Go. -> a/go\n* Stay. -> a if \"coins>1\" for gold\n-- go\n> Gone.",
        "Choice a/go Go. | Choice coins>1 a Stay. gold | WaitInput | go Text Gone. | WaitInput a/5 | ChapterEnd")]
    // A page shows nothing of those that the reader hasn't seen.
    [InlineData("""
        AddObject cat cat
        * Pat. -> a/pat
        * Leave. -> a/leave
        -- pat
        AddObject hand hand
        MoveCameraXY x=5
        > It purrs.
        Jump a/end
        -- leave
        > It sleeps.
        -- end
        ChapterEnd
        """,
        "AddObject cat cat | Choice a/pat Pat. | Choice a/leave Leave. | WaitInput | pat AddObject hand hand | MoveCameraXY x=5 | "
        + "Text It purrs. | WaitInput a/8 | Jump a/end | leave HideText | RemoveObject cat | RemoveObject hand | MoveCameraXY | "
        + "AddObject cat cat | Text It sleeps. | WaitInput a/end | end HideText | ChapterEnd")]
    [InlineData("* Buy. -> a\n* Leave. -> a/late\nCount time=2 failID=a/late\n-- late\n> Late.",
        "Choice a Buy. | Choice a/late Leave. | Count a/late a/late count=2147483647 time=2 | late @2 Text Late. | @2 WaitInput a/5 | @2 ChapterEnd")]
    [InlineData("AddObject cat cat\nSetObjectClickable cat a/pat\nText \"\" \"Tap it.\"\n-- pat\nPlaySFX purr.wav",
        "AddObject cat cat | SetObjectClickable cat a/pat | Text Tap it. | WaitInput | pat PlaySFX purr.wav | ChapterEnd")]
    // A dialog or a talk leaves the question under it open.
    [InlineData("* I did. -> a\nPopup Well?\nAIChat \"\" tomo", "Choice a I did. | Popup Well? | AIChat tomo | WaitInput")]
    // A question without an answer doesn't hold the reader.
    [InlineData("* Pay. -> a if \"coins>1\"", "Choice coins>1 a Pay. | WaitInput a/2 | ChapterEnd")]
    [InlineData("Condition cat==\"The Professor\" a\nCondition \"coins>1\" a", "Condition cat==\"The Professor\" a a/1 | Condition coins>1 a a/2 | ChapterEnd")]
    [InlineData("The old woman from the tram: Two: him and me.", "Text The old woman from the tram Two: him and me. | WaitInput a/2 | ChapterEnd")]
    [InlineData("Popup \"A key\" \"It is cold.\"", "Popup A key It is cold. | ChapterEnd")]
    [InlineData("Expression visits=visits+1\nExpression name=\"Mira and Tomo\"\nExpression \"x=1\"",
        "Expression visits=visits+1 | Expression name=\"Mira and Tomo\" | Expression x=1 | ChapterEnd")]
    [InlineData("AddObject page page\n~ Dear <variable player/>,/ <i>come</i> home.",
        "AddObject page page | Blend time=0.8 | SetObjectVars page line 1=Dear <variable player/>, line 2=<i>come</i> home. | "
        + "Text <i>Dear <variable player/>, <i>come</i> home.</i> disableTyping=True | HideText | WaitInput a/6 | @0.8 ChapterEnd")]
    public void AStepBecomes(string script, string commands) => Assert.Equal(commands, Write(Read($"== a\n{script}")[0], "a"));

    [Theory]
    [InlineData("PlaySFX bell.wav\nShakeCamera layers=near time=2", "@2 Jump b")]
    [InlineData("AddObject cat cat\nSetObjectClickable cat b", "WaitInput")]
    [InlineData("Banner picture.png", "Jump b")]
    // Behind a dialog or a talk, a tap on an object may come, but needn't.
    [InlineData("AddObject cat cat\nSetObjectClickable cat b\nAIChat \"\" tomo", "Jump b")]
    [InlineData("> One.", "WaitInput b")]
    [InlineData("* Go. -> b", "WaitInput")]
    [InlineData("Jump b\n-- never", "never Jump b")]
    public void WhateverEndsAStepTheStoryGoesOn(string script, string last) =>
        Assert.Equal(last, Write(Read($"== a\n{script}\n== b\n> Two.")[0], "a").Split(" | ")[^1]);

    /// <summary>What happens in a step, and how the next one begins.</summary>
    [Theory]
    // Told to go two ways at once, the cat ends where the longer one leads.
    [InlineData("AddObject cat cat\nMoveObjectXY cat x=5 time=1\nSetObjectVars cat eye=open\nSetObjectVars cat ear=up\nMoveObjectXY cat x=9",
        "AddObject cat cat | SetObjectVars cat ear=up eye=open | MoveObjectXY cat x=5")]
    [InlineData("+0.4\nMoveCameraXY x=5 time=2\n+0.5\nMoveCameraXY x=9 time=1.5", "MoveCameraXY x=9")]
    [InlineData("AddObject cat cat\nAddObject dog dog\nPushObjectFront cat\nFlipObject cat\nFlipObject dog\nFlipObject dog",
        "AddObject cat cat | AddObject dog dog | PushObjectFront cat | FlipObject cat")]
    [InlineData("Particles rain.json layer=far emitter=rain\nParticles effects/burst.json layer=far emitter=burst\nVideo sea.avi far",
        "Particles rain.json rain far | Video sea.avi far")]
    // Who has left is gone, who has come back is there.
    [InlineData("AddObject cat cat\nSetObjectVars cat eye=open\nObjectTransition cat outTransition=true", "")]
    [InlineData("AddObject cat cat\nAddObject dog dog\nObjectTransition cat type=FadeOut time=1\nObjectTransition cat time=1\nRemoveObject dog",
        "AddObject cat cat")]
    public void AStepShowsAgainWhatTheOneBeforeItLeft(string script, string shown)
    {
        // The second step is written with its own id, because Write shortens command ids by the
        // length of the step's name.
        var next = Write(Read($"== a\n{script}\n== b\n> Two.")[1], "b");
        // Keeps what comes before the text, without the separator of 3 characters. In "AddObject
        // cat cat | Text Two." the text begins at 20, which leaves the 17 characters of the
        // command. When nothing has to be shown again it begins at 0, and Max turns the -3 into an
        // empty range.
        Assert.Equal(shown, next[..Math.Max(0, next.IndexOf("Text Two.", StringComparison.Ordinal) - 3)]);
    }

    [Fact]
    public void AStepThatTheOneBeforeDoesntLeadToGoesOnFromOneThatDoes()
    {
        // The basket stands between room and talk, but it ends with a jump back to room and so
        // doesn't lead to talk; an option in room does. That is why talk begins with the room and
        // without the basket. Nothing names end as a target, so it goes on from talk, which runs
        // into it.
        var steps = Read("""
            == room
            AddObject room room
            * Look. -> basket
            * Talk. -> talk
            == basket
            AddObject basket basket
            > Empty.
            Jump room
            == talk
            AddObject tomo tomo
            > Well?
            == end
            > So.
            """);
        // The steps come in the order of the script, so 2 is talk and 3 is end. The prefix runs
        // without a gap up to the text, so a basket shown among these commands would fail the
        // test.
        Assert.StartsWith("AddObject room room | AddObject tomo tomo | Text Well?", Write(steps[2], "talk"));
        Assert.StartsWith("AddObject room room | AddObject tomo tomo | Text So.", Write(steps[3], "end"));
    }

    /// <summary>The player would only leave something out, or give a choice away.</summary>
    [Theory]
    [InlineData("AddObject tom tomo", null)]
    [InlineData("AddObject tomo tom", "the story has no “tom”")]
    [InlineData("AddObject drops effects/rain.json", "the story has no “effects/rain.json”")]
    [InlineData("PlaySFX mira", "the story has no “mira”")]
    [InlineData("SetObjectVars mira expression=neutral outfit=cardigan cap=on", null)]
    [InlineData("SetObjectVars mira expression=happy", "“happy” is none of smile, surprised, sad, neutral")]
    [InlineData("SetObjectVars mira mood=smile", "“mood” is none of outfit, cap, expression")]
    [InlineData("AddObject petal petal\nSetObjectVars petal colour=red", "“petal” has no variables", 4)]
    [InlineData("AnimateObject mira sing", "“sing” is none of idle, ")]
    [InlineData("ShakeCamera layers=near,back", "“back” is none of far, middle, near, front")]
    [InlineData("* Peek. -> a for peek", null)]
    [InlineData("* Peek. -> a for peak", "“peak” has no price")]
    [InlineData("AIChat Hello? tomo", null)]
    [InlineData("AIChat Hello? mira", "this talk needs words: texts.txt has no MIRA_CHAT_1")]
    [InlineData("AIYesNoChat Well? tomo", "this talk needs words: texts.txt has no TOMO_CHAT_YES")]
    [InlineData("JumpToChapter 2-embers", null)]
    [InlineData("JumpToChapter embers", "“embers” is none of 1-rain, 2-embers")]
    [InlineData("MoveCameraID mira nose", null)]
    // The step shows what it goes on from, not what another one has called so.
    [InlineData("== b\nAddObject mira tram\n== c after a\nMoveCameraID mira nose", null)]
    [InlineData("AddObject mira tram \"luck=1\"\nMoveCameraID mira nose", null)]
    [InlineData("Clear\nAddObject tomo tomo\nMoveObjectID tomo mira\nObjectTransition mira", null)]
    [InlineData("MoveCameraID mira foot", "“foot” is no anchor of “mira”, which has face, nose")]
    [InlineData("Shader GL-Transitions/SimpleZoom", null)]
    [InlineData("Shader SimpleZoom", "“SimpleZoom” is none of GL-Transitions/")]
    [InlineData("Particles effects/rain.json effects/rain.atlas.json drizzle near", "“drizzle” is none of rain")]
    public void AMisspeltNameIsTold(string script, string? mistake, int line = 3)
    {
        // The rows lean on these lists. A price exists for peek and not for peak. TOMO_CHAT_1 is
        // the one text given, so a talk with tomo passes, a talk with mira lacks MIRA_CHAT_1, and
        // a yes-or-no talk with tomo lacks TOMO_CHAT_YES. Taking an entry out can turn a row
        // without a mistake into one with a mistake.
        var props = new Props(
            Places.Describe(""), ["effects/rain.json", "effects/rain.atlas.json"], ["peek"], People.Motions, ["1-rain", "2-embers"],
            ["TOMO_CHAT_1"]);
        var told = Record.Exception(() => ScriptReader.Read("test", $"== a\nAddObject mira mira\n{script}", 0, props))?.Message;
        // An empty prefix fits whatever is told, so for a row without a mistake the next assertion
        // decides. For the others the start is enough, and a row can stop in the middle of a list
        // of names.
        Assert.StartsWith(mistake is null ? "" : $"test.story, line {line}: {mistake}", told ?? "");
        Assert.Equal(mistake is null, told is null);
    }

    [Theory]
    [InlineData("PlayBMG rain.wav", "there is no command “PlayBMG”")]
    [InlineData("PlayBGM rain.wav loud", "PlayBGM has no use for “loud”")]
    [InlineData("PlayBGM rain.wav volume=3", "PlayBGM has no “volume”")]
    [InlineData("PlayBGM \"rain.wav", "a quotation mark has no partner")]
    [InlineData("AddObject cat", "AddObject needs its descriptionID")]
    [InlineData("Count failID=a", "Count needs its time")]
    [InlineData("Text \"Tap it.\"", "Text needs its text")]
    [InlineData("AddObject cat cat left", "AddObject has no use for “left”")]
    [InlineData("MoveCameraXY x=3,5", "“3,5” is no number")]
    [InlineData("+a", "“a” is no number")]
    [InlineData("Blend easing=Slow", "“Slow” is none of Linear")]
    [InlineData("Expression visits = 1", "Expression needs one statement without spaces")]
    [InlineData("SetObjectVars cat eye=open", "“cat” isn’t on the stage")]
    [InlineData("AddObject cat cat\nClear\nMoveObjectXY cat x=300", "“cat” isn’t on the stage", 4)]
    [InlineData("TextArrow", "a script can’t use TextArrow")]
    [InlineData("Clear stage", "Clear stands alone")]
    [InlineData("Video sea.avi far\nClear", "an effect or a film ends only with its step", 3)]
    [InlineData("* Pay.", "an option needs “->”")]
    [InlineData("* Pay. -> a if coins > 1", "“>” isn’t clear")]
    [InlineData("* Pay. -> a if cat=\"Cinder\"", "two signs compare a text")]
    [InlineData("Condition \"coins>1 and key=1\" a", "“&&” joins conditions")]
    [InlineData("Condition \"coins>1 & key=1\" a", "“&&” joins conditions")]
    [InlineData("* Pay. -> shop", "there is no step “shop”")]
    [InlineData("Jump far\n-- far\n> Far.", "the full name of this page is “a/far”")]
    [InlineData("-- in\n> In.\n== b\nJump a/in", "“a/in” lies inside another step", 5)]
    [InlineData("Jump a\n> Never.", "the story never gets here", 3)]
    [InlineData("* Go. -> a\n> Never.", "the story never gets here", 3)]
    [InlineData("* Go. -> a\nPopup Well?\n> So?\n> Never.", "the story never gets here", 5)]
    [InlineData("== a", "there already is a step “a”")]
    [InlineData("== b after c", "there is no step “c” above this one")]
    [InlineData("> One.\n| 1\n| 2\n| 3", "there are 3 translations")]
    public void AMistakeIsToldWithItsLine(string script, string mistake, int line = 2)
    {
        // Throws accepts exactly ScriptException, so a reader that breaks down with another
        // exception fails the test as well.
        var told = Assert.Throws<ScriptException>(() => Read($"== a\n{script}")).Message;
        Assert.StartsWith($"test.story, line {line}: {mistake}", told);
        // Several mistakes are told on lines of their own, so a message without a line break holds
        // one. This keeps a mistake from drawing others after it.
        Assert.DoesNotContain('\n', told);
    }

    /// <summary>The player would take what it can't read for 0, or for an empty text.</summary>
    [Theory]
    [InlineData("coins=coins+1 coins++ coins=-1 coins=(key+2)*3 said=cat said=name..last said= said=\"Half=2.5, (so-so)\" имя=\"Мира\"",
        "coins=2.5 coins+=1 coins=1,5 coins=>1 =1 coins said=“Mira” said='Mira' coins=key>1 coins==1")]
    [InlineData("key coins>=1 coins%2=0 coins-1<key key!=1 name==\"Mira\" имя==\"Мира\" coins>1&&key=1||open (coins+1)*2>5 "
        + "(coins>1)&&(key=1) (((coins+1)*2>5)||(key!=1))&&(open=1) (coins>1)&&name==\"Mira\"",
        "half>1.5 half>1,5 coins=>1 !key coins== name==“Mira” name=='Mira' (coins>1||key=1)&&open 0<coins<5 "
        + "(coins>1)&&key=1 (coins>1 ((coins>1)||(key=1))&&name==\"Mira\"", true)]
    public void AFormulaHoldsWhatThePlayerCanRead(string clear, string unclear, bool isCondition = false)
    {
        // Puts the formula where a script would hold it: a condition behind an option's "if",
        // anything else in an Expression. The option leads back to step a, which exists, so its
        // target can't be the reason for a failure.
        void Try(string formula) => Read(isCondition ? $"== a\n* Go. -> a if {formula}" : $"== a\nExpression {formula}");
        // The row is taken apart at its spaces, but a quoted text has to stay whole:
        // said="Half=2.5, (so-so)" is one formula, and its halves would each have a quotation mark
        // without a partner.
        Assert.All(Words.Split(clear), Try);
        // The words "whole numbers" show that the formula itself was refused and not something
        // around it. Brackets are one case: (coins>1)&&(key=1) is clear, while (coins>1)&&key=1
        // isn't.
        Assert.All(Words.Split(unclear), formula =>
            Assert.Contains("whole numbers", Assert.Throws<ScriptException>(() => Try(formula)).Message));
    }

    [Fact]
    public void AllMistakesAreToldAtOnceButNotWhatFollowsFromThem()
    {
        var told = Assert.Throws<ScriptException>(() => Read("# A room.\n== a\nAddObjct cat cat\nFlipObject cat\n\n* Pay.")).Message;
        Assert.Equal(["test.story, line 3", "test.story, line 6"], told.Split('\n').Select(mistake => mistake.Split(':')[0]));
    }

    /// <summary>They would be empty.</summary>
    [Fact]
    public void VariablesThatNoChapterSetsAreTold()
    {
        using var warnings = new LogLines(LogLevel.Warning);
        // Both chapters write into this one object, so a variable set in either counts for both.
        // The name given here counts as set from the start, which is why name=player isn't told.
        var variables = new Variables("player");
        ScriptReader.Read("one", """
            == a
            Expression said=cat
            Expression name=player
            > Some <variable Tea/>, <variable name/>? <variable tea/>?
            | <variable tee/>?
            Condition "open!=false && said==dog || promise" a
            AIChat "" tomo affection=hil
            """, 0, null, variables);
        // Sets what the first chapter uses but doesn't set: tea with a quoted text, open with a
        // value, and promise as the response of a talk.
        ScriptReader.Read("two", """
            == a
            Expression tea="Sencha, hot"
            Expression open=true
            AIYesNoChat "" tomo response=promise
            """, 0, null, variables);
        // Has to come after both chapters are read, because tea, open and promise get their values
        // in the second.
        variables.TellUnset();
        // Cuts each warning from behind the script's name to the first closing quotation mark, so
        // the wording after it doesn't matter. Sorting makes the test independent of the order of
        // telling.
        Assert.Equal(
            ["line 2: “cat”", "line 4: “Tea”", "line 5: “tee”", "line 6: “dog”", "line 7: “hil”"],
            warnings.Select(warning => warning["one.story, ".Length..(warning.IndexOf('”') + 1)]).Order());
    }

    [Fact]
    public void AMissingTranslationLeavesTheLineAsItIs()
    {
        using var warnings = new LogLines(LogLevel.Warning);
        // The line with "|" serves language 1 and replaces the speaker as well as the words.
        // Language 2 would need a second such line.
        const string script = "== a\nMira: Hello.\n| Мира: Привет.\nPopup \"A key\" \"It is cold.\"";
        Assert.StartsWith("Text Мира Привет.", Write(Read(script, 1)[0], "a"));
        Assert.StartsWith("Text Mira Hello.", Write(Read(script, 2)[0], "a"));
        // In language 2 both the spoken line and the popup lack a translation. They are counted in
        // a single warning instead of getting one each.
        Assert.Equal("test.story: lines without a translation for 日本語: 2", Assert.Single(warnings));
    }

    /// <summary>
    /// The name "test" is what messages show as test.story. Language 0 takes the script's own
    /// texts, and 1 the first translation below each.
    /// </summary>
    private static CommandState[] Read(string script, int language = 0) => ScriptReader.Read("test", script, language).states;

    /// <summary>
    /// The commands of a step. Each has its name and time before it, if it has any, and behind it whatever isn't as usual: texts as they are,
    /// then other members by their names.
    /// </summary>
    private static string Write(CommandState step, string id) => string.Join(" | ", step.commands.Select((command, place) =>
    {
        var type = command!.GetType();
        // A fresh command of the same type supplies the usual values. A field that equals them is
        // left out, so "MoveCameraXY" alone means that the camera goes to its defaults. A new
        // field shows up in the expected texts as soon as the reader sets it to something else.
        var usual = Activator.CreateInstance(type)!;
        // An id that is just step and place is left out; another loses the step's name and the
        // slash, so a/far becomes "far". Fields of type string are kept out of the last group,
        // which leaves texts to the two groups before it. Variables are sorted by name, so their
        // order in the dictionary doesn't matter, and numbers are written the same under any
        // culture. Empty words go last, or they would leave double spaces.
        return string.Join(' ', new[]
        {
            command.id == $"{id}/{place}" ? "" : command.id![(id.Length + 1)..],
            command.startTime == 0 ? "" : string.Create(CultureInfo.InvariantCulture, $"@{command.startTime}"),
            type.Name
        }
        .Concat(Members.TextsOf(type).Select(text => text.GetValue(command) as string))
        .Concat(type.GetProperties().Select(text => text.GetValue(command) as string))
        .Concat(type.GetFields().Where(field => field.FieldType != typeof(string) && field.Name != nameof(Command.startTime))
            .Where(field => !Equals(field.GetValue(command), field.GetValue(usual)))
            .Select(field => field.GetValue(command) is Dictionary<string, string> variables
                ? string.Join(' ', variables.Select(variable => $"{variable.Key}={variable.Value}").Order())
                : string.Create(CultureInfo.InvariantCulture, $"{field.Name}={field.GetValue(command)}")))
        .Where(word => !string.IsNullOrEmpty(word)));
    }));
}
