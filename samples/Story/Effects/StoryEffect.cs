using System.Text.Json;
using System.Text.Json.Serialization;
using Storvane.Host;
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

    public static IReadOnlyList<Asset> Assets { get; } =
        [Named("rain", Rain.Create), Named("petals", Petals.Create), Named("embers", Embers.Create), Named("burst", Burst.Create)];

    private static Asset Named(string name, Func<StoryEffect> create) =>
        new(root => create().Write(root, $"effects/{name}"), $"effects/{name}.json", $"effects/{name}.atlas.json", $"effects/{name}.png");

    private void Write(string root, string path)
    {
        using var page = Page;
        Emitters[0].name = Name;
        void Save(string ending, byte[] content) => SafeFile.Write(Path.Combine(root, path + ending), content);
        Save(".json", JsonSerializer.SerializeToUtf8Bytes(new BundleData { emitters = Emitters }, Options));
        Save(".atlas.json", JsonSerializer.SerializeToUtf8Bytes(page.Describe(Name + ".png"), Options));
        Save(".png", page.Encode());
    }
}
