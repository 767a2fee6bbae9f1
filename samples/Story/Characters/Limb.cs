using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>Arms and sleeves as soft outlines around their joints. Each joint comes with half the width there.</summary>
internal static class Limb
{
    /// <summary>Where the spine is in the drawings, from the left.</summary>
    private const float Middle = 500;

    /// <summary>A limb with straight ends.</summary>
    public static SKPath Along(params (SKPoint At, float Half)[] joints)
    {
        // Points between the joints keep the bend at the joint.
        var way = joints.Zip(joints.Skip(1)).SelectMany(bone => new[]
        {
            bone.First.At, Between(bone.First.At, bone.Second.At, 0.35f), Between(bone.First.At, bone.Second.At, 0.65f)
        });
        var lengths = joints.Zip(joints.Skip(1), (from, to) => SKPoint.Distance(from.At, to.At)).ToArray();
        return Taper.Line(Width, [.. way, joints[^1].At]);

        float Width(float share)
        {
            var (bone, left) = (0, share * lengths.Sum());
            while (bone < lengths.Length - 1 && left > lengths[bone])
                left -= lengths[bone++];
            var (from, to) = (joints[bone].Half, joints[bone + 1].Half);
            return 2 * (from + (to - from) * left / lengths[bone]);
        }
    }

    /// <summary>A limb that begins with a shoulder, which rises towards the neck.</summary>
    public static SKPath FromShoulder(params (SKPoint At, float Half)[] joints)
    {
        var (shoulder, half) = joints[0];
        var outwards = shoulder.X > Middle ? half : -half;
        SKPoint At(float x, float y) => shoulder + new SKPoint(x * outwards, y * half);
        using var cap = Shapes.Curve(true, At(-0.55f, -1.29f), At(0.1f, -1.07f), At(0.72f, -0.66f), At(0.97f, -0.12f), At(0.7f, 0.7f),
            At(-0.6f, 0.9f), At(-1, 0.3f), At(-0.94f, -0.5f));
        using var arm = Along(joints);
        return cap.Op(arm, SKPathOp.Union);
    }

    /// <summary>Gives a limb a round end, around which the next piece can turn. Disposes of the old outline.</summary>
    public static SKPath Rounded(SKPath limb, SKPoint joint, float half)
    {
        using (limb)
        using (var end = Shapes.Oval(joint.X, joint.Y, half, half))
            return limb.Op(end, SKPathOp.Union);
    }

    /// <summary>Lights the sides only, so that no edge shows where the piece turns on another.</summary>
    public static void FillAcross(Form form, SKPath limb, SKPoint from, SKPoint to, float half, SKColor color, SKColor shade)
    {
        var way = to - from;
        var across = new SKPoint(way.Y, -way.X).Times(form.Light * half / way.Length);
        form.Sheet.Fill(limb, SKShader.CreateLinearGradient(
            from - across, from + across, [shade, color.To(shade, 0.2f), color, color], [0.02f, 0.3f, 0.5f, 1], SKShaderTileMode.Clamp));
        form.Inside(limb, () =>
        {
            var (start, end) = (Between(from, to, 0.1f) + across, to + across);
            form.Sheet.Line(start.X, start.Y, end.X, end.Y, 7, form.Rim, 1.6f);
        });
    }

    /// <summary>Folds where a bent elbow presses the cloth together.</summary>
    public static void Crease(Form form, SKPath sleeve, SKPoint shoulder, SKPoint elbow, SKPoint wrist, float half, SKColor shade)
    {
        var inwards = Between(shoulder, wrist, 0.5f) - elbow;
        inwards = inwards.Times(half / inwards.Length);
        form.Inside(sleeve, () =>
        {
            foreach (var (from, to) in new[] { (-36f, -14f), (-8f, 6f), (22f, 24f) })
            {
                using var fold = Taper.Line(t => 7 * MathF.Sin(t * MathF.PI), elbow + inwards.Times(1.1f) + new SKPoint(0, from),
                    elbow + inwards.Times(0.5f) + new SKPoint(0, (from + to) / 2 + 4), elbow - inwards.Times(0.2f) + new SKPoint(0, to));
                form.Sheet.Fill(fold, shade.Fade(0.6f), 1.8f);
            }
        });
    }

    /// <summary>Erases a soft oval, so that the parts meet without a hard edge.</summary>
    public static void Soften(Form form, SKPoint place, float across, float up, float blur)
    {
        using var oval = Shapes.Oval(place.X, place.Y, across, up);
        form.Sheet.Fill(oval, SKShader.CreateColor(SKColors.Black), blur, SKBlendMode.DstOut);
    }

    /// <summary>A stripe around the limb, at a share of its length.</summary>
    public static void DrawBand(Form form, SKPoint from, SKPoint to, float at, float half, float thickness, SKColor color)
    {
        var way = to - from;
        var across = new SKPoint(-way.Y, way.X).Times(half / way.Length);
        var middle = Between(from, to, at);
        using var band = Shapes.Curve(false, middle - across, middle + way.Times(0.022f), middle + across);
        form.Sheet.Stroke(band, thickness, color);
    }

    /// <summary>A boot in the standing figures, seen from the front.</summary>
    /// <param name="half">Half the width of its shaft.</param>
    /// <param name="toe">1 for a toe to the right, −1 to the left.</param>
    public static void DrawBoot(Form form, float x, float half, float toe, SKColor leather)
    {
        SKPoint At(float ahead, float y) => new(x + ahead * toe * half, y);
        using var boot = Shapes.Curve(true, At(-1, 1478), At(1, 1478), At(1.04f, 1570), At(1.46f, 1610), At(1.23f, 1630), At(-0.8f, 1630),
            At(-1.08f, 1616), At(-0.96f, 1570));
        form.Fill(boot, leather, leather.To(Palette.Ink, 0.55f), 18, 4, 9);
    }

    public static SKPoint Between(SKPoint from, SKPoint to, float share) => from + (to - from).Times(share);
}
