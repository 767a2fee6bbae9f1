/*
 * Poses DragonBones characters and compares bones, points and colours with numbers worked out by
 * hand. The tests read the doll from Fixtures, a patched copy of its text or a small file of their
 * own, and look at the armature after playing and advancing it. A Replace that finds nothing
 * changes nothing and raises no error, so whoever rewords the fixture must adapt the patches here.
 * The files count y downwards and turn clockwise while the skeleton has y upwards, hence the
 * changed signs.
 */
using Xunit;
using System.Numerics;

namespace Storvane.Skeletal.Tests;

public sealed class DragonBonesTests
{
    /// <summary>
    /// Replaces Fixtures.DragonBonesArmTimeline. The same turn of 90 degrees is keyed here as a
    /// whole transform in "frame", not in a "rotateFrame" list.
    /// </summary>
    private const string OlderTimeline = """
        {"name":"arm","translateFrame":[{"duration":5,"curve":[0.5,0,1,1]},{"duration":5,"y":40},{"duration":0}],
         "frame":[{"duration":10,"tweenEasing":0,"transform":{}},{"duration":0,"transform":{"skX":90,"skY":90}}]}
        """;

    // As the format counts: y down, degrees clockwise.
    [Theory]
    [InlineData(0.2f, 100, 7.339f, 108, 93.820f, 26.360f, 100.773f, -1.208f)]
    [InlineData(0.45f, 100, 32.793f, 130.5f, 87.011f, 48.002f, 101.624f, 11.996f)]
    [InlineData(0.7f, 100, 40, 153, 82.180f, 49.080f, 102.228f, 16.365f)]
    [InlineData(1.2f, 100, 7.339f, 108, 93.820f, 26.360f, 100.773f, -1.208f)]
    public void Poses(float time, float x, float y, float angle, float centreX, float centreY, float meshX, float meshY)
    {
        // At 10 frames a second, 0.2 is frame 2. The even turn of 90 degrees over 10 frames has
        // then added 18 to the arm's own 90, hence 108. The move to y 40 takes 5 frames, so it is
        // 0.4 through its curve, which gives 7.339. At 0.7 the second key, which has no tween,
        // holds 40. The animation loops, so 1.2 shows the same as 0.2.
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones());
        armature.Play("wave");
        armature.Advance(time);

        var arm = armature.FindBone("arm")!;
        Fixtures.Near(x, -y, arm.Position);
        Assert.Equal(angle, -arm.Rotation * 180 / MathF.PI, 0.001f);
        // Points 0 to 3 are the cloth, which is drawn first, and 4 to 7 the picture, centred 20
        // along the arm. Point 1 hangs half on the root and half on the arm: at 0.2 the root
        // leaves it at (100, -5), the arm carries it to (101.545, 2.584), and the mean is
        // (100.773, -1.208).
        var vertices = armature.Skeleton.Vertices();
        Fixtures.Near(meshX, -meshY, vertices[1]);
        Fixtures.Near(centreX, -centreY, vertices[4..].Aggregate(Vector2.Add) / 4);
    }

    [Fact]
    public void ReadsTheOlderTimelineForm()
    {
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(
            Fixtures.DragonBones.Replace(Fixtures.DragonBonesArmTimeline, OlderTimeline)));
        armature.Play("wave");
        armature.Advance(0.45f);
        // 4.5 of 10 frames add 40.5 degrees to the arm's own 90.
        Assert.Equal(130.5f, -armature.FindBone("arm")!.Rotation * 180 / MathF.PI, 0.001f);
    }

    [Fact]
    public void OnlyAdvancingMovesIt()
    {
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones());
        var playback = armature.Play("wave", 1);
        // A new time alone leaves the bones where they are. The next Advance applies it, even one
        // of zero.
        playback.Time = 0.7f;
        Fixtures.Near(100, 0, armature.FindBone("arm")!.Position);
        armature.Advance(0);
        Fixtures.Near(100, -40, armature.FindBone("arm")!.Position);

        // From 0.7 this runs past the end of the single play, so the last key holds, which has no
        // shift. A looping animation would be at 5.7, which looks like 0.7, and show -40.
        armature.Advance(5);
        Fixtures.Near(100, 0, armature.FindBone("arm")!.Position);
        playback.Time = 0.7f;
        armature.Advance(0);
        // Stopping keeps the pose as it is: the arm neither moves on nor returns to its place at
        // rest.
        armature.Stop();
        armature.Advance(1);
        Fixtures.Near(100, -40, armature.FindBone("arm")!.Position);
    }

    [Fact]
    public void SlotsKeepTheirDisplayUnlessTheAnimationKeysThem()
    {
        // Keys the display of "pic" alone: the first one for 5 frames, then -1, which shows
        // nothing.
        var keyed = Fixtures.DragonBones.Replace("\"playTimes\":0,",
            """ "playTimes":0,"slot":[{"name":"pic","displayFrame":[{"duration":5},{"duration":5,"value":-1}]}],""");
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(keyed));
        var (cloth, pic) = (armature.FindSlot("cloth")!, armature.FindSlot("pic")!);
        armature.Play("wave");
        // Both slots are emptied by hand. At 0.2 the key has brought "pic" back, while "cloth" has
        // no key and stays empty. At 0.6 the second key empties "pic" as well, so no points are
        // left.
        cloth.DisplayIndex = -1;
        pic.DisplayIndex = -1;
        armature.Advance(0.2f);
        Assert.Equal((-1, 0), (cloth.DisplayIndex, pic.DisplayIndex));
        armature.Advance(0.4f);
        Assert.Empty(armature.Skeleton.Vertices());
    }

    [Theory]
    [InlineData("value")]
    [InlineData("color")]
    public void SlotsFade(string field)
    {
        // The alpha factor rises from 0 to its default of 100 percent in 10 frames. Its key may be
        // called "value" or "color", and both must read alike.
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(Fixtures.DragonBones.Replace("\"playTimes\":0,", $$$"""
            "playTimes":0,"slot":[{"name":"pic","colorFrame":[{"duration":10,"tweenEasing":0,"{{{field}}}":{"aM":0}},{"duration":0}]}],
            """)));
        armature.Play("wave");
        armature.Advance(0.6f);
        // Frame 6 has 60 percent alpha: 0.6 * 255 = 153, or 0x99. The cloth isn't keyed, stays
        // opaque white and comes first because it is drawn first.
        Assert.Equal([0xFFFFFFFF, 0x99FFFFFF], armature.Skeleton.Colors().Distinct());
    }

    [Fact]
    public void AnAnimationKeepsItsOwnSpeed()
    {
        // At double speed, 0.1 seconds reach the pose that Poses expects at 0.2.
        var armature = new DragonBonesArmature(
            Fixtures.ReadDragonBones(Fixtures.DragonBones.Replace("\"playTimes\":0,", "\"playTimes\":0,\"scale\":2,")));
        armature.Play("wave");
        armature.Advance(0.1f);
        Fixtures.Near(100, -7.339f, armature.FindBone("arm")!.Position);
    }

    [Fact]
    public void OffsetsAreInTheParentsSpaceWithYDown()
    {
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones());
        var arm = armature.FindBone("arm")!;
        // 10 to the right, 5 down and a quarter turn clockwise, measured along the root's axes.
        // Along the arm's own axes, which are turned by 90 degrees, the 10 would lead downwards.
        arm.Offset = (10, 5, MathF.PI / 2);
        armature.Advance(0);
        Fixtures.Near(110, -5, arm.Position);
        // 90 degrees at rest and 90 more make half a turn, which may come out as pi or -pi.
        Assert.Equal(MathF.PI, MathF.Abs(arm.Rotation), 0.001f);
        Assert.Equal((10f, 5f), (arm.Offset.X, arm.Offset.Y));
        Assert.Null(arm.Parent!.Parent);
    }

    /// <summary>
    /// The second name closes its own quotation mark and adds a type. That turns the display into
    /// the nested character "badge", which shows the same box.
    /// </summary>
    [Theory]
    [InlineData("box")]
    [InlineData("badge\",\"type\":\"armature")]
    public void WearsAnotherSkinByBoneNames(string display)
    {
        // The other file lists its bones in another order and has no "cloth".
        var coat = Fixtures.ReadDragonBones($$$"""
            {"armature":[{"name":"coat","bone":[{"name":"spare"},{"name":"arm"}],"slot":[{"name":"pic","parent":"arm"}],
             "skin":[{"slot":[{"name":"pic","display":[{"name":"{{{display}}}","transform":{"x":40}}]}]}]},
             {"name":"badge","bone":[{"name":"pin"}],"slot":[{"name":"pin","parent":"pin"}],
             "skin":[{"slot":[{"name":"pin","display":[{"name":"box"}]}]}]}]}
            """);
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones());
        // Nested characters are limited, but putting on a skin again needs no new ones.
        for (var i = 0; i < 300; i++)
        {
            armature.Wear(coat);
            armature.Advance(0);
        }
        var vertices = armature.Skeleton.Vertices();
        // Four points of the picture and four of the cloth, which the doll keeps since the coat
        // has none.
        Assert.Equal(8, vertices.Length);
        // The box lies 40 along the doll's arm, which starts at x 100 and points down. Placed by
        // the coat's own arm, which is neither moved nor turned, it would be at (40, 0).
        Fixtures.Near(100, -40, vertices[4..].Aggregate(Vector2.Add) / 4);
    }

    [Fact]
    public void AnimationsMoveMeshPoints()
    {
        // "offset" counts single numbers, not points: 1 is the y of point 0, which the end key
        // moves 8 down.
        var text = Fixtures.DragonBones.Replace("\"playTimes\":0,", """
            "playTimes":0,"ffd":[{"slot":"cloth","name":"sheet",
             "frame":[{"duration":10,"tweenEasing":0},{"duration":0,"offset":1,"vertices":[8]}]}],
            """);
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(text));
        armature.Play("wave", 1);
        armature.Advance(0.5f);
        // Half way, the point has moved by 4: -5 + 4 = -1 in the file, so 1 with y up.
        Fixtures.Near(0, 1, armature.Skeleton.Vertices()[0]);
    }

    [Fact]
    public void MeshesOfOneNameMayDifferInTheirPoints()
    {
        // The last display is empty: it shares a mesh that doesn't exist.
        var text = Fixtures.DragonBones.Replace("\"playTimes\":0,",
                """ "playTimes":0,"ffd":[{"slot":"cloth","name":"sheet","frame":[{"vertices":[8]}]}],""")
            .Replace("\"bonePose\":[0,1,0,0,1,0,0,1,0,1,-1,0,100,0]}", """
                "bonePose":[0,1,0,0,1,0,0,1,0,1,-1,0,100,0]},
                {"type":"mesh","name":"sheet","path":"box","vertices":[0,0,9,0,9,9,0,9,5,5,6,6,7,7,8,8],
                 "uvs":[0,0,1,0,1,1,0,1,0,0,0,0,0,0,0,0],"triangles":[0,1,2]},
                {"type":"mesh","name":"copy","path":"box","share":"nothing"}
                """);
        // The animation names the mesh "sheet", and two displays with 4 and 8 points bear that
        // name. Its keys must fit whichever of them is shown.
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(text));
        armature.Play("wave");
        // The picture adds its 4 points to each count: 4 + 4, 8 + 4 and 0 + 4.
        foreach (var (display, points) in new[] { (0, 8), (1, 12), (2, 4) })
        {
            armature.FindSlot("cloth")!.DisplayIndex = display;
            armature.Advance(0);
            Assert.Equal(points, armature.Skeleton.Vertices().Length);
        }
    }

    [Fact]
    public void SlotsShowNestedCharacters()
    {
        // A lamp on the arm that holds the doll again, which must come to an end.
        var text = Fixtures.DragonBones
            .Replace("""{"name":"box","transform":{"x":20}}""", """{"type":"armature","name":"lamp","transform":{"x":20}}""")
            .Replace("\"armature\":[{", """
                "armature":[{"name":"lamp","defaultActions":[{"gotoAndPlay":"rise"}],"bone":[{"name":"stem"}],
                 "slot":[{"name":"glass","parent":"stem"},{"name":"doll","parent":"stem"}],
                 "skin":[{"slot":[{"name":"glass","display":[{"name":"box"}]},
                  {"name":"doll","display":[{"type":"armature","name":"doll"}]}]}],
                 "animation":[{"name":"rise","duration":10,"playTimes":0,
                  "bone":[{"name":"stem","translateFrame":[{"duration":10,"x":5}]}]}]},{
                """);
        // Calls the reader directly because the lamp now comes first in the file, and
        // ReadDragonBones would return that one instead of the doll.
        var atlas = DragonBonesReader.ReadAtlas(Fixtures.Json(Fixtures.DragonBonesAtlas), 0, 0);
        var armature = new DragonBonesArmature(DragonBonesReader.ReadSkeletons(Fixtures.Json(text), [atlas])[1]);
        armature.Advance(0.1f);
        // The doll plays nothing, but the lamp starts "rise" by its default action. The box is 20
        // along the arm plus 5 by the lamp's stem, which makes 25 below the arm's start. The range
        // ends at 8 because deeper characters may add points after it.
        Fixtures.Near(100, -25, armature.Skeleton.Vertices()[4..8].Aggregate(Vector2.Add) / 4);
    }

    [Fact]
    public void ACharacterNestedInItselfIsCutOff()
    {
        // With 100 slots that each show the character again, the second level would have 10,000 of
        // them and the third a million.
        var slots = Enumerable.Range(0, 100).Select(i => $$"""{"name":"{{i}}","parent":"a"}""");
        var displays = Enumerable.Range(0, 100).Select(i =>
            $$"""{"name":"{{i}}","display":[{"type":"armature","name":"me"},{"name":"box"}]}""");
        // There is nothing to assert: the test passes when reading and advancing come to an end
        // without an exception.
        new DragonBonesArmature(Fixtures.ReadDragonBones($$"""
            {"armature":[{"name":"me","bone":[{"name":"a"}],"slot":[{{string.Join(',', slots)}}],
             "skin":[{"slot":[{{string.Join(',', displays)}}]}]}]}
            """)).Advance(0);
    }

    [Theory]
    [InlineData("", 3)]
    [InlineData("\"actions\":[[\"gotoAndPlay\",\"sink\"]],", -3)]
    public void NestedCharactersFollowTheirSlotsCues(string actions, float atFirst)
    {
        // The slot shows the lamp, cues "sink" at frame 8 and changes to a plain box from frame 15
        // to the loop's end at 20. Without an action on the slot the lamp begins with its default
        // "rise"; with one, it sinks from the start. Both move by 1 per frame.
        var text = $$"""
            {"frameRate":10,"armature":[{"name":"doll","bone":[{"name":"hand"}],
             "slot":[{{{actions}}"name":"hand","parent":"hand","blendMode":"add"}],
              "skin":[{"slot":[{"name":"hand","display":[{"type":"armature","name":"lamp"},{"name":"box"}]}]}],
              "animation":[{"name":"hold","duration":20,"playTimes":0,"slot":[{"name":"hand","displayFrame":[
                {"duration":8},{"duration":7,"actions":[{"gotoAndPlay":"sink"}]},{"duration":5,"value":1}]}]}]},
             {"name":"lamp","bone":[{"name":"stem"}],"slot":[{"name":"glass","parent":"stem"}],
              "skin":[{"slot":[{"name":"glass","display":[{"name":"box"}]}]}],"defaultActions":[{"gotoAndPlay":"rise"}],"animation":[
                {"name":"rise","duration":10,"bone":[{"name":"stem","translateFrame":[{"duration":10,"tweenEasing":0},
                 {"duration":0,"y":-10}]}]},
                {"name":"sink","duration":10,"bone":[{"name":"stem","translateFrame":[{"duration":10,"tweenEasing":0},
                 {"duration":0,"y":10}]}]}]}]}
            """;
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(text));
        var playback = armature.Play("hold");
        armature.Advance(0);
        Until(0.3f, atFirst);
        // The cue at 0.8 starts "sink" from its beginning, even if it was already playing, so 0.3
        // seconds later the lamp is 3 down.
        Until(1.1f, -3);
        Until(1.6f, 0);
        // The box has ended the lamp's turn. When the loop brings the lamp back at 2.0, it begins
        // as it did at first.
        Until(2.3f, atFirst);
        Until(3.1f, -3);

        // Scrubbed, it shows the same.
        armature.Seek(playback, 1.2f);
        // 1.2 is 0.4 seconds after the cue, although the playback was at 3.1 before the jump.
        Fixtures.Near(0, -4, Centre());
        var mesh = new SkeletonMesh();
        mesh.Build(armature.Skeleton);
        // The lamp's own slot names no blend mode. The additive one comes from the doll's slot
        // that holds the lamp.
        Assert.Equal(SlotBlend.Additive, Assert.Single(mesh.Runs.ToArray()).Style.Blend);

        // Goes in small steps, so that cues are passed as in play. playback.Time must count on
        // beyond the loop's 2 seconds, or 2.3 would never be reached. The margin keeps rounding
        // from adding a step, which would change the height by 1.
        void Until(float time, float height)
        {
            while (playback.Time < time - 0.001f)
                armature.Advance(0.1f);
            Fixtures.Near(0, height, Centre());
        }

        Vector2 Centre() => armature.Skeleton.Vertices().Aggregate(Vector2.Add) / 4;
    }

    [Theory]
    [InlineData(0, 50, 0)]
    [InlineData(0.6f, 30, -40)]
    [InlineData(0.9f, 30, 40)]
    public void AnimationsChangeHowBonesReach(float time, float x, float y)
    {
        // Two bones of 50 reach for a goal 60 away. Half of that is 30, and the joint stands off
        // by the root of 50 * 50 - 30 * 30, which is 40. At 0 the weight is 0 and the arm stays
        // straight. Frames 5 to 7 bend to one side, and the last key, which names no side, bends
        // to the other.
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones("""
            {"frameRate":10,"armature":[{"name":"arm","ik":[{"name":"reach","bone":"lower","target":"goal","chain":1}],
              "bone":[{"name":"upper"},{"name":"lower","parent":"upper","length":50,"transform":{"x":50}},
               {"name":"goal","transform":{"x":60}}],
              "animation":[{"name":"bend","duration":10,"ik":[{"name":"reach","frame":[
                {"duration":5,"tweenEasing":0,"weight":0},{"duration":3,"bendPositive":false},{"duration":2}]}]}]}]}
            """));
        armature.Play("bend");
        armature.Advance(time);
        Fixtures.Near(x, y, armature.FindBone("lower")!.Position);
    }

    [Theory]
    [InlineData(0.35f)]
    [InlineData(0.85f)]
    public void TimelinesHaveTheirOwnSpeedAndOffset(float time)
    {
        // The line break in the search text matters: it picks the arm's timeline and not the bone
        // of that name, which is followed by its parent.
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(
            Fixtures.DragonBones.Replace("\"name\":\"arm\",\n", "\"name\":\"arm\",\"scale\":2,\"offset\":5,")));
        armature.Play("wave");
        armature.Advance(time);
        // 0.35 is frame 3.5, and double speed makes it 7. A shift of 5 in a loop of 10 leads to
        // frame 2, where y is 7.339. 0.85 becomes 17 and ends on frame 2 as well.
        Fixtures.Near(100, -7.339f, armature.FindBone("arm")!.Position);
    }

    [Theory]
    [InlineData(7, 20, 1)]
    [InlineData(10, 30, 1)]
    [InlineData(11, 17, 3)]
    public void AShiftedTimelineThatEndsOnAKeyShowsIt(int key, int duration, int playTimes)
    {
        // The shift equals the second key's frame, so the end of the animation falls exactly on
        // that key: 17 + 11 = 28, which is 11 in a loop of 17. These frames have no exact time in
        // seconds at 24 a second, and a result slightly too low would show display 0.
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones($$"""
            {"frameRate":24,"armature":[{"name":"doll","bone":[{"name":"root"}],"slot":[{"name":"face","parent":"root"}],
              "skin":[{"slot":[{"name":"face","display":[{"name":"box"},{"name":"box"}]}]}],
              "animation":[{"name":"blink","duration":{{duration}},"playTimes":{{playTimes}},"slot":[{"name":"face","offset":{{key}},
               "displayFrame":[{"duration":{{key}}},{"duration":{{duration - key}},"value":1}]}]}]}]}
            """));
        armature.Play("blink");
        // One second more than all the plays together, so the animation has surely ended and holds
        // its last pose.
        armature.Advance(playTimes * duration / 24f + 1);
        Assert.Equal(1, armature.Skeleton.Pose.Displays[0]);
    }

    [Fact]
    public void ColorOffsetsChangeWhiteAndBlack()
    {
        var armature = new DragonBonesArmature(Fixtures.ReadDragonBones(Fixtures.DragonBones
            .Replace("\"parent\":\"arm\"", "\"parent\":\"arm\",\"color\":{\"rM\":50,\"rO\":51,\"gO\":-255}")
            .Replace("\"playTimes\":0,", "\"playTimes\":0,\"slot\":[{\"name\":\"pic\",\"colorFrame\":[{}]}],")));
        // White is factor plus offset and black the offset alone: red has 0.5 + 51 / 255 = 0.7 and
        // 0.2, green 1 - 1 = 0 and -1, while blue is unchanged.
        Assert.Equal(new Tones(new(0.7f, 0, 1), new(0.2f, -1, 0)), TonesOfPicture());
        armature.Play("wave");
        armature.Advance(0);
        // The empty colour key stands for plain colours and replaces the slot's own, so no tones
        // remain.
        Assert.Null(TonesOfPicture());

        Tones? TonesOfPicture()
        {
            var mesh = new SkeletonMesh();
            mesh.Build(armature.Skeleton);
            // The picture's slot is drawn last, so its run is the last one.
            return mesh.Runs[^1].Style.Tones;
        }
    }

    [Fact]
    public void ListsUnsupportedFeatures()
    {
        var data = Fixtures.ReadDragonBones("""
            {"armature":[{"bone":[{"name":"a"},{"name":"b","type":"surface"}],"slot":[{"name":"a","parent":"a","blendMode":"erase"}],
              "path":[{"name":"p"}],"defaultActions":[{"gotoAndStop":"x"}],"skin":[{"slot":[{"name":"a","display":[{"type":"path"}]}]}],
              "animation":[{"timeline":[{"type":40}]}]}]}
            """);
        // Reading succeeds in spite of these features and reports them in alphabetical order.
        Assert.Equal(
            [
                "actions other than gotoAndPlay", "blend mode erase", "display type path", "surface bones", "the list 'path'",
                "typed timelines"
            ],
            data.LeftOut);
    }

    /// <summary>
    /// In turn: a parent that doesn't exist, a triangle with point 9 of 4, a point that claims
    /// 20000 bones in a short list, a pose for a bone 7 that isn't there, and text in place of a
    /// number.
    /// </summary>
    [Theory]
    [InlineData("\"parent\":\"root\",\"length\"", "\"parent\":\"nobody\",\"length\"")]
    [InlineData("\"triangles\":[0,1,2,0,2,3]", "\"triangles\":[0,1,2,0,2,9]")]
    [InlineData("\"weights\":[1,0,1,2,", "\"weights\":[1,0,1,20000,")]
    [InlineData("\"bonePose\":[0,1,0,0,1,0,0,1,", "\"bonePose\":[0,1,0,0,1,0,0,7,")]
    [InlineData("\"frameRate\":10", "\"frameRate\":\"fast\"")]
    public void DamagedFilesThrowInvalidData(string sound, string damaged)
    {
        // Makes sure that the damage is really done. Otherwise a reworded fixture would be read
        // intact and the next line would fail for a misleading reason.
        Assert.Contains(sound, Fixtures.DragonBones);
        Assert.Throws<InvalidDataException>(() => Fixtures.ReadDragonBones(Fixtures.DragonBones.Replace(sound, damaged)));
    }
}
