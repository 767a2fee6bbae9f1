namespace Storvane.Host;

/// <summary>Hands out the samples of one clip in order, over and over if need be.</summary>
internal abstract class SampleReader : IDisposable
{
    public required int Channels { get; init; }

    public required int Rate { get; init; }

    /// <summary>What the samples are decoded from; closed with the reader.</summary>
    public Stream? Source { private get; init; }

    /// <summary>Counts the samples of one channel. Some formats have to read the whole stream for it.</summary>
    public abstract long MeasureLength();

    /// <summary>Fills as much of the span as there is and returns the number of samples; 0 at the end.</summary>
    public abstract int Read(Span<float> samples);

    /// <summary>Goes back to the first sample.</summary>
    public abstract void Restart();

    public virtual void Dispose() => Source?.Dispose();
}
