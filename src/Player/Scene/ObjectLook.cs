using System.Text.Json;
using System.Text.Json.Serialization;
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>
/// What can't be told from a step's script about an object that it places: how the steps before have left its characters. The story goes
/// on from this in any case, whether the reader has just been there, jumps back or resumes.
/// </summary>
public sealed class ObjectLook
{
    /// <summary>The description to which the characters belong.</summary>
    public string? Description { get; set; }

    /// <summary>By the ids of their nodes.</summary>
    public Dictionary<string, CharacterLook> Characters { get; set; } = [];

    /// <summary>Writes and reads one, because that takes longer than a frame the first time.</summary>
    public static void Rehearse()
    {
        var character = new CharacterLook { Motions = [new Motion("", 0, 0, 0, 0, false)] };
        var looks = new Dictionary<string, ObjectLook> { [""] = new() { Characters = { [""] = character } } };
        Read(JsonSerializer.Serialize(looks, LookFormat.Default.DictionaryStringObjectLook));
    }

    /// <summary>Whether characters look the same, wherever their motions have got to: they run on while a step is loaded.</summary>
    public static bool AreEqual(CharacterLook a, CharacterLook b) => WriteUntimed(a) == WriteUntimed(b);

    /// <summary>Asks for what the characters wear of others.</summary>
    public void Preload(IPreloader preloader)
    {
        foreach (var paths in Characters.Values.SelectMany(character => character?.Borrowed ?? []).OfType<string[]>())
            preloader.Register<DragonbonesLoader>(paths);
    }

    /// <summary>All objects of a scene with characters, in one line; nothing when there are none.</summary>
    public static string? Write(IReadOnlyDictionary<string, SceneObject> objects)
    {
        var looks = new Dictionary<string, ObjectLook>();
        foreach (var (id, placed) in objects)
        {
            if (placed.Look is { } look)
                looks.Add(id, look);
        }
        return looks.Count == 0 ? null : JsonSerializer.Serialize(looks, LookFormat.Default.DictionaryStringObjectLook);
    }

    public static Dictionary<string, ObjectLook> Read(string? text)
    {
        try
        {
            return string.IsNullOrEmpty(text) ? [] : JsonSerializer.Deserialize(text, LookFormat.Default.DictionaryStringObjectLook) ?? [];
        }
        catch (JsonException damage)
        {
            Log.Warn($"The characters look as at first, because the save is damaged: {damage.Message}");
            return [];
        }
    }

    private static string WriteUntimed(CharacterLook look)
    {
        var motions = look.Motions.Select(motion => motion is { Speed: not 0, Stopped: false } ? motion with { Time = 0 } : motion);
        return JsonSerializer.Serialize(look with { Motions = [.. motions] }, LookFormat.Default.CharacterLook);
    }
}

[JsonSourceGenerationOptions(DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault, RespectNullableAnnotations = true)]
[JsonSerializable(typeof(Dictionary<string, ObjectLook>))]
[JsonSerializable(typeof(Dictionary<string, string>))]
internal sealed partial class LookFormat : JsonSerializerContext;
