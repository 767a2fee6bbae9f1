using System.Runtime.InteropServices;

namespace Storvane.Host;

/// <summary>MP3, decoded by the system's library: clean at drum beats, and without the silence that the format adds at both ends.</summary>
internal sealed unsafe class Mpg123Reader : SampleReader
{
    private readonly nint _decoder;
    private readonly GCHandle _stream;

    private Mpg123Reader(nint decoder, GCHandle stream) => (_decoder, _stream) = (decoder, stream);

    /// <exception cref="InvalidDataException">The stream holds no MP3.</exception>
    public static Mpg123Reader Open(Stream stream)
    {
        var decoder = LibMpg123.New(0, out _);
        var handle = GCHandle.Alloc(stream);
        LibMpg123.SetParameter(decoder, LibMpg123.AddFlags, new(LibMpg123.Quiet | LibMpg123.FloatSamples | LibMpg123.SkipTags), 0);
        LibMpg123.SetSource(decoder, &ReadStream, &SeekStream, null);
        if (LibMpg123.Open(decoder, GCHandle.ToIntPtr(handle)) == 0
            && LibMpg123.GetFormat(decoder, out var rate, out var channels, out _) == 0)
            return new Mpg123Reader(decoder, handle) { Channels = channels, Rate = (int)rate.Value, Source = stream };

        LibMpg123.Delete(decoder);
        handle.Free();
        throw new InvalidDataException("it holds no MP3");
    }

    public override long MeasureLength() => LibMpg123.Scan(_decoder) == 0 ? LibMpg123.GetLength(_decoder) : 0;

    public override int Read(Span<float> samples)
    {
        // The result code doesn't matter: whatever ended the stream, even damage, the samples before it are good.
        fixed (float* start = samples)
        {
            LibMpg123.Read(_decoder, start, samples.Length * sizeof(float), out var written);
            return (int)(written / sizeof(float));
        }
    }

    public override void Restart() => LibMpg123.Seek(_decoder, 0, SeekOrigin.Begin);

    public override void Dispose()
    {
        LibMpg123.Delete(_decoder);
        _stream.Free();
        base.Dispose();
    }

    [UnmanagedCallersOnly]
    private static nint ReadStream(nint stream, byte* target, nint size)
    {
        try
        {
            return Of(stream).Read(new Span<byte>(target, (int)size));
        }
        catch (Exception e)
        {
            return Failed(e);
        }
    }

    [UnmanagedCallersOnly]
    private static long SeekStream(nint stream, long offset, int origin)
    {
        try
        {
            return Of(stream).Seek(offset, (SeekOrigin)origin);
        }
        catch (Exception e)
        {
            return Failed(e);
        }
    }

    private static Stream Of(nint stream) => (Stream)GCHandle.FromIntPtr(stream).Target!;

    /// <summary>No exception may pass through the library.</summary>
    private static int Failed(Exception error)
    {
        Log.Warn("Reading a sound failed", error);
        return -1;
    }
}
