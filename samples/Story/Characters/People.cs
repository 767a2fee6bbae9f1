using Storvane.Player;
using static Storvane.Samples.Story.Describe;

namespace Storvane.Samples.Story;

/// <summary>
/// Mira and Tomo in a scene. Both listen to the variables "expression" and "outfit" and know the motions idle, talk and wave.
/// Their feet stand in the middle of the canvas's bottom; the camera can go to the anchor "face", and a petal to Mira's "nose".
/// </summary>
internal static class People
{
    private const string Folder = "characters";
    private const float Middle = Backdrop.ScreenWidth / 2f, CloseUp = 1.45f;

    public static IReadOnlyList<Asset> Assets { get; } =
    [
        new(root => DragonBonesWriter.Write(Story.Mira.Draw(), Path.Combine(root, Folder)),
            $"{Folder}/mira.png", $"{Folder}/mira_tex.json", $"{Folder}/mira_ske.json",
            $"{Folder}/mira-cardigan.png", $"{Folder}/mira-cardigan_tex.json", $"{Folder}/mira-cardigan_ske.json"),
        new(root => SpineWriter.Write(Story.Tomo.Draw(), Path.Combine(root, Folder)),
            $"{Folder}/tomo.png", $"{Folder}/tomo.atlas", $"{Folder}/tomo.json")
    ];

    /// <summary>A DragonBones character: slots show her moods, another skin is the other outfit.</summary>
    public static NodeDescription Mira(string layer)
    {
        DragonbonesSkinNode.Description Wear(string outfit, string file) =>
            new() { id = $"mira in {outfit}", dragonbonesID = "mira's body", path = $"{Folder}/{file}_ske.json" };

        return Standing("mira",
            new DragonbonesNode.Description
            {
                id = "mira's body", path = $"{Folder}/mira_ske.json", layer = layer, animation = "idle",
                interactions =
                [
                    // She doesn't mind a pat on the head, and the scarf is there to be pulled.
                    new() { bone = "head", limitR = 7, weight = 0.25f, interactArea = new() { y = 190, w = 260, h = 180 } },
                    new()
                    {
                        bone = "scarfMiddle", limitX = 36, limitY = 22, limitR = 14, weight = 2,
                        interactArea = new() { y = -90, w = 130, h = 260 }
                    }
                ]
            },
            Variants("outfit", ("uniform", Wear("uniform", "mira")), ("cardigan", Wear("cardigan", "mira-cardigan"))),
            Variants("cap",
                ("off", new DragonbonesTagsNode.Description { id = "mira's cap", dragonbonesID = "mira's body", tags = "cap:none" })),
            new DragonbonesVariantsNode.Description
            {
                id = "mira's moods",
                dragonbonesID = "mira's body",
                slots = Face.MoodSlots.ToDictionary(slot => slot, _ => MoodDisplays())
            },
            new AnchorNode.Description { id = "face", layer = layer, x = 12, y = 1224, scale = CloseUp },
            new DragonbonesAnchorNode.Description { id = "nose", dragonbonesID = "mira's body", bone = "face" });
    }

    /// <summary>A Spine character: moods play on a track of their own over what the body does.</summary>
    public static NodeDescription Tomo(string layer)
    {
        (string, NodeDescription) Wear(string outfit) =>
            (outfit, new SpineSkinNode.Description { id = $"tomo in {outfit}", spineID = "tomo's body", skin = outfit });
        (string, NodeDescription) Feel(string mood) =>
            (mood, new AnimationNode.Description { id = $"tomo {mood}", targetID = "tomo's body", animation = mood, track = 1 });

        return Standing("tomo",
            new SpineNode.Description
            {
                id = "tomo's body", path = $"{Folder}/tomo.json", atlasPath = $"{Folder}/tomo.atlas",
                layer = layer, skin = "workshop", animation = "idle"
            },
            Variants("outfit", Wear("workshop"), Wear("festival")),
            Variants("expression", [.. Face.Moods.Select(Feel)]),
            new AnchorNode.Description { id = "face", layer = layer, x = -10, y = 1216, scale = CloseUp });
    }

    private static TransformNode.Description Standing(string id, params NodeDescription[] parts)
    {
        var group = Group(id, parts);
        group.x = Middle;
        return group;
    }

    /// <summary>Each mood by its name; the neutral one for whatever else the variable says.</summary>
    private static Dictionary<string, DragonbonesVariantsNode.Conditions?>? MoodDisplays()
    {
        var displays = Face.Moods.Where(mood => mood != "neutral").ToDictionary(mood => mood,
            mood => (DragonbonesVariantsNode.Conditions?)new() { conditions = [new() { name = "expression", values = [mood] }] });
        displays["neutral"] = new();
        return displays;
    }
}
