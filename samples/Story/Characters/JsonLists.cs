using System.Text.Json;
using System.Text.Json.Nodes;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>What both formats have in common. Numbers are rounded to what a pixel needs, to keep files small.</summary>
internal static class JsonLists
{
    public static void Save(string path, JsonObject content) => SafeFile.Write(path, JsonSerializer.SerializeToUtf8Bytes(content));

    public static JsonArray List<T>(IEnumerable<T> items, Func<T, JsonNode> write) => new([.. items.Select(write)]);

    public static JsonArray Numbers(IEnumerable<SKPoint> points, int digits = 2) =>
        List(points.SelectMany(point => new[] { point.X, point.Y }), number => MathF.Round(number, digits));

    /// <summary>Where the points of a net lie in the picture, as shares.</summary>
    public static JsonArray Uvs(PartPicture picture) => Numbers(picture.Net!.Points.Select(point =>
        new SKPoint((point.X - picture.Cut.Left) / picture.Cut.Width, (point.Y - picture.Cut.Top) / picture.Cut.Height)), 5);

    public static JsonArray Triangles(PartPicture picture) => List(picture.Triangles, index => index);

    public static string Region(Part part) => part.Outfit is null ? $"{part.Slot}/{part.Name}" : $"{part.Outfit}/{part.Slot}/{part.Name}";

    /// <summary>The middle of a picture in the drawing.</summary>
    public static SKPoint Middle(PartPicture picture) =>
        new((picture.Cut.Left + picture.Cut.Right) / 2f, (picture.Cut.Top + picture.Cut.Bottom) / 2f);
}
