namespace Storvane.Tests;

/// <summary>Damages files as faulty disks, cut downloads and bad intentions do.</summary>
internal static class Damage
{
    private const int LargestFile = 1_000_000;

    /// <summary>Counts and sizes that readers trip over, in files where each takes 4 bytes.</summary>
    private static readonly int[] Numbers = [0, -1, 1, 0xFFFF, 1_000_000, 1_000_000_000, int.MaxValue, int.MinValue];

    /// <summary>The same in text, and what else may stand where a number did.</summary>
    private static readonly string[] Words = ["0", "-1", "99999", "1000000000", "1e38", "0.0001", "null", "\"\"", "[]", "{}"];

    /// <summary>A copy with one to five faults.</summary>
    public static byte[] Copy(byte[] whole, Random random)
    {
        var file = whole;
        for (var faults = random.Next(1, 6); faults > 0 && file.Length > 0; faults--)
        {
            // Headers are short, and most depends on them.
            var at = random.Next(random.Next(2) == 0 ? Math.Min(file.Length, 64) : file.Length);
            file = random.Next(10) switch
            {
                0 => file[..at],
                1 => Repeat(file, at, Math.Min(random.Next(1, 32), file.Length - at), 1 << random.Next(18)),
                2 => Replace(file, at, 4, Number(random)),
                3 or 4 => ReplaceDigits(file, at, Words[random.Next(Words.Length)]),
                _ => Replace(file, at, 1, [(byte)(random.Next(3) switch { 0 => 0xFF, 1 => 0, _ => random.Next(256) })]),
            };
        }
        return file;
    }

    private static byte[] Number(Random random)
    {
        var number = BitConverter.GetBytes(Numbers[random.Next(Numbers.Length)]);
        if (random.Next(2) == 0)
            Array.Reverse(number);
        return number;
    }

    /// <summary>The next number of a text; a file without any is cut there.</summary>
    private static byte[] ReplaceDigits(byte[] file, int at, string word)
    {
        while (at < file.Length && !char.IsAsciiDigit((char)file[at]))
            at++;
        var end = at;
        while (end < file.Length && char.IsAsciiDigit((char)file[end]))
            end++;
        return Replace(file, at, end - at, [.. word.Select(letter => (byte)letter)]);
    }

    private static byte[] Repeat(byte[] file, int at, int length, int times)
    {
        var part = file[at..(at + length)];
        times = Math.Min(times, Math.Max(0, LargestFile - file.Length) / length);
        return Replace(file, at, 0, [.. Enumerable.Repeat(part, times).SelectMany(bytes => bytes)]);
    }

    private static byte[] Replace(byte[] file, int at, int length, byte[] part) =>
        [.. file[..at], .. part, .. file[Math.Min(at + length, file.Length)..]];
}
