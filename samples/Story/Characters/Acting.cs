namespace Storvane.Samples.Story;

/// <summary>
/// The motions that all people have: standing ("idle"), "talk" and "wave"; with the head turned to the side that they face "look", "up",
/// "down" and "tell", which talks to somebody there. All of them loop.
/// </summary>
internal static class Acting
{
    /// <summary>After so many seconds, the eyes blink as before. All motions last for this long or a multiple of it.</summary>
    public const float BlinkRound = 12;

    /// <param name="side">1 for a face that is turned a little to the right, −1 to the left.</param>
    /// <param name="elbow">Degrees by which the greeting arm spreads from the body.</param>
    /// <param name="fold">Degrees by which its forearm turns up: below 0 beside the body, above 0 in front of it.</param>
    public static void AddTo(Figure figure, float side, float elbow, float fold)
    {
        Breathe(figure, figure.Motion("idle", 12));
        Talk(Breathe(figure, figure.Motion("talk", 48)));
        Greet(Breathe(figure, figure.Motion("wave", 12)), elbow, fold);
        Look(Breathe(figure, figure.Motion("look", 12)), side, 0);
        Look(Breathe(figure, figure.Motion("up", 12)), side, -1);
        Look(Breathe(figure, figure.Motion("down", 12)), side, 1);
        Talk(Look(Breathe(figure, figure.Motion("tell", 48)), side, 0));
    }

    /// <summary>Adds a motion that holds up a hand.</summary>
    public static Motion AddShowing(Figure figure, string motion, string hand, float elbow, float fold) =>
        Hold(Breathe(figure, figure.Motion(motion, 48)), "Right", elbow, fold, hand).Turn("chest", _ => 1.2f).Turn("head", _ => 3);

    /// <summary>Adds "measure", which holds both hands apart to show how large something is.</summary>
    public static void AddMeasuring(Figure figure, float elbow, float fold)
    {
        var motion = Breathe(figure, figure.Motion("measure", 12));
        Hold(motion, "Right", elbow, fold, "measuring").Turn("handRight", _ => -35);
        Hold(motion, "Left", -elbow, -fold, "measuring").Turn("handLeft", _ => 35);
    }

    /// <summary>Adds "blow", which blows once at something beside them.</summary>
    /// <param name="side">1 for the right, −1 for the left.</param>
    public static void AddBlowing(Figure figure, float side) => Look(Breathe(figure, figure.Motion("blow", 12)), side, 0)
        .Turn("chest", t => 6 * side * Rise(t, 0, 0.4f, 1.3f, 2))
        .Show("speech", (0, null), (0.4f, "oh"), (1.3f, null));

    private static Motion Breathe(Figure figure, Motion motion)
    {
        motion
            .Move("chest", Swing(1.5f, 6), Swing(-2.6f, 3))
            .Stretch("chest", Swing(0.004f, 3), _ => 0)
            .Turn("chest", Swing(0.35f, 6, 0.1f))
            .Move("hips", Swing(2, 6, -0.08f), _ => 0)
            .Turn("head", Swing(1.3f, 6, 0.25f))
            .Move("head", _ => 0, Swing(0.9f, 3, 0.2f))
            .Move("face", Swing(1.6f, 6, 0.3f), Swing(0.8f, 3, 0.3f))
            .Turn("armLeft", Swing(0.7f, 3, 0.12f))
            .Turn("armRight", Swing(-0.7f, 3, 0.12f))
            .Turn("foreLeft", Swing(-0.8f, 3, 0.2f))
            .Turn("foreRight", Swing(0.9f, 3, 0.25f));
        // A look aside now and then, quick there and quick back.
        float Glance(float t, float from, float to) => Rise(t % 12, from, from + 0.08f, to, to + 0.08f);
        motion.Move("gaze", t => 3.4f * Glance(t, 3, 4.3f) - 2.8f * Glance(t, 8, 9), t => 1.2f * Glance(t, 8, 9));
        // Hanging hair and clothes follow with a delay.
        foreach (var (joint, x) in new[] { ("hairTips", -2.6f), ("hem", -4.5f) })
            motion.Move(joint, Swing(x, 6, 0.42f), _ => 0);
        foreach (var (joint, degrees) in new[] { ("scarfMiddle", 1.2f), ("scarfEnd", 2.4f), ("apron", 0.5f) })
        {
            if (figure.Joints.Exists(other => other.Name == joint))
                motion.Turn(joint, Swing(degrees, 3, 0.4f));
        }
        foreach (var lid in new[] { "lidLeft", "lidRight" })
            motion.Morph(lid, t => figure.Blinks.Max(moment => Blink(t % BlinkRound * Motion.MorphsPerSecond - moment)));
        return motion;
    }

    /// <summary>Says a short sentence, then stays silent for the rest of the motion, while the reader reads.</summary>
    public static void Talk(Motion motion)
    {
        string?[] sounds = ["eh", "ah", "eh", "oh", null, "ah", "eh", "ah", "oh", "eh", null, "eh", "oh", "ah", "eh", null];
        motion.Show("speech", [.. sounds.Select((sound, i) => (i * 0.16f, sound))]);
        motion
            .Turn("head", t => Rise(t, 0, 0.3f, 2.2f, 2.8f) * 1.6f * MathF.Sin(t * 5.2f))
            .Move("head", _ => 0, t => Rise(t, 0, 0.3f, 2.2f, 2.8f) * 1.5f * MathF.Sin(t * 7.9f))
            .Move("browLeft", _ => 0, t => -3 * Rise(t, 0.3f, 0.5f, 1, 1.4f))
            .Move("browRight", _ => 0, t => -3 * Rise(t, 0.3f, 0.5f, 1, 1.4f));
    }

    /// <param name="down">1 to look down, −1 to look up.</param>
    public static Motion Look(Motion motion, float side, float down) => motion
        .Move("head", _ => 5 * side, _ => 2 * down)
        .Turn("head", _ => side * (1.5f + 3.5f * down))
        .Move("face", _ => 19 * side, _ => 9 * down)
        .Stretch("face", _ => -0.09f, _ => 0)
        .Move("gaze", _ => 7 * side, _ => 5 * down);

    private static void Greet(Motion motion, float elbow, float fold)
    {
        float Up(float t) => Rise(t, 0.1f, 0.75f, 2.3f, 3);
        float Waving(float t) => Rise(t, 0.6f, 0.8f, 2, 2.4f) * MathF.Sin((t - 0.6f) * 11);
        Lift(motion, "Right", elbow, fold, Up)
            .Show("handRight", (0, "relaxed"), (0.3f, "open"), (2.7f, "relaxed"))
            .Show("sleeveRight", (0, "down"), (0.3f, "up"), (2.7f, "down"))
            .Show("forearmRight", (0, null), (0.3f, "up"), (2.7f, null))
            .Turn("chest", t => 1.2f * Up(t))
            .Turn("head", t => 3 * Up(t - 0.1f))
            .Turn("foreRight", t => -7 * Waving(t))
            .Turn("handRight", t => -11 * Waving(t - 0.05f));
    }

    private static Motion Hold(Motion motion, string side, float elbow, float fold, string hand) =>
        Lift(motion, side, elbow, fold, _ => 1)
            .Show($"hand{side}", (0, hand)).Show($"sleeve{side}", (0, "up")).Show($"forearm{side}", (0, "up"));

    private static Motion Lift(Motion motion, string side, float elbow, float fold, Func<float, float> up) => motion
        .Turn($"arm{side}", t => -elbow * up(t))
        .Turn($"fore{side}", t => fold * up(t))
        .Turn($"hand{side}", t => (side == "Right" ? -4 : 4) * up(t));

    /// <summary>Swings to and fro once in <paramref name="seconds"/>, delayed by the share <paramref name="late"/> of that time.</summary>
    private static Func<float, float> Swing(float amount, float seconds, float late = 0) =>
        t => amount * MathF.Sin((t / seconds - late) * MathF.Tau);

    /// <summary>Rises smoothly from 0 to 1 and later falls back.</summary>
    private static float Rise(float t, float from, float up, float down, float to) =>
        Soft((t - from) / (up - from)) * (1 - Soft((t - down) / (to - down)));

    private static float Soft(float share)
    {
        share = Math.Clamp(share, 0, 1);
        return share * share * (3 - 2 * share);
    }

    private static float Blink(float step) => Math.Clamp(Math.Min((step + 3) / 2, (4 - step) / 3), 0, 1);
}
