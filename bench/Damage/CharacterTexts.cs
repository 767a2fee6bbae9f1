/*
 * Holds two small animated characters, one as Spine JSON with its atlas and one as DragonBones
 * JSON. PlayerFiles puts them in place of files of a DollContent, damages one at a time and plays
 * the animation "wave", so both must keep an animation of that name. Their parts refer to one
 * another partly by name and partly by position in a list, so renaming or inserting a bone or slot
 * means following it through the whole text.
 */
namespace Storvane.Bench;

/// <summary>A character in both formats that uses as many features as possible, so that damage reaches most of the readers' code.</summary>
internal static class CharacterTexts
{
    /// <summary>
    /// The sheet is a weighted mesh: its 28 vertex numbers exceed its 8 uvs. Each vertex gives a
    /// count of bones, then index, x, y and weight for each, so "2,0,100,-5,0.5,1,-5,0,0.5" hangs
    /// half on root (0) and half on arm (1). The clipping polygon is concave at 40,30 and ends with
    /// pic. The first drawOrder key moves cloth behind pic in the list, out of the clipped range,
    /// and the key at 0.5 restores the order.
    /// </summary>
    public const string Spine = """
        {"skeleton":{"spine":"4.2.0"},
        "bones":[{"name":"root"},{"name":"arm","parent":"root","length":50,"x":30,"rotation":20},
         {"name":"hand","parent":"arm","length":20,"x":50,"inherit":"noScale"},
         {"name":"goal","parent":"root","x":60,"y":40},{"name":"tail","parent":"root","length":10},
         {"name":"tip","parent":"tail","length":10,"x":10}],
        "slots":[{"name":"mask","bone":"root","attachment":"mask"},{"name":"cloth","bone":"root","attachment":"sheet","dark":"102030"},
         {"name":"pic","bone":"arm","attachment":"red","blend":"additive"},{"name":"rail","bone":"root","attachment":"rail"}],
        "ik":[{"name":"reach","order":0,"bones":["arm","hand"],"target":"goal","softness":5,"stretch":true}],
        "transform":[{"name":"follow","order":1,"bones":["tip"],"target":"goal","rotation":10,"mixRotate":0.5,"mixX":0.3}],
        "path":[{"name":"ride","order":2,"bones":["tail","tip"],"target":"rail","spacingMode":"percent","rotateMode":"chainScale",
          "position":0.1,"spacing":0.2}],
        "skins":[{"name":"default","attachments":{
         "mask":{"mask":{"type":"clipping","end":"pic","vertexCount":5,"vertices":[0,0,90,0,90,90,40,30,0,90]}},
         "pic":{"red":{"x":20,"width":20,"height":10,"sequence":{"count":2,"start":1,"digits":1}}},
         "rail":{"rail":{"type":"path","closed":true,"vertexCount":6,"vertices":[0,0,10,0,20,0,60,50,60,60,60,70]}},
         "cloth":{"sheet":{"type":"mesh","path":"red1","uvs":[0,1,1,1,1,0,0,0],"triangles":[0,1,2,0,2,3],"hull":4,
           "vertices":[1,0,0,-5,1, 2,0,100,-5,0.5,1,-5,0,0.5, 2,0,100,5,0.5,1,5,0,0.5, 1,0,0,5,1]},
          "copy":{"type":"linkedmesh","parent":"sheet","path":"red2"}}}}],
        "animations":{"wave":{
         "bones":{"arm":{"rotate":[{"curve":[0.5,0,1,90]},{"time":1,"value":90}],
           "translate":[{"curve":"stepped"},{"time":0.5,"y":40},{"time":1}]},
          "hand":{"inherit":[{"inherit":"normal"},{"time":0.5,"inherit":"noScale"}]}},
         "slots":{"cloth":{"attachment":[{"name":"sheet"},{"time":0.5,"name":"copy"}],
           "rgba2":[{"light":"ffffffff","dark":"000000"},{"time":1,"light":"ff0000ff","dark":"0000ff"}]}},
         "ik":{"reach":[{"mix":0.5},{"time":1,"softness":9}]},"transform":{"follow":[{"mixRotate":0},{"time":1}]},
         "path":{"ride":{"position":[{},{"time":1,"value":1}]}},
         "attachments":{"default":{"cloth":{"sheet":{"deform":[{},{"time":1,"offset":4,"vertices":[10,0]}]}},
          "pic":{"red":{"sequence":[{"mode":"loop","delay":0.1}]}}}},
         "drawOrder":[{"offsets":[{"slot":"cloth","offset":1}]},{"time":0.5}]}}}
        """;

    /// <summary>
    /// The names come from the sequence of "red" in the skeleton: start 1, count 2 and one digit
    /// give red1 and red2, which the two meshes also use as paths. red1 has a border of 1 cut off
    /// on each side, so 18 by 8 packed pixels stand for 20 by 10, the size of the attachment. The
    /// two regions are written in the format's two notations, bounds with offsets and xy with size.
    /// </summary>
    public const string SpineAtlas = """
        doll.png
        size: 40, 20
        filter: Linear, Linear
        red1
        bounds: 0, 0, 18, 8
        offsets: 1, 1, 20, 10
        rotate: 90
        red2
          rotate: false
          xy: 20, 0
          size: 20, 20
        """;

    /// <summary>
    /// Durations count frames, and those of a timeline should add up to the animation's 10, as in 4
    /// + 6 for the displays of pic; a last frame of duration 0 only gives the final value. Weights
    /// list a bone count, then index and weight for each bone, while bonePose gives a bone index
    /// followed by six matrix numbers. The slot pet shows the second armature, which puts a
    /// character within a character, and copy takes its mesh from sheet but its picture from holed.
    /// </summary>
    public const string DragonBones = """
        {"name":"doll","version":"5.5","frameRate":10,"armature":[{"name":"doll","defaultActions":[{"gotoAndPlay":"wave"}],
         "bone":[{"name":"root"},{"name":"arm","parent":"root","length":50,"transform":{"x":40,"skX":20,"skY":30,"scX":0.9}},
          {"name":"hand","parent":"arm","length":20,"transform":{"x":50},"inheritScale":false},
          {"name":"goal","parent":"root","transform":{"y":-30}}],
         "slot":[{"name":"cloth","parent":"root","color":{"rM":50,"gO":20}},{"name":"pic","parent":"arm","blendMode":"add"},
          {"name":"pet","parent":"hand","actions":[{"gotoAndPlay":"hop"}]}],
         "ik":[{"name":"reach","bone":"hand","target":"goal","chain":1,"weight":0.7}],
         "skin":[{"slot":[{"name":"pic","display":[{"name":"red","transform":{"x":20}},{"name":"holed","pivot":{"x":0.2,"y":0.3}}]},
          {"name":"pet","display":[{"type":"armature","name":"pet"}]},
          {"name":"cloth","display":[{"type":"mesh","name":"sheet","path":"red","vertices":[0,-5,100,-5,100,5,0,5],"uvs":[0,0,1,0,1,1,0,1],
            "triangles":[0,1,2,0,2,3],"weights":[1,0,1,2,0,0.5,1,0.5,2,0,0.5,1,0.5,1,0,1],"slotPose":[1,0,0,1,0,0],
            "bonePose":[0,1,0,0,1,0,0,1,0,1,-1,0,100,0]},{"type":"mesh","name":"copy","path":"holed","share":"sheet"}]}]}],
         "animation":[{"name":"wave","duration":10,"playTimes":0,"fadeInTime":0.2,"scale":1.5,
          "bone":[{"name":"arm","scale":2,"offset":3,
            "rotateFrame":[{"duration":10,"tweenEasing":0.5,"clockwise":1},{"duration":0,"rotate":90}],
            "translateFrame":[{"duration":5,"curve":[0.5,0,1,1]},{"duration":5,"y":40},{"duration":0}]},
           {"name":"goal","frame":[{"duration":5,"tweenEasing":2,"transform":{"x":5}},{"duration":5,"transform":{"skX":40,"skY":40}}]}],
          "slot":[{"name":"pic","displayFrame":[{"duration":4,"value":1},{"duration":6}],
            "colorFrame":[{"duration":10,"tweenEasing":0,"value":{"aM":10}},{"duration":0}]},
           {"name":"pet","displayFrame":[{"duration":10,"actions":[{"gotoAndPlay":"hop"}]}]}],
          "ik":[{"name":"reach","frame":[{"duration":5,"weight":0,"tweenEasing":0},{"duration":5,"bendPositive":false}]}],
          "ffd":[{"slot":"cloth","name":"sheet","frame":[{"duration":5,"tweenEasing":0},{"duration":5,"offset":2,"vertices":[10,0]}]}],
          "zOrder":{"frame":[{"duration":5,"zOrder":[0,1]},{"duration":5}]}}]},
         {"name":"pet","bone":[{"name":"root"}],"slot":[{"name":"fur","parent":"root"}],
          "skin":[{"slot":[{"name":"fur","display":[{"name":"red"}]}]}],
          "animation":[{"name":"hop","duration":5,"playTimes":2,
           "bone":[{"name":"root","translateFrame":[{"duration":5,"tweenEasing":0},{"y":9}]}]}]}]}
        """;
}
