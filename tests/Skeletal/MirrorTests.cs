/*
 * Checks that a negative scale near the top of a skeleton yields the exact mirror image of its
 * drawing, constraints included. Two skeletons of the same data get the same random pose, one of
 * them also gets the flipped scale, and after UpdateWorld their points are compared pair by pair.
 */
using Xunit;
using System.Numerics;

namespace Storvane.Skeletal.Tests;

public sealed class MirrorTests
{
    /// <summary>A character with every kind of constraint, which is mirrored by the scale of "root" or "flip".</summary>
    private const string Limbs = """
        {"bones":[{"name":"root"},{"name":"flip","parent":"root"},{"name":"trunk","parent":"flip","y":40,"rotation":90,"length":40},
          {"name":"upper","parent":"trunk","x":30,"length":40,"rotation":70},
           {"name":"lower","parent":"upper","x":40,"length":35,"rotation":20},
          {"name":"hand","parent":"lower","x":35,"length":10},{"name":"pointer","parent":"hand","x":10,"length":20,"inherit":"noScale"},
          {"name":"hat","parent":"trunk","x":60},{"name":"shadow","parent":"flip","x":20},{"name":"twin","parent":"trunk","x":10},
          {"name":"tail","parent":"flip","x":10,"length":15},{"name":"tip","parent":"tail","x":15,"length":10},
          {"name":"near","parent":"flip","x":50,"y":90,"rotation":30},{"name":"far","parent":"flip","x":130,"y":20}],
         "slots":[{"name":"a","bone":"trunk","attachment":"box"},{"name":"b","bone":"upper","attachment":"box"},
          {"name":"c","bone":"lower","attachment":"box"},{"name":"d","bone":"pointer","attachment":"box"},
           {"name":"e","bone":"hat","attachment":"box"},
          {"name":"f","bone":"shadow","attachment":"box"},{"name":"g","bone":"twin","attachment":"box"},
          {"name":"h","bone":"tail","attachment":"box"},{"name":"i","bone":"tip","attachment":"box"},
           {"name":"way","bone":"trunk","attachment":"way"}],
         "ik":[{"name":"reach","bones":["upper","lower"],"target":"near","bendPositive":false,"mix":0.8,"softness":5,"stretch":true},
          {"name":"point","order":1,"bones":["pointer"],"target":"far","mix":0.7,"compress":true,"uniform":true}],
         "transform":[{"name":"wear","order":2,"bones":["hat"],"target":"hand","rotation":25,"x":8,"y":3,"shearY":10,"mixRotate":0.6,
          "mixX":0.5},
          {"name":"cast","order":3,"bones":["shadow"],"target":"lower","rotation":15,"relative":true,"mixRotate":0.5,"mixX":0.2,
           "mixScaleX":0.3},
          {"name":"copy","order":4,"bones":["twin"],"target":"upper","rotation":-20,"y":5,"local":true,"mixRotate":0.5,"mixX":0.3}],
         "path":[{"name":"line","order":5,"bones":["tail","tip"],"target":"way","position":0.3,"rotation":12,"mixRotate":0.8,
          "rotateMode":"chainScale"}],
         "skins":[{"name":"default","attachments":{
          "way":{"way":{"type":"path","closed":true,"vertexCount":6,"vertices":[-30,0,0,-10,20,-20, 60,0,60,30,60,50]}},
          "a":{"box":{}},"b":{"box":{}},"c":{"box":{}},"d":{"box":{}},"e":{"box":{}},"f":{"box":{}},"g":{"box":{}},"h":{"box":{}},
           "i":{"box":{}}}}]}
        """;

    /// <summary>
    /// Other bones hang below "flip", the constraints' targets too, so flipping either bone turns
    /// over the whole character. x and y are the factors that lead from a plain point to its image.
    /// </summary>
    [Theory]
    [InlineData("root", BoneValue.ScaleX, -1, 1)]
    [InlineData("root", BoneValue.ScaleY, 1, -1)]
    [InlineData("flip", BoneValue.ScaleX, -1, 1)]
    [InlineData("flip", BoneValue.ScaleY, 1, -1)]
    public void AMirroredCharacterIsAnExactMirrorImage(string bone, object scale, int x, int y)
    {
        var data = Fixtures.ReadSpine(Limbs);
        // The fixed seed repeats the same poses in each run, so the pose number in a failure can
        // be found again.
        var random = new Random(1);
        for (var pose = 0; pose < 200; pose++)
        {
            var (plain, mirrored) = (new Skeleton(data), new Skeleton(data));
            // Starts after the first two bones, "root" and "flip". They must stay unmoved and
            // unturned, because the mirror line would otherwise no longer be an axis through the
            // origin, and multiplying by x and y would give wrong images. The random numbers are
            // added to the pose at rest: up to 20 for places, any angle for rotation, and less
            // than 0.3 for the rest.
            for (var i = 2 * (int)BoneValue.Count; i < data.Bones.Length * (int)BoneValue.Count; i++)
                plain.Pose.Values[i] += (BoneValue)(i % (int)BoneValue.Count) switch
                {
                    BoneValue.X or BoneValue.Y => random.Next(-20, 20),
                    BoneValue.Rotation => random.Next(-180, 180),
                    _ => random.NextSingle() * 0.3f
                };
            // Copied, not drawn again, since new random numbers would give another pose.
            mirrored.Pose.CopyFrom(plain.Pose);
            // The one difference between the two. The scale is 1 here because the loop left this
            // bone out, so it becomes -1.
            mirrored.Pose.Values[DataBuilder.Place(data.BoneIndex(bone), (BoneValue)scale)] *= -1;
            plain.UpdateWorld();
            mirrored.UpdateWorld();
            // Equal data gives an equal drawing order, so the pairs belong together. With x -1 and
            // y 1, a point at (12, 30) must appear at (-12, 30).
            foreach (var (vertex, image) in plain.Vertices().Zip(mirrored.Vertices()))
                Assert.True(Vector2.Distance(vertex * new Vector2(x, y), image) < 0.05f, $"pose {pose}: {vertex} became {image}");
        }
    }
}
