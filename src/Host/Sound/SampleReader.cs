namespace Storvane.Host;

/// <summary>
/// Hands out the samples of one clip in order, from any place in it. Lengths and places count frames: one sample for each channel.
/// </summary>
internal abstract class SampleReader : IDisposable
{
    public required int Channels { get; init; }

    public required int Rate { get; init; }

    public required long Length { get; init; }

    /// <summary>Fills as much of the span as there is and returns the number of samples; 0 at the end.</summary>
    public abstract int Read(Span<float> samples);

    public abstract void Seek(long frame);

    public virtual void Dispose()
    {
    }
}
