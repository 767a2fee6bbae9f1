using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>Writes moving pictures as a file that players open: one JPEG after another in an AVI container.</summary>
internal static class MotionFile
{
    private const int Quality = 88;

    /// <summary>Draws the frames side by side on all processors, and puts them in order.</summary>
    public static byte[] Write(int width, int height, int framesPerSecond, int count, Func<int, SKImage> draw)
    {
        var frames = Enumerable.Range(0, count).AsParallel().AsOrdered().Select(index =>
        {
            using var picture = draw(index);
            using var data = picture.Encode(SKEncodedImageFormat.Jpeg, Quality);
            return data.ToArray();
        }).ToArray();

        var file = new MemoryStream();
        var writer = new BinaryWriter(file);
        List("RIFF", "AVI ", () =>
        {
            List("LIST", "hdrl", () =>
            {
                Chunk("avih", () => Numbers(1_000_000 / framesPerSecond, 0, 0, HasIndex,
                    count, 0, 1, frames.Max(frame => frame.Length), width, height, 0, 0, 0, 0));
                List("LIST", "strl", () =>
                {
                    Chunk("strh", () =>
                    {
                        writer.Write("vidsMJPG"u8);
                        Numbers(0, 0, 0, 1, framesPerSecond, 0, count, 0, -1, 0, 0, width | height << 16);
                    });
                    Chunk("strf", () =>
                    {
                        Numbers(40, width, height, 1 | 24 << 16);
                        writer.Write("MJPG"u8);
                        Numbers(width * height * 3, 0, 0, 0, 0);
                    });
                });
            });

            var places = new int[count];
            var start = 0;
            List("LIST", "movi", () =>
            {
                start = (int)file.Position - 4;
                for (var i = 0; i < count; i++)
                {
                    places[i] = (int)file.Position - start;
                    Chunk("00dc", () => writer.Write(frames[i]));
                }
            });
            Chunk("idx1", () =>
            {
                for (var i = 0; i < count; i++)
                {
                    writer.Write("00dc"u8);
                    Numbers(IsKeyFrame, places[i], frames[i].Length);
                }
            });
        });
        return file.ToArray();

        void List(string id, string kind, Action content) => Chunk(id, () =>
        {
            writer.Write(System.Text.Encoding.ASCII.GetBytes(kind));
            content();
        });

        void Chunk(string id, Action content)
        {
            writer.Write(System.Text.Encoding.ASCII.GetBytes(id));
            writer.Write(0);
            var begin = file.Position;
            content();
            var length = (int)(file.Position - begin);
            file.Position = begin - 4;
            writer.Write(length);
            file.Position = begin + length;
            if (length % 2 == 1)
                writer.Write((byte)0);
        }

        void Numbers(params ReadOnlySpan<int> numbers)
        {
            foreach (var number in numbers)
                writer.Write(number);
        }
    }

    /// <summary>Flags of the file and of each frame.</summary>
    private const int HasIndex = 0x10, IsKeyFrame = 0x10;
}
