namespace Storvane.Samples.Story;

/// <summary>The motions that all people have: standing, talking and waving. All of them loop.</summary>
internal static class Acting
{
    private static readonly float[] Blinks = [1.7f, 4.35f, 7.9f, 10.4f, 10.75f];

    /// <param name="elbow">Degrees by which the greeting arm spreads from the body.</param>
    /// <param name="fold">Degrees by which its forearm turns up: below 0 beside the body, above 0 in front of it.</param>
    public static void AddTo(Figure figure, float elbow, float fold)
    {
        Breathe(figure, figure.Motion("idle", 12));
        Talk(Breathe(figure, figure.Motion("talk", 48)));
        Greet(Breathe(figure, figure.Motion("wave", 12)), elbow, fold);
    }

    /// <summary>Adds a motion that holds something up for a while, named after what the hand then shows.</summary>
    public static void AddShowing(Figure figure, string hand, float elbow, float fold) =>
        Raise(Breathe(figure, figure.Motion(hand, 12)), elbow, fold, hand, until: 10);

    /// <summary>Adds "measure", which holds both hands apart to show how large something is.</summary>
    public static void AddMeasuring(Figure figure, float elbow, float fold)
    {
        var motion = Breathe(figure, figure.Motion("measure", 12));
        Lift(motion, "Right", elbow, fold, "open", until: 10, atRest: "relaxed");
        Lift(motion, "Left", -elbow, -fold, "open", until: 10, atRest: null);
    }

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
            motion.Morph(lid, t => Blinks.Max(moment => Blink(t % 12 - moment)));
        return motion;
    }

    /// <summary>Says a short sentence, then stays silent for the rest of the motion, while the reader reads.</summary>
    private static void Talk(Motion motion)
    {
        string?[] sounds = ["eh", "ah", "eh", "oh", null, "ah", "eh", "ah", "oh", "eh", null, "eh", "oh", "ah", "eh", null];
        motion.Show("speech", [.. sounds.Select((sound, i) => (i * 0.16f, sound))]);
        motion
            .Turn("head", t => Rise(t, 0, 0.3f, 2.2f, 2.8f) * 1.6f * MathF.Sin(t * 5.2f))
            .Move("head", _ => 0, t => Rise(t, 0, 0.3f, 2.2f, 2.8f) * 1.5f * MathF.Sin(t * 7.9f))
            .Move("browLeft", _ => 0, t => -3 * Rise(t, 0.3f, 0.5f, 1, 1.4f))
            .Move("browRight", _ => 0, t => -3 * Rise(t, 0.3f, 0.5f, 1, 1.4f));
    }

    private static void Greet(Motion motion, float elbow, float fold)
    {
        float Waving(float t) => Rise(t, 0.6f, 0.8f, 2, 2.4f) * MathF.Sin((t - 0.6f) * 11);
        Raise(motion, elbow, fold, "open", until: 2.3f);
        motion
            .Turn("foreRight", t => -7 * Waving(t))
            .Turn("handRight", t => -11 * Waving(t - 0.05f));
    }

    /// <summary>Lifts the arm on the right of the picture, and looks at the hand.</summary>
    private static void Raise(Motion motion, float elbow, float fold, string hand, float until) =>
        Lift(motion, "Right", elbow, fold, hand, until, atRest: "relaxed")
            .Turn("chest", t => 1.2f * Rise(t, 0.1f, 0.75f, until, until + 0.7f))
            .Turn("head", t => 3 * Rise(t, 0.2f, 0.8f, until - 0.1f, until + 0.7f));

    /// <param name="atRest">What the hand shows when the arm is down; null when it is in a pocket.</param>
    private static Motion Lift(Motion motion, string side, float elbow, float fold, string hand, float until, string? atRest)
    {
        float Up(float t) => Rise(t, 0.1f, 0.75f, until, until + 0.7f);
        var down = until + 0.4f;
        return motion
            .Turn($"arm{side}", t => -elbow * Up(t))
            .Turn($"fore{side}", t => fold * Up(t))
            .Turn($"hand{side}", t => (side == "Right" ? -4 : 4) * Up(t))
            .Show($"hand{side}", (0, atRest), (0.3f, hand), (down, atRest))
            .Show($"sleeve{side}", (0, "down"), (0.3f, "up"), (down, "down"))
            .Show($"forearm{side}", (0, null), (0.3f, "up"), (down, null));
    }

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

    private static float Blink(float t) => Math.Clamp(Math.Min((t + 0.1f) / 0.08f, (0.13f - t) / 0.11f), 0, 1);
}
