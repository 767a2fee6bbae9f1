namespace Storvane.Player;

/// <summary>
/// A value that starts at <paramref name="b"/> and has changed by <paramref name="c"/> when <paramref name="t"/> reaches
/// <paramref name="d"/>.
/// </summary>
public delegate float EasingFunction(float t, float b, float c, float d);

/// <summary>The easing curves that particle effects name. The timeline of the story has curves of its own, which differ.</summary>
public static class ParticleEasing
{
    /// <summary>For each family the curve that eases in, from 0 to 1. Easing out mirrors it.</summary>
    private static readonly (string Name, Func<float, float> In, Func<float, float> InOut)[] Families =
    [
        Family("Quad", p => p * p),
        Family("Cubic", p => p * p * p),
        Family("Quart", p => p * p * p * p),
        Family("Quint", p => p * p * p * p * p),
        Family("Sine", p => 1 - MathF.Cos(p * MathF.PI / 2)),
        Family("Expo", p => p == 0 ? 0 : MathF.Pow(2, 10 * (p - 1))),
        Family("Circ", p => 1 - MathF.Sqrt(1 - p * p)),
        Family("Bounce", p => 1 - EasingCurves.Bounce(1 - p)),
        ("Back", Back(1.70158f), Back(2.5949094f)),
        ("Elastic", Elastic(0.3f), Elastic(0.45f)),
    ];

    private static readonly Dictionary<string, EasingFunction> Functions = Families
        .SelectMany(family => new (string, EasingFunction)[]
        {
            ("easeIn" + family.Name, (t, b, c, d) => b + c * family.In(t / d)),
            ("easeOut" + family.Name, (t, b, c, d) => b + c * (1 - family.In(1 - t / d))),
            ("easeInOut" + family.Name, (t, b, c, d) => b + c * InOut(family.InOut, 2 * t / d)),
        })
        .ToDictionary();

    /// <summary>The curve of that exact name; the linear one for any other name, so an effect always has a curve.</summary>
    public static EasingFunction FromName(string? name) => Functions.GetValueOrDefault(name ?? "", Linear);

    private static float Linear(float t, float b, float c, float d) => b + c * t / d;

    private static (string, Func<float, float>, Func<float, float>) Family(string name, Func<float, float> curve) => (name, curve, curve);

    private static float InOut(Func<float, float> curve, float half) => half < 1 ? curve(half) / 2 : 1 - curve(2 - half) / 2;

    private static Func<float, float> Back(float overshoot) => p => p * p * ((overshoot + 1) * p - overshoot);

    private static Func<float, float> Elastic(float period) => p => p is 0 or 1
        ? p
        : -MathF.Pow(2, 10 * (p - 1)) * MathF.Sin((p - 1 - period / 4) * MathF.Tau / period);
}
