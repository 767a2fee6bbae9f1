/*
 * Holds the doll's texts and the helpers that read and measure it. A test passes the default text
 * or a patched copy to a Read method, poses the result, and takes Vertices or Colors, which build
 * a fresh mesh at each call. World transforms must be up to date by then, through Advance or
 * UpdateWorld. Tests rely on exact wording and on the slot order, so changes here reach far.
 */
using Xunit;
using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal.Tests;

/// <summary>One small doll in both formats: a bone that turns and moves, a picture on it, a cloth between it and the root.</summary>
internal static class Fixtures
{
    /// <summary>
    /// The box measures 20 by 10, so its four corners average to the place where the display puts
    /// its centre.
    /// </summary>
    public const string DragonBonesAtlas = """
        {"name":"fixture","imagePath":"fixture_tex.png","width":64,"height":32,"SubTexture":[
         {"name":"box","x":2,"y":2,"width":20,"height":10}]}
        """;

    /// <summary>
    /// Kept apart so that a test can find exactly this piece in DragonBones and exchange it.
    /// </summary>
    public const string DragonBonesArmTimeline = """
        {"name":"arm",
         "rotateFrame":[{"duration":10,"tweenEasing":0},{"duration":0,"rotate":90}],
         "translateFrame":[{"duration":5,"curve":[0.5,0,1,1]},{"duration":5,"y":40},{"duration":0}]}
        """;

    /// <summary>
    /// In "weights", each point gives its number of bones and then pairs of bone and weight. The
    /// two points at x 100 hang half on the root and half on the arm, the others on the root alone.
    /// </summary>
    public const string DragonBones = $$$"""
        {"name":"fixture","version":"5.5","compatibleVersion":"5.5","frameRate":10,"armature":[{
         "name":"doll",
         "bone":[{"name":"root"},
          {"name":"arm","parent":"root","length":50,"transform":{"x":100,"skX":90,"skY":90}}],
         "slot":[{"name":"cloth","parent":"root"},{"name":"pic","parent":"arm"}],
         "skin":[{"slot":[
          {"name":"pic","display":[{"name":"box","transform":{"x":20}}]},
          {"name":"cloth","display":[{"type":"mesh","name":"sheet","path":"box",
           "vertices":[0,-5,100,-5,100,5,0,5],"uvs":[0,0,1,0,1,1,0,1],"triangles":[0,1,2,0,2,3],
           "weights":[1,0,1,2,0,0.5,1,0.5,2,0,0.5,1,0.5,1,0,1],
           "slotPose":[1,0,0,1,0,0],"bonePose":[0,1,0,0,1,0,0,1,0,1,-1,0,100,0]}]}]}],
         "animation":[{"name":"wave","duration":10,"playTimes":0,"bone":[{{{DragonBonesArmTimeline}}}]}]}]}
        """;

    /// <summary>
    /// The image lacks a border of 1 on each side: 18 by 8 is stored, 20 by 10 is the full size.
    /// </summary>
    public const string SpineAtlas = """
        fixture.png
        size: 64, 32
        filter: Linear, Linear
        box
        bounds: 2, 2, 18, 8
        offsets: 1, 1, 20, 10
        rotate: 90
        """;

    /// <summary>
    /// Here y points up. Weighted points take a pair of numbers per bone, so the deform's offset of
    /// 4 skips the pair of point 0 and the first of point 1. It moves point 1 by 10 in the arm's
    /// space, and with a weight of 0.5 that shifts it by 5.
    /// </summary>
    public const string Spine = """
        {"skeleton":{"spine":"4.2.0"},
        "bones":[{"name":"root"},{"name":"arm","parent":"root","length":50,"x":100,"rotation":90}],
        "slots":[{"name":"cloth","bone":"root","attachment":"sheet"},{"name":"pic","bone":"arm","attachment":"box"}],
        "skins":[{"name":"default","attachments":{
         "pic":{"box":{"x":20,"width":20,"height":10}},
         "cloth":{"sheet":{"type":"mesh","path":"box","uvs":[0,1,1,1,1,0,0,0],"triangles":[0,1,2,0,2,3],"hull":4,
          "vertices":[1,0,0,-5,1, 2,0,100,-5,0.5,1,-5,0,0.5, 2,0,100,5,0.5,1,5,0,0.5, 1,0,0,5,1]}}}}],
        "animations":{"wave":{
         "bones":{"arm":{
          "rotate":[{"curve":[0.5,0,1,90]},{"time":1,"value":90}],
          "translate":[{"curve":"stepped"},{"time":0.5,"y":40},{"time":1}]}},
         "attachments":{"default":{"cloth":{"sheet":{"deform":[{},{"time":1,"offset":4,"vertices":[10,0]}]}}}}}}}
        """;

    /// <summary>
    /// Returns the first armature in the text, so a patch that puts another one before the doll
    /// must read it differently.
    /// </summary>
    public static SkeletonData ReadDragonBones(string text = DragonBones)
    {
        var atlas = DragonBonesReader.ReadAtlas(Json(DragonBonesAtlas), 0, 0);
        return DragonBonesReader.ReadSkeletons(Json(text), [atlas])[0];
    }

    public static SkeletonData ReadSpine(string text = Spine) => SpineReader.Read(text, SpineAtlasReader.Read(SpineAtlas));

    public static JsonElement Json(string text) => JsonSerializer.Deserialize<JsonElement>(text);

    /// <summary>All vertices in drawing order.</summary>
    public static Vector2[] Vertices(this Skeleton skeleton)
    {
        var mesh = new SkeletonMesh();
        mesh.Build(skeleton);
        var vertices = new List<Vector2>();
        foreach (var run in mesh.Runs)
            vertices.AddRange(run.Positions);
        return [.. vertices];
    }

    /// <summary>The vertices' colours as AARRGGBB, in drawing order.</summary>
    public static uint[] Colors(this Skeleton skeleton)
    {
        var mesh = new SkeletonMesh();
        mesh.Build(skeleton);
        return [.. mesh.Runs.ToArray().SelectMany(run => run.Colors.ToArray())];
    }

    /// <summary>
    /// Expected values have three decimals, whose rounding alone can cause a distance of 0.0007.
    /// </summary>
    public static void Near(float x, float y, Vector2 actual) =>
        Assert.True(Vector2.Distance(new(x, y), actual) < 0.002f, $"expected ({x}, {y}), got {actual}");
}
