/*
 * Builds one character as a Figure: a tree of joints, parts listed from back to front in two
 * outfits, and the motions that move them. Draw is the entry point; it places the joints first,
 * then hands each part a drawing method that paints on a Sheet in the same 1000×1640 pixel
 * coordinates. The shoulder, elbow and wrist points are shared by the joints and the sleeve and
 * hand drawings, so pivots and outlines move together when a point is changed. Sleeves and cuffs
 * take the outfit's name and look up their cloth by it, while body, pocket, cap and scarf have
 * methods of their own. DrawCapAlone goes round the figure and paints just the cap into an image.
 */
using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>
/// Mira drives the last tram: a dark bob under a small cap, a long slate coat, a cream scarf. The light falls on her from the right.
/// </summary>
internal static class Mira
{
    /// <summary>
    /// These strings tag parts through In and are compared in Cloth. JsonLists.Region also puts a
    /// part's outfit in front of its region name, so changing a string changes those names too.
    /// </summary>
    private const string Uniform = "uniform", Cardigan = "cardigan";

    /// <summary>
    /// Must stay above the Face field: static fields are initialised in the order they are written,
    /// and Face copies Skin and SkinShade while it is being made. Below it, they would still be
    /// default colours at that moment.
    /// </summary>
    public static readonly SKColor Skin = SKColor.Parse("#F2C6A5"), SkinShade = SKColor.Parse("#D99F80"),
        Hair = SKColor.Parse("#23424A"), HairShade = SKColor.Parse("#183038"), HairLight = SKColor.Parse("#3D6A70"),
        Coat = Palette.Slate.To(Palette.Deep, 0.25f), CoatShade = Palette.Deep.To(Palette.Night, 0.35f), Brass = SKColor.Parse("#E9B562"),
        Wool = SKColor.Parse("#F0E0C8"), WoolShade = SKColor.Parse("#BFA082");

    /// <summary>
    /// Left and right are those of the picture. Limb.FromShoulder compares a shoulder's x with 500
    /// to find which way is outwards, so 366 bulges to the left and 636 to the right. WristLeft
    /// lies within the outline of both pockets, which cover the end of that arm.
    /// </summary>
    private static readonly SKPoint ShoulderLeft = new(366, 508), ElbowLeft = new(312, 774), WristLeft = new(398, 1000),
        ShoulderRight = new(636, 508), ElbowRight = new(678, 772), WristRight = new(666, 1018);

    private static readonly Face Face = new(new Features
    {
        Skin = Skin, SkinShade = SkinShade, Brow = SKColor.Parse("#2B4148"), Iris = SKColor.Parse("#4E8C86"),
        Centre = new(512, 256), Turn = 1
    });

    /// <summary>
    /// Order matters throughout. A joint can only be added after its parent, and a part after its
    /// joint, because Figure looks both up by name and throws KeyNotFoundException if they are
    /// missing; "root" exists from the start. The order of parts is the order of painting, and the
    /// first part of a slot is what the slot shows at first.
    /// </summary>
    public static Figure Draw()
    {
        // The ground is at y 1480 although the drawing goes on to 1640. DrawBoot begins at 1478,
        // so when she stands on the bottom of the canvas nearly the whole boot is below it.
        var figure = new Figure("mira", 1000, 1640, new(500, 1480));
        figure.Joint("hips", "root", 500, 1010);
        figure.Joint("chest", "hips", 500, 800);
        figure.Joint("neck", "chest", 500, 440);
        figure.Joint("head", "neck", 502, 372);
        figure.Joint("face", "head", 510, 270);
        figure.Joint("gaze", "face", 512, 256);
        figure.Joint("browLeft", "face", 464, 214);
        figure.Joint("browRight", "face", 558, 214);
        figure.Joint("mouth", "face", 518, 334);
        figure.Joint("hairTips", "head", 505, 330);
        figure.Joint("armLeft", "chest", ShoulderLeft.X, ShoulderLeft.Y);
        figure.Joint("foreLeft", "armLeft", ElbowLeft.X, ElbowLeft.Y);
        figure.Joint("armRight", "chest", ShoulderRight.X, ShoulderRight.Y);
        figure.Joint("foreRight", "armRight", ElbowRight.X, ElbowRight.Y);
        // The hands are drawn from this same point, so a hand turns at the wrist.
        figure.Joint("handRight", "foreRight", WristRight.X, WristRight.Y);
        figure.Joint("scarfMiddle", "chest", 560, 560);
        figure.Joint("scarfEnd", "scarfMiddle", 566, 700);
        figure.Joint("hem", "hips", 500, 1300);

        // The front hair is hung with the same two pairs further down; keep them equal, or the
        // back and the front of the bob would move apart.
        figure.Part("hairBack", "head", DrawHairBack).Hang(("head", 250), ("hairTips", 390));
        figure.Part("legs", "hips", DrawLegs);
        figure.Part("neck", "neck", DrawNeck);
        figure.Part("body", "chest", DrawCoat).In(Uniform).Hang(("chest", 760), ("hips", 1010), ("hem", 1330));
        // The heights 734 and 814 are 40 pixels above and below ElbowLeft.Y, which is 774. The
        // right sleeve does the same around 772 with 732 and 812. Whoever moves an elbow must move
        // these numbers with it.
        figure.Part("sleeveLeft", "armLeft", sheet => DrawSleeve(sheet, Uniform, ShoulderLeft, ElbowLeft, WristLeft)).In(Uniform)
            .Hang(("armLeft", 734), ("foreLeft", 814));
        // Comes after the left sleeve so that the pocket is painted over the wrist; that arm has
        // no hand part.
        figure.Part("pocket", "hips", DrawPocket).In(Uniform);
        // The hands have no outfit and so serve both. They come before the right sleeve because
        // their palms begin 14 pixels above the wrist, a piece which the cuff then covers.
        // "relaxed" is first and is therefore what shows at the start.
        figure.Part("handRight", "handRight",
            sheet => Hand.DrawRelaxed(new Form(sheet, 1), WristRight, -1, Skin, SkinShade), "relaxed");
        // Thumb and light are both the reverse of the relaxed hand. This fits the raised forearm,
        // which DrawLowerSleeve also lights with −1, and the same goes for the fist.
        figure.Part("handRight", "handRight",
            sheet => Hand.DrawOpen(new Form(sheet, -1), WristRight, 1, Skin, SkinShade), "open");
        figure.Part("handRight", "handRight",
            sheet => Hand.DrawFist(new Form(sheet, -1), WristRight, 1, Skin, SkinShade), "fist");
        AddRightSleeve(figure, Uniform);
        // The tail precedes the wrap, which reaches down to about 520 and so hides the tail's
        // upper end at 476 to 480.
        figure.Part("scarfTail", "scarfMiddle", DrawScarfTail).In(Uniform).Hang(("chest", 500), ("scarfMiddle", 600), ("scarfEnd", 760));
        figure.Part("scarf", "chest", DrawScarf).In(Uniform);
        // The second outfit can be added this late because Slots keeps the first appearance of
        // each name: "body", "sleeveLeft", "pocket" and the right sleeve's slots stay at the depth
        // the uniform gave them. A slot that only the cardigan had would land here, in front of
        // the scarf.
        DressIn(figure);
        // Head, features, hair and cap follow in this order so that the features lie on the skin,
        // the hair falls over them and the cap sits on the hair.
        figure.Part("head", "head", DrawHead);
        Face.AddTo(figure);
        figure.Part("hair", "head", DrawHair).Hang(("head", 250), ("hairTips", 390));
        figure.Part("cap", "head", DrawCap).In(Uniform);
        Acting.AddTo(figure, side: 1, elbow: 22, fold: -146);
        // "fist" and "open" are spelled like the hand parts above and have to change with them.
        // The two driving motions share one bend of the arm, 10 and −73; the raised ones use the
        // 22 and −146 that are also given to AddTo.
        Acting.Talk(Acting.AddShowing(figure, "drive", "fist", elbow: 10, fold: -73));
        Acting.Talk(Acting.Look(Acting.AddShowing(figure, "steer", "fist", elbow: 10, fold: -73), side: 1, down: 0));
        Acting.AddShowing(figure, "raise", "open", elbow: 22, fold: -146);
        Acting.Talk(Acting.AddShowing(figure, "swear", "open", elbow: 22, fold: -146));
        return figure;
    }

    /// <summary>
    /// Reuses the uniform's slot names, joints and heights, so both outfits follow the same
    /// motions. There is no cardigan version of the scarf, its tail or the cap.
    /// </summary>
    private static void DressIn(Figure figure)
    {
        figure.Part("body", "chest", DrawDress).In(Cardigan).Hang(("chest", 760), ("hips", 1010), ("hem", 1330));
        figure.Part("sleeveLeft", "armLeft", sheet => DrawSleeve(sheet, Cardigan, ShoulderLeft, ElbowLeft, WristLeft)).In(Cardigan)
            .Hang(("armLeft", 734), ("foreLeft", 814));
        figure.Part("pocket", "hips", DrawKnitPocket).In(Cardigan);
        AddRightSleeve(figure, Cardigan);
    }

    /// <summary>One piece that bends a little, and two that turn freely for a raised arm.</summary>
    private static void AddRightSleeve(Figure figure, string outfit)
    {
        // "down" has to be added before "up", as the first part of a slot is the one shown at
        // first.
        figure.Part("sleeveRight", "armRight", sheet => DrawSleeve(sheet, outfit, ShoulderRight, ElbowRight, WristRight), "down").In(outfit)
            .Hang(("armRight", 732), ("foreRight", 812));
        figure.Part("sleeveRight", "armRight", sheet => DrawUpperSleeve(sheet, outfit), "up").In(outfit);
        figure.Part("forearmRight", "foreRight", sheet => DrawLowerSleeve(sheet, outfit), "up").In(outfit);
        // "down" already contains the forearm, but a slot shows its first part by default, so
        // without this line she would start with a second forearm. Hidden is a set, so adding the
        // name once per outfit does no harm.
        figure.Hidden.Add("forearmRight");
    }

    /// <summary>
    /// Any name other than the uniform's gets the wool, without an error, so a third outfit needs a
    /// case of its own here.
    /// </summary>
    private static (SKColor Color, SKColor Shade) Cloth(string outfit) => outfit == Uniform ? (Coat, CoatShade) : (Wool, WoolShade);

    private static void DrawSleeve(Sheet sheet, string outfit, SKPoint shoulder, SKPoint elbow, SKPoint wrist)
    {
        var form = new Form(sheet, 1);
        var (cloth, shade) = Cloth(outfit);
        using var sleeve = Limb.FromShoulder((shoulder, 46), (elbow, 39), (wrist, 31));
        // The fifth argument is 5 for the right shoulder at 636 and 0 for the left one at 366,
        // which is on the side away from the light.
        form.Fill(sleeve, cloth, shade, 20, shoulder.X > 500 ? 5 : 0, 12);
        Limb.Crease(form, sleeve, shoulder, elbow, wrist, 39, shade);
        // The other hand is in its pocket.
        if (wrist == WristRight)
            DrawCuff(form, outfit);
    }

    /// <summary>
    /// Ends in a circle of half width 39 around ElbowRight, and DrawLowerSleeve begins with the
    /// same circle. As the forearm's joint is at its centre, the two pieces stay closed at any
    /// angle; change both radii together. Rounded disposes of the path it is given, so only its
    /// result needs a using.
    /// </summary>
    private static void DrawUpperSleeve(Sheet sheet, string outfit)
    {
        var form = new Form(sheet, 1);
        var (cloth, shade) = Cloth(outfit);
        using var sleeve = Limb.Rounded(Limb.FromShoulder((ShoulderRight, 46), (ElbowRight, 39)), ElbowRight, 39);
        form.Fill(sleeve, cloth, shade, 20, 5, 12);
    }

    /// <summary>Raised, it turns its other side to the light.</summary>
    private static void DrawLowerSleeve(Sheet sheet, string outfit)
    {
        var form = new Form(sheet, -1);
        var (cloth, shade) = Cloth(outfit);
        using var sleeve = Limb.Rounded(Limb.Along((ElbowRight, 39), (WristRight, 31)), ElbowRight, 39);
        Limb.FillAcross(form, sleeve, ElbowRight, WristRight, 37, cloth, shade);
        DrawCuff(form, outfit);
    }

    /// <summary>
    /// Always drawn on the right arm, with the caller's form so that it is lit like the sleeve
    /// beneath. It starts at 0.84 of the forearm, near (668, 979), and is about 39 pixels long.
    /// There the sleeve is about 32 wide to each side and the cuff 35, so it stands out a little
    /// all the way to the wrist, where it is 34 against 31.
    /// </summary>
    private static void DrawCuff(Form form, string outfit)
    {
        var (elbow, wrist) = (ElbowRight, WristRight);
        var (cloth, shade) = Cloth(outfit);
        using var cuff = Limb.Along((Limb.Between(elbow, wrist, 0.84f), 35), (wrist, 34));
        form.Fill(cuff, cloth.To(shade, 0.12f), shade, 14, 4, 8);
        if (outfit == Uniform)
            Limb.DrawBand(form, elbow, wrist, 0.84f, 34, 5, Palette.Amber);
        else
        {
            foreach (var at in new[] { 0.86f, 0.9f, 0.94f, 0.98f })
                Limb.DrawBand(form, elbow, wrist, at, 32, 2.6f, shade.Fade(0.6f));
        }
    }

    /// <summary>
    /// Painted from the inside out: dress, folds, necklace, then the two fronts of the cardigan
    /// over them, and the buttons last.
    /// </summary>
    private static void DrawDress(Sheet sheet)
    {
        var form = new Form(sheet, 1);
        var dress = Palette.Deep.To(Palette.Ember, 0.12f);
        using var body = Shapes.Curve(true, new(430, 436), new(456, 478), new(502, 496), new(548, 478), new(570, 436), new(620, 470),
            new(640, 620), new(612, 800), new(640, 960),
            new(672, 1120), new(700, 1290), new(704, 1336), new(610, 1356), new(500, 1360), new(390, 1356), new(296, 1336),
            new(300, 1290), new(328, 1120), new(360, 960), new(388, 800), new(360, 620), new(380, 470));
        form.Fill(body, dress, Palette.Night, 44, 5, 24);
        form.Inside(body, () =>
        {
            foreach (var (top, bottom) in new[] { (440f, 384f), (500f, 496f), (560f, 616f) })
            {
                // The width grows from 6 at the waist to 40 at the hem. The folds run on to 1370,
                // past the dress's lowest point at 1360, so that they do not stop short of the
                // hem.
                using var fold = Taper.Line(t => 6 + 34 * t, new(top, 840), new((top + bottom) / 2, 1090), new(bottom, 1370));
                sheet.Fill(fold, Palette.Night.Fade(0.45f), 9);
            }
        });
        using var chain = Shapes.Curve(false, new(456, 440), new(478, 506), new(504, 536), new(530, 506), new(552, 440));
        sheet.Stroke(chain, 2.4f, Brass.Fade(0.9f));
        sheet.Oval(504, 542, 8, 10, Palette.Amber);
        sheet.Oval(507, 538, 2.6f, 3, Palette.Paper);

        // The open fronts, each with its ribbed edge.
        using var left = Shapes.Curve(true, new(438, 420), new(452, 470), new(454, 640), new(437, 860), new(426, 1060), new(424, 1092),
            new(410, 1112), new(370, 1108), new(334, 1098), new(319, 1078), new(322, 1050), new(338, 960), new(366, 820), new(352, 640),
            new(343, 510), new(362, 462), new(400, 436));
        form.Fill(left, Wool, WoolShade, 34, 0, 18);
        using var right = Shapes.Curve(true, new(562, 420), new(552, 470), new(560, 640), new(576, 860), new(589, 1060), new(591, 1092),
            new(604, 1112), new(640, 1108), new(672, 1098), new(687, 1078), new(684, 1050), new(664, 960), new(634, 820), new(648, 640),
            new(658, 510), new(640, 462), new(602, 436));
        form.Fill(right, Wool, WoolShade, 20, 5, 12);
        using var leftEdge = Shapes.Curve(false, new(430, 416), new(445, 470), new(446, 640), new(430, 860), new(416, 1110));
        using var rightEdge = Shapes.Curve(false, new(570, 416), new(560, 470), new(568, 640), new(583, 860), new(599, 1110));
        // Both fronts run the same pattern across the full width, and each keeps what falls inside
        // its own outline. That way the hem line and the cables match on either side.
        foreach (var (front, edge) in new[] { (left, leftEdge), (right, rightEdge) })
        {
            form.Inside(front, () =>
            {
                for (var x = 330f; x < 690; x += 26)
                {
                    // The lower end is moved 12 percent further from the middle at 500, so the
                    // cables spread with the cloth: the first goes from x 330 to about 310, the
                    // last from 668 to about 688.
                    using var cable = Shapes.Curve(false, new(x, 470), new(x + 3, 800), new(500 + (x - 500) * 1.12f, 1130));
                    sheet.Stroke(cable, 4, WoolShade.Fade(0.28f), 2);
                }
                sheet.Stroke(edge, 20, Wool.To(WoolShade, 0.25f));
                sheet.Line(310, 1080, 700, 1080, 3, WoolShade.Fade(0.6f), 1);
            });
        }
        foreach (var y in new[] { 680f, 790, 900, 1010 })
            sheet.Oval(572 + (y - 640) * 0.065f, y, 6.5f, 6.5f, SKColor.Parse("#9A6B45"));
    }

    private static void DrawKnitPocket(Sheet sheet)
    {
        using var pocket = Shapes.Curve(true, new(346, 970), new(352, 957), new(390, 965), new(427, 974), new(433, 988), new(430, 1030),
            new(427, 1066), new(415, 1077), new(380, 1072), new(343, 1064), new(334, 1050), new(339, 1010));
        new Form(sheet, 1).Fill(pocket, Wool.To(WoolShade, 0.18f), WoolShade, 10, 0, 8);
        sheet.Line(350, 966, 430, 984, 9, WoolShade.Fade(0.45f), 1);
    }

    /// <summary>
    /// Uses the shade as its base colour, so that the hair behind the neck looks deeper than the
    /// sweeps in front.
    /// </summary>
    private static void DrawHairBack(Sheet sheet)
    {
        using var hair = Shapes.Curve(true, new(500, 72), new(590, 92), new(624, 170), new(628, 270), new(630, 350), new(614, 402),
            new(556, 414),
            new(470, 418), new(392, 408), new(374, 352), new(382, 260), new(388, 165), new(430, 92));
        new Form(sheet, 1).Fill(hair, HairShade, HairShade.To(Palette.Night, 0.5f), 20, 0, 12);
    }

    private static void DrawLegs(Sheet sheet)
    {
        var form = new Form(sheet, 1);
        // The legs start at 1250, hidden by coat or dress, which both reach below 1330. The boot
        // is painted after its leg, and its half width of 47 is about that of the leg at the
        // boot's top edge, between 50 at 1420 and 40 at 1600.
        foreach (var x in new[] { 438f, 560f })
        {
            using var leg = Shapes.Curve(true, new(x - 58, 1250), new(x + 58, 1250), new(x + 50, 1420), new(x + 40, 1600),
                new(x - 40, 1600), new(x - 50, 1420));
            form.Fill(leg, Palette.Ink.To(Palette.Deep, 0.35f), Palette.Ink, 24, 4, 12);
            Limb.DrawBoot(form, x, 47, 1, SKColor.Parse("#6B4334"));
        }
    }

    /// <summary>
    /// Longer than what is seen: the top at 330 is behind the chin, and the lower end at 560 is
    /// behind the neckline of either outfit. The dark oval is the shadow of the chin and reaches
    /// down to 412.
    /// </summary>
    private static void DrawNeck(Sheet sheet)
    {
        using var neck = Shapes.Curve(true, new(460, 330), new(550, 330), new(549, 392), new(568, 424), new(596, 446), new(500, 560),
            new(406, 446), new(440, 424), new(461, 392));
        sheet.Fill(neck, Skin);
        new Form(sheet, 1).Inside(neck, () => sheet.Oval(500, 356, 74, 56, SkinShade, 6));
    }

    private static void DrawHead(Sheet sheet)
    {
        using var head = Shapes.Curve(true, new(506, 112), new(572, 130), new(606, 190), new(609, 250), new(598, 306), new(566, 350),
            new(522, 374), new(500, 373),
            new(454, 352), new(418, 304), new(405, 250), new(406, 190), new(440, 132));
        var form = new Form(sheet, 1);
        form.Fill(head, Skin, SkinShade, 12, 4, 8);
        form.Inside(head, () =>
        {
            // The shadow of the fringe.
            using var fringe = Shapes.Curve(true, new(380, 90), new(640, 90), new(640, 215), new(600, 206), new(540, 196), new(470, 188),
                new(430, 226), new(412, 262), new(380, 262));
            sheet.Fill(fringe, SkinShade.Fade(0.8f), 5);
            Face.DrawBlush(sheet);
        });
    }

    /// <summary>Two sweeps from a parting, each down one side of the face.</summary>
    private static void DrawHair(Sheet sheet)
    {
        var form = new Form(sheet, 1);
        using var right = Shapes.Curve(true, new(470, 96), new(492, 142), new(536, 180), new(586, 200), new(602, 244), new(606, 300),
            new(600, 350), new(596, 392), new(626, 400),
            new(645, 346), new(644, 240), new(632, 156), new(590, 92), new(520, 66));
        form.Fill(right, Hair, HairShade, 16, 4, 10);
        // Painted after the right sweep and reaching over to x 530, so it covers the start of the
        // other one and makes the parting.
        using var left = Shapes.Curve(true, new(484, 92), new(462, 130), new(434, 176), new(417, 230), new(411, 290), new(420, 340),
            new(438, 384), new(420, 410), new(388, 404),
            new(372, 340), new(374, 240), new(390, 150), new(434, 88), new(500, 64), new(530, 70));
        form.Fill(left, Hair, HairShade, 18, 0, 12);
        form.Inside(right, () =>
        {
            using var shine = Shapes.Curve(false, new(500, 118), new(560, 128), new(614, 172), new(630, 230));
            sheet.Stroke(shine, 14, HairLight.Fade(0.55f), 6);
            foreach (var x in new[] { 0f, 22, 46 })
            {
                // The factors let the strands start close together, spread, and close up again.
                // For x = 46 the start moves by 18, the third point by the full 46 and the end by
                // 23.
                using var strand = Shapes.Curve(false, new(488 + x * 0.4f, 112), new(524 + x, 150 + x * 0.1f), new(582 + x, 192 + x * 0.5f),
                    new(608 + x * 0.5f, 250 + x * 0.5f));
                sheet.Stroke(strand, 2.6f, HairShade.Fade(0.55f), 1.2f);
            }
        });
        form.Inside(left, () =>
        {
            using var shine = Shapes.Curve(false, new(392, 232), new(408, 172), new(452, 122), new(490, 108));
            sheet.Stroke(shine, 12, HairLight.Fade(0.42f), 6);
            using var strand = Shapes.Curve(false, new(470, 112), new(424, 172), new(396, 250), new(398, 350));
            sheet.Stroke(strand, 2.6f, HairShade.Fade(0.6f), 1.2f);
        });
    }

    /// <summary>Her cap on a desk, 300×180.</summary>
    public static SKImage DrawCapAlone()
    {
        using var sheet = new Sheet(300, 180);
        sheet.Oval(150, 148, 118, 18, SKColors.Black.Fade(0.45f), 8);
        // The shadow is already painted and stays level. Skia applies the later call to the points
        // first, so the cap is moved and then turned around the sheet's corner: its badge at (536,
        // 98) goes to (154, 140) and ends near (170, 120). Swapping the two calls would put it
        // elsewhere.
        sheet.Canvas.RotateDegrees(-7);
        sheet.Canvas.Translate(-382, 42);
        DrawCap(sheet);
        return sheet.Snapshot();
    }

    private static void DrawCap(Sheet sheet)
    {
        var form = new Form(sheet, 1);
        using var crown = Shapes.Curve(true, new(398, 116), new(404, 60), new(450, 26), new(530, 20), new(600, 42), new(628, 92),
            new(626, 128), new(520, 104));
        form.Fill(crown, Coat, CoatShade, 18, 5, 10);
        using var band = Shapes.Curve(true, new(398, 112), new(440, 92), new(520, 84), new(594, 98), new(628, 122), new(630, 148),
            new(590, 126), new(520, 114), new(446, 122), new(402, 142));
        form.Fill(band, CoatShade, Palette.Night, 10, 0);
        // Repeats the first five points of the band, its upper edge; change them together.
        using var piping = Shapes.Curve(false, new(398, 112), new(440, 92), new(520, 84), new(594, 98), new(628, 122));
        sheet.Stroke(piping, 4.5f, Palette.Amber);
        using var visor = Shapes.Curve(true, new(470, 120), new(530, 112), new(596, 126), new(634, 150), new(644, 168), new(600, 160),
            new(536, 146), new(486, 142));
        form.Fill(visor, Palette.Ink, Palette.Night, 8, 3, 4);
        sheet.Oval(536, 98, 11, 11, Brass);
        sheet.Oval(539, 95, 4, 4, Palette.Paper.Fade(0.8f), 1);
    }

    /// <summary>
    /// Folds, piping, hem and belt are painted inside the outline and may run past it, as the hem
    /// does from 270 to 730 where the coat is 278 to 722 wide. Buckle and buttons come afterwards,
    /// on top.
    /// </summary>
    private static void DrawCoat(Sheet sheet)
    {
        var form = new Form(sheet, 1);
        using var coat = Shapes.Curve(true, new(440, 430), new(500, 470), new(562, 430), new(602, 445), new(640, 461), new(658, 510),
            new(648, 640), new(630, 760), new(620, 840), new(652, 960),
            new(690, 1120), new(716, 1290), new(722, 1352), new(610, 1368), new(500, 1372), new(390, 1368), new(278, 1352),
            new(284, 1290), new(312, 1120), new(348, 960),
            new(380, 840), new(372, 760), new(352, 640), new(343, 510), new(362, 461), new(400, 445));
        form.Fill(coat, Coat, CoatShade, 46, 6, 24);
        form.Inside(coat, () =>
        {
            // Folds from the belt down, the front edge with its piping, and the belt.
            foreach (var (top, bottom, strength) in new[] { (430f, 372f, 0.5f), (566f, 622f, 0.35f), (600f, 680f, 0.3f) })
            {
                using var fold = Shapes.Curve(false, new(top, 860), new((top + bottom) / 2 + 4, 1100), new(bottom, 1380));
                sheet.Stroke(fold, 26, CoatShade.Fade(strength), 10);
            }
            using var front = Shapes.Curve(false, new(520, 470), new(524, 640), new(520, 830), new(528, 1100), new(540, 1380));
            // One path stroked twice: the broad dark line leaves a soft shadow on both sides of
            // the narrow amber one.
            sheet.Stroke(front, 14, CoatShade.Fade(0.7f), 5);
            sheet.Stroke(front, 5, Palette.Amber);
            using var hem = Shapes.Curve(false, new(270, 1330), new(390, 1346), new(500, 1350), new(610, 1346), new(730, 1330));
            sheet.Stroke(hem, 5, Palette.Amber.Fade(0.9f));
            using var belt = Shapes.Curve(true, new(360, 812), new(500, 828), new(640, 812), new(640, 852), new(500, 868), new(360, 852));
            sheet.Fill(belt, CoatShade.To(Palette.Night, 0.3f));
        });
        sheet.Rect(500, 822, 46, 50, Brass, 8);
        // Lies 9 pixels inside the brass plate on every side, which leaves the frame of the
        // buckle.
        sheet.Rect(509, 831, 28, 32, CoatShade, 4);
        // The jump from 746 to 930 leaves room for the belt, which runs from about 812 to 868.
        // Each button has its shadow below and its glint up to the right, towards the light.
        foreach (var y in new[] { 590f, 668, 746, 930, 1020 })
        {
            foreach (var x in new[] { 472f, 566 })
            {
                sheet.Oval(x - 1, y + 3, 10, 10, CoatShade.Fade(0.7f), 2);
                sheet.Oval(x, y, 9, 9, Brass);
                sheet.Oval(x + 3, y - 3, 3, 3, Palette.Paper.Fade(0.85f), 1);
            }
        }
    }

    private static void DrawPocket(Sheet sheet)
    {
        using var pocket = Shapes.Curve(true, new(350, 970), new(356, 957), new(396, 966), new(436, 975), new(441, 988), new(438, 1040),
            new(434, 1078), new(422, 1088), new(384, 1082), new(346, 1073), new(337, 1060), new(342, 1020));
        new Form(sheet, 1).Fill(pocket, Coat.To(CoatShade, 0.35f), CoatShade, 12, 0, 8);
        sheet.Line(352, 960, 440, 980, 5, Palette.Amber);
    }

    public static void DrawScarf(Sheet sheet)
    {
        var form = new Form(sheet, 1);
        using var wrap = Shapes.Curve(true, new(412, 408), new(450, 392), new(500, 404), new(556, 392), new(596, 410), new(610, 452),
            new(592, 492), new(540, 518), new(490, 520),
            new(430, 500), new(402, 456));
        form.Fill(wrap, Palette.Paper, SKColor.Parse("#CDB49A"), 18, 5, 10);
        form.Inside(wrap, () =>
        {
            using var fold = Shapes.Curve(false, new(408, 436), new(470, 468), new(540, 466), new(604, 430));
            sheet.Stroke(fold, 9, SKColor.Parse("#CDB49A").Fade(0.8f), 3);
            using var second = Shapes.Curve(false, new(420, 474), new(480, 500), new(550, 494));
            sheet.Stroke(second, 6, SKColor.Parse("#CDB49A").Fade(0.6f), 3);
        });
    }

    public static void DrawScarfTail(Sheet sheet)
    {
        var form = new Form(sheet, 1);
        using var tail = Shapes.Curve(true, new(534, 480), new(590, 476), new(606, 560), new(604, 660), new(612, 756), new(606, 762),
            new(536, 768), new(530, 762), new(536, 660), new(528, 560));
        form.Fill(tail, Palette.Paper, SKColor.Parse("#CDB49A"), 16, 4, 8);
        // Eight threads, from x 536 to 606, starting at 762 where the cloth ends. They and the
        // stripes are not held inside the outline, so their ends must be moved by hand if the tail
        // changes its width.
        for (var x = 536f; x <= 606; x += 10)
            sheet.Line(x, 762, x + 1, 784, 4, Palette.Paper.To(SKColor.Parse("#CDB49A"), 0.3f));
        sheet.Line(532, 716, 610, 710, 7, Palette.Amber.Fade(0.75f));
        sheet.Line(533, 732, 611, 726, 3, Palette.Amber.Fade(0.75f));
    }
}
