namespace Storvane.Host;

/// <summary>What a routine yields to say when it goes on.</summary>
public abstract record Wait
{
    private Wait() { }

    /// <summary>Goes on in the next frame.</summary>
    public static Wait Frame { get; } = new NextFrame();

    /// <summary>Goes on in the first frame after that much game time.</summary>
    public static Wait Seconds(double seconds) => new Time(seconds);

    /// <summary>Runs another routine first.</summary>
    public static Wait For(IEnumerator<Wait> routine) => new Nested(routine);

    internal sealed record NextFrame : Wait;
    internal sealed record Time(double Length) : Wait;
    internal sealed record Nested(IEnumerator<Wait> Routine) : Wait;
}
