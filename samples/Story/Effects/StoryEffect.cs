using System.Text.Json;
using System.Text.Json.Serialization;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>A particle effect of the story: emitters, of which the first one bears the effect's name, and the pictures they use.</summary>
internal sealed record StoryEffect(string Name, AtlasPage Page, params BundleData.Emitter[] Emitters)
{
    private static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        WriteIndented = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
    };

    /// <summary>Writes "rain.json", "rain.atlas.json" and "rain.png", and the same for "petals", "embers" and "burst".</summary>
    public static void WriteAll(string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var effect in new[] { Rain.Create(), Petals.Create(), Embers.Create(), Burst.Create() })
        {
            using var page = effect.Page;
            var path = Path.Combine(folder, effect.Name);
            effect.Emitters[0].name = effect.Name;
            File.WriteAllText(path + ".json", JsonSerializer.Serialize(new BundleData { emitters = effect.Emitters }, Options));
            File.WriteAllText(path + ".atlas.json", JsonSerializer.Serialize(page.Describe(effect.Name + ".png"), Options));
            File.WriteAllBytes(path + ".png", page.Encode());
        }
    }
}
