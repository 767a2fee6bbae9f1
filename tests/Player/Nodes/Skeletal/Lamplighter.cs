using System.Globalization;
using SkiaSharp;

namespace Storvane.Player.Tests;

/// <summary>A DragonBones character that uses whatever the format offers: he walks, lifts his lantern and lets it flare up.</summary>
internal static class Lamplighter
{
    private const int PageWidth = 1024, PageHeight = 512;

    private static readonly SKColor Coat = new(0x3B, 0x56, 0x78), Dark = new(0x22, 0x30, 0x48), Wool = new(0xC9, 0x54, 0x3F),
        Skin = new(0xF0, 0xC3, 0xA0), Brass = new(0xD9, 0xA4, 0x4E), Cream = new(0xFF, 0xEC, 0xC4);

    /// <summary>Each part is drawn around the middle of its place in the atlas.</summary>
    private static readonly (string Name, int Width, int Height, Action<SKCanvas> Draw)[] Parts =
    [
        ("coat", 140, 190, canvas =>
        {
            using var shape = SKPath.ParseSvgPathData("M-34 -88 Q0 -98 34 -88 Q44 0 66 84 Q0 98 -66 84 Q-44 0 -34 -88Z");
            canvas.DrawPath(shape, Paint(Coat));
            canvas.DrawRect(-3, -88, 6, 178, Paint(Dark));
        }),
        ("head", 110, 104, canvas =>
        {
            canvas.DrawCircle(0, 0, 48, Paint(Skin));
            canvas.DrawCircle(50, 8, 9, Paint(Skin));
            canvas.DrawOval(12, 36, 34, 15, Paint(Cream));
        }),
        ("awake", 60, 24, canvas =>
        {
            canvas.DrawCircle(-12, 0, 6, Paint(Dark));
            canvas.DrawCircle(20, 0, 6, Paint(Dark));
        }),
        ("asleep", 60, 24, canvas =>
        {
            canvas.DrawRect(-20, 0, 16, 4, Paint(Dark));
            canvas.DrawRect(12, 0, 16, 4, Paint(Dark));
        }),
        ("hat", 140, 80, canvas =>
        {
            canvas.DrawRoundRect(-38, -38, 76, 70, 22, 22, Paint(Dark));
            canvas.DrawRoundRect(-68, 20, 136, 16, 8, 8, Paint(Dark));
            canvas.DrawRect(-38, 8, 76, 10, Paint(Brass));
        }),
        ("thigh", 100, 36, canvas => canvas.DrawRoundRect(-48, -15, 96, 30, 15, 15, Paint(Dark))),
        ("shin", 110, 70, canvas =>
        {
            canvas.DrawRoundRect(-54, -2, 100, 26, 13, 13, Paint(Dark));
            canvas.DrawRoundRect(24, -32, 28, 58, 12, 12, Paint(Brass));
        }),
        ("upper arm", 100, 34, canvas => canvas.DrawRoundRect(-48, -15, 96, 30, 15, 15, Paint(Coat))),
        ("forearm", 110, 34, canvas =>
        {
            canvas.DrawRoundRect(-54, -13, 92, 26, 13, 13, Paint(Coat));
            canvas.DrawCircle(38, 0, 14, Paint(Skin));
        }),
        ("scarf", 190, 40, canvas =>
        {
            for (var i = 0; i < 10; i++)
                canvas.DrawRect(-94 + i * 19, -17, 19, 34, Paint(i % 2 == 0 ? Wool : Cream));
        }),
        ("lantern", 70, 100, canvas =>
        {
            canvas.DrawRoundRect(-26, -24, 52, 66, 8, 8, Paint(Cream));
            canvas.DrawRect(-30, -30, 60, 10, Paint(Dark));
            canvas.DrawRect(-30, 38, 60, 10, Paint(Dark));
            canvas.DrawRect(-3, -48, 6, 90, Paint(Dark));
        }),
        ("glow", 200, 200, canvas =>
        {
            using var shader = SKShader.CreateRadialGradient(default, 98, [SKColors.White, SKColors.Transparent], SKShaderTileMode.Clamp);
            canvas.DrawPaint(new SKPaint { Shader = shader });
        }),
        ("shadow", 200, 40, canvas => canvas.DrawOval(0, 0, 96, 16, Paint(new SKColor(0x60, 0x58, 0x80)))),
        ("star", 36, 36, canvas =>
        {
            using var shape = SKPath.ParseSvgPathData("M0 -17 L5 -5 L17 0 L5 5 L0 17 L-5 5 L-17 0 L-5 -5Z");
            canvas.DrawPath(shape, Paint(Brass));
        })
    ];

    public static void AddTo(DollContent content)
    {
        using var bitmap = new SKBitmap(PageWidth, PageHeight);
        using var canvas = new SKCanvas(bitmap);
        var regions = new List<string>();
        var (x, y, high) = (2, 2, 0);
        foreach (var part in Parts)
        {
            if (x + part.Width > PageWidth)
                (x, y, high) = (2, y + high + 2, 0);
            canvas.Save();
            canvas.ClipRect(SKRect.Create(x, y, part.Width, part.Height));
            canvas.Translate(x + part.Width / 2f, y + part.Height / 2f);
            part.Draw(canvas);
            canvas.Restore();
            regions.Add($$"""{"name":"{{part.Name}}","x":{{x}},"y":{{y}},"width":{{part.Width}},"height":{{part.Height}}}""");
            (x, high) = (x + part.Width + 2, Math.Max(high, part.Height));
        }
        content.Files["lamplighter/page.png"] = bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        content.Files["lamplighter/lamplighter_tex.json"] = DollContent.Bytes(
            $$"""{"imagePath":"lamplighter/page.png","SubTexture":[{{string.Join(',', regions)}}]}""");
        content.Files["lamplighter/lamplighter_ske.json"] = DollContent.Bytes(Skeleton);
        content.Files["lamplighter/turned_ske.json"] = DollContent.Bytes(
            Skeleton.Replace("""{"name":"root"}""", """{"name":"root","transform":{"scX":-1}}"""));
    }

    private static SKPaint Paint(SKColor color) => new() { Color = color, IsAntialias = true };

    /// <summary>A net over a picture, in columns and rows.</summary>
    private static string Net(int columns, int rows, float width, float height)
    {
        var (vertices, uvs, triangles) = (new List<float>(), new List<float>(), new List<float>());
        for (var i = 0; i < columns * rows; i++)
        {
            var (u, v) = (i % columns / (columns - 1f), i / columns / (rows - 1f));
            vertices.AddRange([(u - 0.5f) * width, (v - 0.5f) * height]);
            uvs.AddRange([u, v]);
            if (u < 1 && v < 1)
                triangles.AddRange([i, i + 1, i + columns, i + 1, i + columns + 1, i + columns]);
        }
        return $$"""  "vertices":[{{List(vertices)}}],"uvs":[{{List(uvs)}}],"triangles":[{{List(triangles)}}] """;
    }

    /// <summary>The scarf's points from left to right, above and below, follow its three bones; where two meet, they follow both.</summary>
    private static string ScarfWeights()
    {
        string[] across = ["1,7,1", "1,7,1", "2,7,0.5,6,0.5", "1,6,1", "2,6,0.5,5,0.5", "1,5,1", "1,5,1"];
        return string.Join(',', across.Concat(across));
    }

    private static string List(IEnumerable<float> numbers) =>
        string.Join(',', numbers.Select(number => number.ToString(CultureInfo.InvariantCulture)));

    private const string Step = """
        "translateFrame":[{"duration":20,"tweenEasing":0,"x":56},{"duration":10,"tweenEasing":0,"x":-56},
         {"duration":10,"tweenEasing":0,"y":-44},{"duration":0,"x":56}]
        """;

    private const string Wave = """
        "rotateFrame":[{"duration":20,"curve":[0.4,0,0.6,1],"rotate":-16},{"duration":20,"curve":[0.4,0,0.6,1],"rotate":18},
         {"duration":0,"rotate":-16}]
        """;

    private static readonly string Skeleton = $$$"""
        {"name":"lamplighter","version":"5.5","frameRate":20,"armature":[{"name":"lamplighter",
         "bone":[{"name":"root"},{"name":"hip","parent":"root","transform":{"y":-136}},{"name":"body","parent":"hip"},
          {"name":"neck","parent":"body","transform":{"y":-172}},{"name":"hat","parent":"neck","transform":{"y":-74}},
          {"name":"scarf1","parent":"neck","transform":{"x":-10,"y":4,"skX":180,"skY":180}},
          {"name":"scarf2","parent":"scarf1","transform":{"x":60}},{"name":"scarf3","parent":"scarf2","transform":{"x":60}},
          {"name":"upper arm","parent":"body","transform":{"x":20,"y":-146,"skX":70,"skY":70}},
          {"name":"forearm","parent":"upper arm","length":84,"transform":{"x":76,"skX":-30,"skY":-30}},
          {"name":"lantern","parent":"forearm","transform":{"x":84},"inheritRotation":false},
          {"name":"goal","parent":"body","transform":{"x":128,"y":-110}},
          {"name":"other arm","parent":"body","transform":{"x":-20,"y":-146,"skX":100,"skY":100}},
          {"name":"other forearm","parent":"other arm","transform":{"x":76,"skX":-25,"skY":-25}},
          {"name":"thigh","parent":"hip","transform":{"x":10,"skX":90,"skY":90}},
           {"name":"shin","parent":"thigh","length":74,"transform":{"x":72}},
          {"name":"other thigh","parent":"hip","transform":{"x":-10,"skX":90,"skY":90}},
          {"name":"other shin","parent":"other thigh","length":74,"transform":{"x":72}},
          {"name":"foot","parent":"root","transform":{"x":10,"y":-12}},{"name":"other foot","parent":"root","transform":{"x":-10,"y":-12}}],
         "ik":[{"name":"carry","bone":"forearm","target":"goal","chain":1,"bendPositive":false},
          {"name":"step","bone":"shin","target":"foot","chain":1},
           {"name":"other step","bone":"other shin","target":"other foot","chain":1}],
         "slot":[{"name":"shadow","parent":"root","blendMode":"multiply"},{"name":"scarf","parent":"neck"},
          {"name":"other arm","parent":"other arm"},{"name":"other forearm","parent":"other forearm"},
          {"name":"other thigh","parent":"other thigh","color":{"rM":70,"gM":70,"bM":80}},
          {"name":"other shin","parent":"other shin","color":{"rM":70,"gM":70,"bM":80}},
          {"name":"thigh","parent":"thigh"},{"name":"shin","parent":"shin"},{"name":"coat","parent":"body"},
          {"name":"star1","parent":"body","blendMode":"screen"},{"name":"star2","parent":"body","blendMode":"overlay"},
          {"name":"star3","parent":"body","blendMode":"difference"},{"name":"star4","parent":"body","blendMode":"add"},
          {"name":"head","parent":"neck"},{"name":"eyes","parent":"neck"},{"name":"hat","parent":"hat","color":{"bO":50}},
          {"name":"lantern","parent":"lantern","actions":[{"gotoAndPlay":"glimmer"}]},
          {"name":"upper arm","parent":"upper arm"},{"name":"forearm","parent":"forearm"}],
         "skin":[{"slot":[{"name":"shadow","display":[{"name":"shadow"}]},
          {"name":"scarf","display":[{"type":"mesh","name":"scarf",{{{Net(7, 2, 180, 34)}}},"weights":[{{{ScarfWeights()}}}],
           "slotPose":[1,0,0,1,-100,-304],"bonePose":[5,-1,0,0,-1,-10,-304,6,-1,0,0,-1,-70,-304,7,-1,0,0,-1,-130,-304]}]},
          {"name":"coat","display":[{"type":"mesh","name":"coat","transform":{"y":-80},{{{Net(3, 4, 140, 190)}}} }]},
          {"name":"other arm","display":[{"name":"upper arm","transform":{"x":38}}]},
          {"name":"other forearm","display":[{"name":"forearm","transform":{"x":42}}]},
          {"name":"other thigh","display":[{"name":"thigh","transform":{"x":36}}]},
          {"name":"other shin","display":[{"name":"shin","transform":{"x":40,"y":-10}}]},
          {"name":"thigh","display":[{"name":"thigh","transform":{"x":36}}]},
           {"name":"shin","display":[{"name":"shin","transform":{"x":40,"y":-10}}]},
          {"name":"star1","display":[{"name":"star","transform":{"x":24,"y":-130}}]},
           {"name":"star2","display":[{"name":"star","transform":{"x":26,"y":-92}}]},
          {"name":"star3","display":[{"name":"star","transform":{"x":29,"y":-54}}]},
           {"name":"star4","display":[{"name":"star","transform":{"x":32,"y":-16}}]},
          {"name":"head","display":[{"name":"head","transform":{"y":-42}}]},
          {"name":"eyes","display":[{"name":"awake","transform":{"x":10,"y":-46}},{"name":"asleep","transform":{"x":10,"y":-46}}]},
          {"name":"hat","display":[{"name":"hat","pivot":{"x":0.5,"y":0.8}}]},
          {"name":"lantern","display":[{"type":"armature","name":"lantern"}]},
          {"name":"upper arm","display":[{"name":"upper arm","transform":{"x":38}}]},
           {"name":"forearm","display":[{"name":"forearm","transform":{"x":42}}]}]}],
         "animation":[{"name":"walk","duration":40,"playTimes":0,
          "bone":[{"name":"foot",{{{Step}}} },{"name":"other foot","offset":20,{{{Step}}} },
           {"name":"hip","scale":2,"translateFrame":[{"duration":20,"curve":[0.4,0,0.6,1],"y":4},{"duration":20,"curve":[0.4,0,0.6,1],
            "y":-6},{"duration":0,"y":4}]},
           {"name":"scarf1",{{{Wave}}} },{"name":"scarf2","offset":-7,{{{Wave}}} },{"name":"scarf3","offset":-14,{{{Wave}}} },
           {"name":"other arm","offset":20,"rotateFrame":[{"duration":20,"tweenEasing":2,"rotate":-35},
            {"duration":20,"tweenEasing":2,"rotate":30},{"duration":0,"rotate":-35}]},
           {"name":"goal","translateFrame":[{"duration":20,"curve":[0.4,0,0.6,1]},{"duration":20,"curve":[0.4,0,0.6,1],"x":-6,"y":-96},
            {"duration":0}]},
           {"name":"neck","rotateFrame":[{"duration":20,"tweenEasing":0,"rotate":4},{"duration":20,"tweenEasing":0,"rotate":-10},
            {"duration":0,"rotate":4}]},
           {"name":"hat","frame":[{"duration":16,"tweenEasing":0,"transform":{}},
            {"duration":8,"tweenEasing":0,"transform":{"y":-22,"skX":-8,"skY":-16}},
            {"duration":16,"transform":{}},{"duration":0,"transform":{}}]}],
          "ik":[{"name":"carry","frame":[{"duration":28,"bendPositive":false},{"duration":6,"tweenEasing":0,"bendPositive":false},
            {"duration":6,"tweenEasing":0,"bendPositive":false,"weight":0.2},{"duration":0,"bendPositive":false}]}],
          "ffd":[{"slot":"coat","name":"coat","frame":[{"duration":20,"tweenEasing":0,"offset":18,"vertices":[-14,0,-12,0,-8,0]},
           {"duration":20,"tweenEasing":0,"offset":18,"vertices":[10,0,14,0,18,0]},
            {"duration":0,"offset":18,"vertices":[-14,0,-12,0,-8,0]}]}],
          "slot":[{"name":"eyes","displayFrame":[{"duration":15},{"duration":6,"value":1},{"duration":19}]},
           {"name":"head","colorFrame":[{"duration":20,"tweenEasing":0},
            {"duration":20,"tweenEasing":0,"value":{"gM":75,"bM":60,"rO":40}},{"duration":0}]},
           {"name":"lantern","displayFrame":[{"duration":20},{"duration":20,"actions":[{"gotoAndPlay":"flare"}]}]}],
          "zOrder":{"frame":[{"duration":30},{"duration":10,"zOrder":[16,-15,17,-15,18,-15]}]}}]},
         {"name":"lantern","bone":[{"name":"ring"},{"name":"flame","parent":"ring","transform":{"y":56}}],
          "slot":[{"name":"lantern","parent":"ring"},{"name":"glow","parent":"flame","blendMode":"add","color":{"gM":65,"bM":30,"aM":70}}],
          "skin":[{"slot":[{"name":"lantern","display":[{"name":"lantern","transform":{"y":46}}]},
           {"name":"glow","display":[{"name":"glow"}]}]}],
          "animation":[{"name":"glimmer","duration":8,"playTimes":0,"bone":[{"name":"flame",
            "scaleFrame":[{"duration":4,"tweenEasing":0,"x":0.9,"y":0.9},{"duration":4,"tweenEasing":0},{"duration":0,"x":0.9,"y":0.9}]}]},
           {"name":"flare","duration":20,"bone":[{"name":"flame","scaleFrame":[{"duration":8,"tweenEasing":1},
            {"duration":12,"tweenEasing":0,"x":2,"y":2},{"duration":0}]}],
            "slot":[{"name":"glow","colorFrame":[{"duration":8,"tweenEasing":0,"value":{"gM":65,"bM":30,"aM":70}},
             {"duration":12,"tweenEasing":0,"value":{"gM":80,"bM":45}},{"duration":0,"value":{"gM":65,"bM":30,"aM":70}}]}]}]}]}
        """;
}
