/*
 * Reads atlas text line by line into pages and the regions on them. A page is a name and its
 * fields, followed by regions of the same form until an empty line. Fields takes the "key: value"
 * lines and moves the line index on, so the next line without a colon is the next name. Older and
 * newer field names lead to the same numbers.
 */
using System.Globalization;

namespace Storvane.Skeletal;

/// <summary>Reads the atlas text that comes with Spine skeletons, in its newer and its older form.</summary>
public static class SpineAtlasReader
{
    /// <exception cref="InvalidDataException">The atlas is damaged.</exception>
    public static Atlas Read(string text) => Json.Guarded("atlas", () =>
    {
        var pages = new List<AtlasPage>();
        var regions = new List<(string, AtlasRegion)>();
        var lines = text.Split('\n', StringSplitOptions.TrimEntries);
        for (var at = 0; at < lines.Length;)
        {
            if (lines[at].Length == 0)
            {
                at++;
                continue;
            }
            // Arguments are evaluated from left to right, so the index is already past the name
            // when Fields starts.
            var page = ReadPage(lines[at++], Fields(lines, ref at));
            pages.Add(page);
            while (at < lines.Length && lines[at].Length > 0)
                regions.Add((lines[at++], ReadRegion(page, Fields(lines, ref at))));
        }
        return new Atlas(pages, regions);
    });

    private static AtlasPage ReadPage(string name, Dictionary<string, string> fields)
    {
        var size = Numbers(fields, "size", 2) ?? throw new InvalidDataException($"the page '{name}' has no size");
        return new AtlasPage(name, size[0], size[1], fields.GetValueOrDefault("pma") == "true");
    }

    private static AtlasRegion ReadRegion(AtlasPage page, Dictionary<string, string> fields)
    {
        // x, y, width and height. Without "bounds" they come from two pairs, where a missing "xy"
        // is 0, 0 but a missing "size" throws.
        var bounds = Numbers(fields, "bounds", 4)
            ?? [.. Numbers(fields, "xy", 2) ?? [0, 0], .. Numbers(fields, "size", 2)
                ?? throw new InvalidDataException("a region has no size")];
        var (width, height) = (bounds[2], bounds[3]);
        // Left, bottom, full width and full height; by default nothing is cut away. With full
        // height 100, height 60 and bottom 10, the top passed on below is 100 − 60 − 10 = 30.
        var trim = Numbers(fields, "offsets", 4)
            ?? [.. Numbers(fields, "offset", 2) ?? [0, 0], .. Numbers(fields, "orig", 2) ?? [width, height]];
        var turn = fields.GetValueOrDefault("rotate") switch
        {
            null or "false" => 0,
            "true" => 90,
            var degrees => int.Parse(degrees, CultureInfo.InvariantCulture)
        };
        // Files tell what was cut away at the bottom; pages count from the top.
        return new AtlasRegion(page, bounds[0], bounds[1], width, height, trim[0], trim[3] - height - trim[1], trim[2], trim[3], turn);
    }

    /// <summary>
    /// A repeated key keeps its last value.
    /// </summary>
    private static Dictionary<string, string> Fields(string[] lines, ref int at)
    {
        var fields = new Dictionary<string, string>();
        for (; at < lines.Length && lines[at].IndexOf(':') is > 0 and var colon; at++)
            fields[lines[at][..colon].TrimEnd()] = lines[at][(colon + 1)..].TrimStart();
        return fields;
    }

    /// <summary>
    /// Null only for a missing field, so that callers can fall back; too few numbers throw, and
    /// surplus ones are kept.
    /// </summary>
    private static float[]? Numbers(Dictionary<string, string> fields, string name, int count)
    {
        if (!fields.TryGetValue(name, out var text))
            return null;
        var numbers = Array.ConvertAll(text.Split(','), number => float.Parse(number, CultureInfo.InvariantCulture));
        return numbers.Length >= count ? numbers : throw new InvalidDataException($"'{name}' needs {count} numbers");
    }
}
