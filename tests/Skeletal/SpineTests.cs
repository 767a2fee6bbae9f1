using Xunit;
using System.Numerics;

namespace Storvane.Skeletal.Tests;

public sealed class SpineTests
{
    [Theory]
    [InlineData(0.2f, 100, 0, 94.424f, 98.457f, 19.940f, 100.116f, -3.996f)]
    [InlineData(0.75f, 100, 20, 142.778f, 84.074f, 32.098f, 99.005f, 8.256f)]
    [InlineData(1, 100, 0, 180, 80, 0, 97.5f, -2.5f)]
    public void Poses(float time, float x, float y, float angle, float centreX, float centreY, float meshX, float meshY)
    {
        const string newer = """ "attachments":{"default":{"cloth":{"sheet":{"deform":[{},{"time":1,"offset":4,"vertices":[10,0]}]}}}}""";
        const string older = """ "deform":{"default":{"cloth":{"sheet":[{},{"time":1,"offset":4,"vertices":[10,0]}]}}}""";
        var olderForm = Fixtures.Spine.Replace("\"curve\":[0.5,0,1,90]", "\"curve\":0.5").Replace("\"value\":90", "\"angle\":90")
            .Replace(newer.Trim(), older.Trim());
        var oldestForm = olderForm.Replace("\"curve\":0.5", "\"curve\":[0.5,0,1,1]")
            .Replace("\"skins\":[{\"name\":\"default\",\"attachments\":{", "\"skins\":{\"default\":{").Replace("}}}}],", "}}}},");
        Assert.Contains("\"deform\":{", olderForm);

        foreach (var text in new[] { Fixtures.Spine, olderForm, oldestForm })
        {
            var skeleton = Posed(Fixtures.ReadSpine(text), player => player.Loop("wave").Loop = false, time);
            var arm = skeleton.World(1);
            Fixtures.Near(x, y, arm.Translation);
            Assert.Equal(0, Angles.Short(angle - Angles.Of(arm.AxisX())), 0.001f);
            var vertices = skeleton.Vertices();
            Fixtures.Near(meshX, meshY, vertices[1]);
            // The atlas kept 18 × 8 of 20 × 10 pixels, evenly cut.
            Fixtures.Near(centreX, centreY, vertices[4..].Aggregate(Vector2.Add) / 4);
        }
    }

    [Fact]
    public void AnUnfinishedCurveIsAStraightLine()
    {
        var data = Fixtures.ReadSpine("""
            {"skeleton":{"spine":"3.7.0"},"bones":[{"name":"arm"}],"skins":{},
             "animations":{"wave":{"bones":{"arm":{"rotate":[{"curve":[0.5,0]},{"time":1,"angle":90}]}}}}}
            """);
        Assert.Equal(45, Angles.Of(Posed(data, player => player.Loop("wave"), 0.5f).World(0).AxisX()), 0.001f);
    }

    [Fact]
    public void AtlasFindsPixelsInBothForms()
    {
        const string older = "\n\nfixture.png\r\nsize: 64, 32\r\n"
            + "box\r\n  rotate: true\r\n  xy: 2, 2\r\n  size: 18, 8\r\n  orig: 20, 10\r\n  offset: 1, 1\r\n  index: -1\r\n";
        foreach (var text in new[] { Fixtures.SpineAtlas, older })
            Fixtures.Near(9, 17, SpineAtlasReader.Read(text).Find("box")!.PagePixel(new(0.2f, 0.8f)));
    }

    [Fact]
    public void HigherTracksLieOverLowerOnes()
    {
        var data = Fixtures.ReadSpine(Fixtures.Spine.Replace("\"animations\":{",
            """ "animations":{"raise":{"bones":{"arm":{"translatey":[{"value":7}]}}},"""));
        var skeleton = Posed(data, player =>
        {
            player.Loop("raise", 1);
            player.Loop("wave");
        }, 0.75f);
        Fixtures.Near(100, 7, skeleton.World(1).Translation);
        Assert.Equal(142.778f, Angles.Of(skeleton.World(1).AxisX()), 0.001f);
    }

    [Fact]
    public void FadesOverFromThePreviousAnimation()
    {
        var data = Fixtures.ReadSpine(Fixtures.Spine.Replace("\"animations\":{",
            """ "animations":{"raise":{"bones":{"arm":{"translate":[{"y":10}]}}},"turn":{"bones":{"arm":{"rotate":[{"value":300}]}}},"""));
        var skeleton = new Skeleton(data);
        var player = new Player(data);
        player.Loop("raise");
        player.Advance(skeleton, 1);
        player.Loop("turn").MixDuration = 2;
        player.Advance(skeleton, 0.5f);

        // A quarter of the fade: the height, which only the old animation has keys for, sinks back; the angle takes the short way round.
        Fixtures.Near(100, 7.5f, skeleton.World(1).Translation);
        Assert.Equal(75, Angles.Of(skeleton.World(1).AxisX()), 0.001f);
        player.Advance(skeleton, 2);
        Fixtures.Near(100, 0, skeleton.World(1).Translation);

        player.Stop(skeleton);
        player.Advance(skeleton, 1);
        Assert.Equal(30, Angles.Of(skeleton.World(1).AxisX()), 0.001f);

        // Stopped while it fades in over another that does, too, it stays there, and is found there another time.
        foreach (var name in new[] { "raise", "turn", "raise" })
        {
            player.Loop(name).MixDuration = 2;
            player.Advance(skeleton, 0.5f);
        }
        var (place, angle) = (skeleton.World(1).Translation, Angles.Of(skeleton.World(1).AxisX()));
        player.Stop(skeleton);
        player.Advance(skeleton, 1);
        var found = new Skeleton(data);
        player.Resume(player.Motions);
        player.Advance(found, 0);
        player.Stop(found);
        foreach (var stopped in new[] { skeleton, found })
        {
            Fixtures.Near(place.X, place.Y, stopped.World(1).Translation);
            Assert.Equal(angle, Angles.Of(stopped.World(1).AxisX()), 0.001f);
        }

        // Stopped in the moment of its start, it is seen all the same.
        player.Loop("raise");
        player.Loop("turn").MixDuration = 2;
        player.Stop(skeleton);
        player.Advance(skeleton, 0);
        Fixtures.Near(100, 0, skeleton.World(1).Translation);
    }

    [Fact]
    public void SlotsChangeTheirOrderAndColor()
    {
        var data = Fixtures.ReadSpine(Fixtures.Spine.Replace("\"animations\":{", """
            "animations":{"glow":{"drawOrder":[{"offsets":[{"slot":"cloth","offset":1}]}],"slots":{"pic":{"rgba":[{"color":"ff8000ff"}]}}},
            """));
        var skeleton = Posed(data, player => player.Loop("glow"), 0);
        Assert.Equal(0xFFFF8000, skeleton.Colors()[0]);
        skeleton.SetSlotsToSetup();
        Assert.Equal(0xFFFFFFFF, skeleton.Colors()[4]);
    }

    [Fact]
    public void SkinsFallBackToTheDefaultOne()
    {
        var data = Fixtures.ReadSpine(Fixtures.Spine.Replace("\"skins\":[",
            """ "skins":[{"name":"night","attachments":{"pic":{"box":{"x":40,"width":20,"height":10}}}},"""));
        var skeleton = new Skeleton(data);
        skeleton.SetSkin("night");
        var vertices = skeleton.Vertices();
        Assert.Equal(8, vertices.Length);
        Fixtures.Near(100, 40, vertices[4..].Aggregate(Vector2.Add) / 4);
        Assert.Throws<ArgumentException>(() => skeleton.SetSkin("day"));
        Assert.Throws<ArgumentException>(() => skeleton.SetSkin(""));
    }

    [Fact]
    public void LinkedMeshesMoveLikeTheirParent()
    {
        var data = Fixtures.ReadSpine(Fixtures.Spine.Replace("\"skins\":[",
            """ "skins":[{"name":"night","attachments":{"cloth":{"sheet":{"type":"linkedmesh","parent":"sheet","path":"box"}}}},"""));
        var skeleton = Posed(data, player => player.Loop("wave").Loop = false, 1);
        skeleton.SetSkin("night");
        Fixtures.Near(97.5f, -2.5f, skeleton.Vertices()[1]);
    }

    [Theory]
    [InlineData(0, 0.75f)]
    [InlineData(0.5f, 0.90625f)]
    [InlineData(1, 1)]
    public void OutlinesClipTheSlotsAfterThem(float time, float share)
    {
        // An L that lets through three quarters of the first square and none of its rules to the second. It grows to a full square.
        var data = Fixtures.ReadSpine("""
            {"bones":[{"name":"root"}],
             "slots":[{"name":"hole","bone":"root","attachment":"hole"},{"name":"one","bone":"root","attachment":"box"},
              {"name":"two","bone":"root","attachment":"box"}],
             "skins":[{"name":"default","attachments":{
              "hole":{"hole":{"type":"clipping","end":"one","vertexCount":6,"vertices":[-10,-10, 10,-10, 10,0, 0,0, 0,10, -10,10]}},
              "one":{"box":{"width":20,"height":20}},"two":{"box":{"x":50,"width":20,"height":20}}}}],
             "animations":{"open":{"attachments":{"default":{"hole":{"hole":{"deform":[{},{"time":1,"offset":5,"vertices":[10,0,10]}]}}}}}}}
            """);
        var mesh = new SkeletonMesh();
        mesh.Build(Posed(data, player => player.Loop("open").Loop = false, time));
        var run = mesh.Runs[0];
        var (clipped, whole) = (0f, 0f);
        for (var i = 0; i < run.IndexCount; i += 3)
        {
            var (a, b, c) = (run.Positions[run.Indices[i]], run.Positions[run.Indices[i + 1]], run.Positions[run.Indices[i + 2]]);
            var area = Math.Abs((b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X)) / 2;
            if (a.X < 20)
                clipped += area;
            else
                whole += area;
        }
        // The atlas cut a pixel off each side of the picture's 20 by 10.
        Assert.Equal(18 * 16, whole, 0.01f);
        Assert.Equal(18 * 16 * share, clipped, 0.01f);
    }

    [Theory]
    [InlineData("noRotationOrReflection", 100, 50, 0)]
    [InlineData("noScale", 100, 50, 90)]
    [InlineData("onlyTranslation", 100, 50, 0)]
    public void BonesChooseWhatTheyInherit(string inherit, float x, float y, float angle)
    {
        // Bone 1 is set up so, and an animation changes bone 2 to it.
        var data = Fixtures.ReadSpine($$"""
            {"bones":[{"name":"a","x":100,"rotation":90,"scaleX":2,"scaleY":2},{"name":"b","parent":"a","x":25,"inherit":"{{inherit}}"},
              {"name":"c","parent":"a","x":25}],
             "animations":{"let go":{"bones":{"c":{"inherit":[{"inherit":"{{inherit}}"}]} } } } }
            """);
        var skeleton = Posed(data, player => player.Loop("let go"), 0);
        foreach (var bone in new[] { 1, 2 })
        {
            Fixtures.Near(x, y, skeleton.World(bone).Translation);
            Assert.Equal(angle, Angles.Of(skeleton.World(bone).AxisX()), 0.001f);
            Assert.Equal(inherit == "noRotationOrReflection" ? 2 : 1, skeleton.World(bone).AxisX().Length(), 0.001f);
        }
    }

    [Theory]
    [InlineData("\"bendPositive\":true", 30, -40, 60, 0)]
    [InlineData("\"bendPositive\":false", 30, 40, 60, 0)]
    [InlineData("\"mix\":0.5", 47.925f, -14.255f, 88.083f, 15.532f)]
    public void ArmsReachForTheirTarget(string reach, float elbowX, float elbowY, float handX, float handY)
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine($$"""
            {"bones":[{"name":"upper","rotation":20},{"name":"lower","parent":"upper","x":50,"length":50},
             {"name":"hand","parent":"lower","x":50},{"name":"goal","x":60}],
             "ik":[{"name":"reach","bones":["upper","lower"],"target":"goal",{{reach}}}]}
            """));
        Fixtures.Near(elbowX, elbowY, skeleton.World(1).Translation);
        Fixtures.Near(handX, handY, skeleton.World(2).Translation);
    }

    [Theory]
    [InlineData("\"mix\":1", 100)]
    [InlineData("\"softness\":30", 100)]
    [InlineData("\"stretch\":true", 140)]
    [InlineData("\"stretch\":true,\"softness\":30", 140)]
    public void ArmsFollowWithoutAJump(string reach, float farthest)
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine($$"""
            {"bones":[{"name":"upper"},{"name":"lower","parent":"upper","x":50,"length":50},{"name":"hand","parent":"lower","x":50},
             {"name":"goal"}],
             "ik":[{"name":"reach","bones":["upper","lower"],"target":"goal",{{reach}}}]}
            """));
        var before = 0f;
        for (var distance = 10f; distance <= 140; distance += 0.5f)
        {
            skeleton.Pose.Values[DataBuilder.Place(3, BoneValue.X)] = distance;
            skeleton.UpdateWorld();
            var hand = skeleton.World(2).Translation;
            Assert.Equal(0, hand.Y, 0.05f);
            Assert.InRange(hand.X - before, 0, distance > 10 ? 0.51f : 10.01f);
            before = hand.X;
        }
        Assert.InRange(before, farthest - 15, farthest + 0.01f);
    }

    [Fact]
    public void AnArmFoldsToTheSideItBendsTo()
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine("""
            {"bones":[{"name":"upper"},{"name":"lower","parent":"upper","x":50,"length":30},{"name":"goal"}],
             "ik":[{"name":"reach","bones":["upper","lower"],"target":"goal","mix":0.5}]}
            """));
        for (var degrees = 5; degrees < 85; degrees++)
        {
            var goal = Angles.Direction(degrees) * 10;
            skeleton.Pose.Values[DataBuilder.Place(2, BoneValue.X)] = goal.X;
            skeleton.Pose.Values[DataBuilder.Place(2, BoneValue.Y)] = goal.Y;
            skeleton.UpdateWorld();
            Assert.Equal(degrees / 2f + 90, Angles.Of(skeleton.World(1).AxisX()), 0.01f);
        }
    }

    [Theory]
    [InlineData("\"stretch\":true", 80, 80)]
    [InlineData("\"stretch\":true", 30, 50)]
    [InlineData("\"compress\":true", 30, 30)]
    [InlineData("\"compress\":true,\"mix\":0.5", 30, 40)]
    public void SingleBonesGrowAndShrink(string reach, float distance, float length)
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine($$"""
            {"bones":[{"name":"arm","length":50},{"name":"hand","parent":"arm","x":50},{"name":"goal","x":{{distance}}}],
             "ik":[{"name":"reach","bones":["arm"],"target":"goal",{{reach}}}]}
            """));
        Fixtures.Near(length, 0, skeleton.World(1).Translation);
    }

    /// <summary>Two straight pieces of 30 and 40 units, of which the second turns left.</summary>
    [Theory]
    [InlineData("\"position\":20,\"positionMode\":\"fixed\"", 20, 0, 30, 10, 90)]
    [InlineData("\"position\":-10,\"positionMode\":\"fixed\",\"spacing\":15", -10, 0, 25, 0, 0)]
    [InlineData("\"position\":0.5,\"spacing\":0.5,\"spacingMode\":\"percent\"", 30, 5, 30, 40, 90)]
    [InlineData("\"spacing\":25,\"spacingMode\":\"fixed\",\"rotateMode\":\"chain\"", 0, 0, 25, 0, 75.964f)]
    [InlineData("\"spacingMode\":\"proportional\",\"rotateMode\":\"chainScale\",\"mixRotate\":0", 0, 0, 30, 5, 0)]
    public void BonesLineUpAlongAPath(string constraint, float x, float y, float nextX, float nextY, float nextAngle)
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine("""
            {"bones":[{"name":"root"},{"name":"one","parent":"root","length":20},{"name":"two","parent":"one","x":20,"length":20}],
             "slots":[{"name":"way","bone":"root","attachment":"way"}],
             "path":[{"name":"line","bones":["one","two"],"target":"way",CONSTRAINT}],
             "skins":[{"name":"default","attachments":{"way":{"way":{"type":"path","vertexCount":9,
              "vertices":[0,0,0,0,0,0, 30,0,30,0,30,0, 30,40,30,40,30,40]}}}}]}
            """.Replace("CONSTRAINT", constraint)));
        Assert.Equal(0, Vector2.Distance(new(x, y), skeleton.World(1).Translation), 0.1f);
        Assert.Equal(0, Vector2.Distance(new(nextX, nextY), skeleton.World(2).Translation), 0.1f);
        Assert.Equal(nextAngle, Angles.Of(skeleton.World(2).AxisX()), 0.1f);
    }

    [Theory]
    [InlineData("\"mode\":\"loop\",\"delay\":0.1,\"index\":1", "1,2,0,1,2")]
    [InlineData("\"mode\":\"once\",\"delay\":0.1", "0,1,2,2,2")]
    [InlineData("\"mode\":\"pingpongReverse\",\"delay\":0.1", "2,1,0,1,2")]
    [InlineData("\"index\":2,\"delay\":0.1", "2,2,2,2,2")]
    public void PictureSequencesPlay(string key, string shown)
    {
        var atlas = SpineAtlasReader.Read("""
            fire.png
            size: 64, 64
            fire07
            bounds: 0, 0, 10, 10
            fire08
            bounds: 0, 0, 20, 10
            fire09
            bounds: 0, 0, 30, 10
            """);
        var data = SpineReader.Read("""
            {"bones":[{"name":"root"}],"slots":[{"name":"fire","bone":"root","attachment":"fire"}],
             "skins":[{"name":"default","attachments":{"fire":{"fire":{"sequence":{"count":3,"start":7,"digits":2,"setup":1}}}}}],
             "animations":{"burn":{"events":[{"time":1}],"attachments":{"default":{"fire":{"fire":{"sequence":[{KEY}]}}}}}}}
            """.Replace("KEY", key), atlas);
        Assert.Equal(10, new Skeleton(data).Vertices().Max(vertex => vertex.X));
        var pictures = Enumerable.Range(0, 5).Select(i =>
            Posed(data, player => player.Loop("burn").Loop = false, i * 0.1f).Vertices().Max(vertex => vertex.X) / 5 - 1);
        Assert.Equal(shown, string.Join(',', pictures));
    }

    [Fact]
    public void SkinsBringBonesAndConstraints()
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine("""
            {"bones":[{"name":"arm"},{"name":"goal","y":60},{"name":"wings","skin":true},{"name":"wing","parent":"wings"}],
             "slots":[{"name":"wing","bone":"wing","attachment":"box"}],
             "constraints":[{"type":"ik","name":"reach","bones":["arm"],"target":"goal"},{"type":"slider","name":"new"}],
             "skins":[{"name":"default","attachments":{"wing":{"box":{}}}},{"name":"armed","ik":["reach"]},
              {"name":"winged","bones":["wings"]}]}
            """));
        Assert.Equal(["slider constraints"], skeleton.Data.LeftOut);
        foreach (var (skin, angle, vertices) in new[] { ("default", 0, 0), ("armed", 90, 0), ("winged", 0, 4) })
        {
            skeleton.SetSkin(skin);
            skeleton.UpdateWorld();
            Assert.Equal(angle, Angles.Of(skeleton.World(0).AxisX()), 0.001f);
            Assert.Equal(vertices, skeleton.Vertices().Length);
        }
    }

    [Fact]
    public void TwoKeysAtOneTimeMakeAJump()
    {
        var data = Fixtures.ReadSpine(Fixtures.Spine.Replace("\"animations\":{",
            """ "animations":{"jump":{"bones":{"arm":{"translatey":[{},{"time":0.5,"value":1},{"time":0.5,"value":9}]}}},"""));
        Fixtures.Near(100, 9, Posed(data, player => player.Loop("jump").Loop = false, 0.5f).World(1).Translation);
    }

    [Fact]
    public void AnimationsLastUntilTheirLastEvent()
    {
        var data = Fixtures.ReadSpine(Fixtures.Spine.Replace("\"wave\":{", "\"wave\":{\"events\":[{\"time\":1.5,\"name\":\"end\"}],"));
        Assert.Equal(1.5f, data.FindAnimation("wave")!.Duration);
    }

    [Fact]
    public void FollowersApproachTheTargetByTheirMix()
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine("""
            {"bones":[{"name":"goal","x":100,"rotation":80,"scaleX":3},{"name":"hat"},{"name":"feather","parent":"hat","x":10}],
             "transform":[{"name":"follow","bones":["hat"],"target":"goal","rotation":10,"mixRotate":1,"mixX":0.5,"mixScaleX":0}]}
            """));
        Fixtures.Near(50, 0, skeleton.World(1).Translation);
        Fixtures.Near(50, 10, skeleton.World(2).Translation);
    }

    /// <summary>A target turned by 30 degrees in a parent turned by 90, and a follower that has 20 of its own.</summary>
    [Theory]
    [InlineData("\"mixRotate\":1", 120)]
    [InlineData("\"mixRotate\":0.5,\"rotation\":10", 75)]
    [InlineData("\"local\":true", 30)]
    [InlineData("\"local\":true,\"mixRotate\":0.5,\"rotation\":10", 30)]
    [InlineData("\"local\":true,\"relative\":true", 50)]
    [InlineData("\"relative\":true,\"mixRotate\":0.5", 80)]
    public void FollowersTurnWithTheTarget(string follow, float angle)
    {
        var skeleton = new Skeleton(Fixtures.ReadSpine($$"""
            {"bones":[{"name":"arm","rotation":90},{"name":"hand","parent":"arm","rotation":30},{"name":"twin","rotation":20}],
             "transform":[{"name":"follow","bones":["twin"],"target":"hand",{{follow}}}]}
            """));
        Assert.Equal(angle, Angles.Of(skeleton.World(2).AxisX()), 0.001f);
    }

    [Theory]
    [InlineData("no skeleton at all")]
    [InlineData("[]")]
    [InlineData("""{"bones":[{"name":"a","parent":"a"}]}""")]
    [InlineData("""
        {"bones":[{"name":"a"}],"slots":[{"name":"s","bone":"a"}],
         "skins":[{"attachments":{"s":{"box":{"type":"mesh","uvs":[0,0,1,0,1,1],"vertices":[9,0,0],"triangles":[0,1,2]}}}}]}
        """)]
    [InlineData("""
        {"bones":[{"name":"a"}],"slots":[{"name":"s","bone":"a"}],
         "skins":[{"attachments":{"s":{"hole":{"type":"clipping","vertexCount":1000000000,"vertices":[0,0,1,1]}}}}]}
        """)]
    [InlineData("""{"bones":[{"name":"a"}],"animations":{"x":{"bones":{"a":{"rotate":[{"time":2},{"time":1}]}}}}}""")]
    public void DamagedFilesThrowInvalidData(string text) => Assert.Throws<InvalidDataException>(() => Fixtures.ReadSpine(text));

    [Theory]
    [InlineData("\"skins\":[", "{}")]
    [InlineData("\"animations\":{\"a\":{\"drawOrder\":[", "{}")]
    [InlineData("\"animations\":{\"a\":{\"deform\":{\"default\":{\"s0\":{\"hole\":[", "{}")]
    public void SmallFilesDontFillTheMemory(string list, string item)
    {
        // Each of the many items is short in the file, but would take memory for all slots or points.
        var text = new System.Text.StringBuilder("{\"bones\":[{\"name\":\"root\"}],\"slots\":[");
        text.AppendJoin(',', Enumerable.Range(0, 5000).Select(i => $"{{\"name\":\"s{i}\",\"bone\":\"root\"}}")).Append("],");
        if (!list.Contains("skins"))
            text.Append("\"skins\":[{\"attachments\":{\"s0\":{\"hole\":{\"type\":\"clipping\",\"vertexCount\":5000,\"vertices\":[")
                .AppendJoin(',', Enumerable.Repeat(0, 10000)).Append("]}}}}],");
        text.Append(list).AppendJoin(',', Enumerable.Repeat(item, 20_000)).Append(']');
        text.Append('}', list.Count(letter => letter == '{') + 1);

        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<InvalidDataException>(() => Fixtures.ReadSpine(text.ToString()));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 200_000_000);
    }

    private static Skeleton Posed(SkeletonData data, Action<Player> start, float time)
    {
        var (skeleton, player) = (new Skeleton(data), new Player(data));
        start(player);
        player.Advance(skeleton, time);
        return skeleton;
    }

    private sealed class Player(SkeletonData data)
    {
        private readonly AnimationPlayer _player = new();

        public Playback Loop(string name, int track = 0) => _player.Start(track, data.FindAnimation(name)!, 0);

        public List<Motion> Motions => _player.Motions;

        public void Resume(List<Motion> motions) => _player.Resume(motions, data);

        public void Stop(Skeleton skeleton) => _player.Stop(skeleton);

        public void Advance(Skeleton skeleton, float seconds)
        {
            _player.Advance(seconds);
            _player.Apply(skeleton);
            skeleton.UpdateWorld();
        }
    }
}
