/*
 * Maps stored class names to types and back. ObjectReader asks Find for the type of a name;
 * ObjectWriter asks NameOf for the name of a type and throws when there is none. The static
 * constructor fills both maps before the first use, and records added from elsewhere must be in
 * place before files that hold them are read or written. A record may have several names but is
 * written under its first, so the order of the Add calls matters.
 */
using Storvane.Player.Commands;

namespace Storvane.Player;

/// <summary>
/// The records that stored files may hold, under the names that the files use for them. Nothing else is ever made from a file.
/// Names are a namespace, a point and the class, with "+" before a nested class; they stay as they are when the code moves on.
/// </summary>
public static class StorableRecords
{
    private static readonly Dictionary<string, Type> Types = [];
    /// <summary>
    /// Holds just the first name given to a record, the one written to files.
    /// </summary>
    private static readonly Dictionary<Type, string> Names = [];

    static StorableRecords()
    {
        Add("Storvane.Player", typeof(Command), typeof(MetaCommand), typeof(Chapter));
        // Named in full, since OwnName would leave out the Chapter+ of the stored name.
        Add<CommandState>("Storvane.Player.Chapter+CommandState");

        Add("Storvane.Player.Commands", typeof(Jump), typeof(Expression), typeof(Condition), typeof(Commands.Content));
        Add("Storvane.Player.Commands.UI",
            typeof(Text), typeof(HideText), typeof(WaitInput), typeof(Choice), typeof(PremiumChoice), typeof(Popup), typeof(PopupYesNo),
            typeof(Banner), typeof(ChapterEnd), typeof(JumpToChapter), typeof(EpisodeEnd), typeof(TextArrow), typeof(AIChat),
            typeof(AIYesNoChat));
        // OwnName would give TextArrow+Pair here, so the stored name is spelt out.
        Add<TextArrow.Pair>("Storvane.Player.Commands.UI.TextArrow+kvp");
        Add("Storvane.Player.Commands.SceneTransition",
            typeof(TransitionCommand), typeof(Fade), typeof(Blend), typeof(Mask), typeof(PageCurl), typeof(WaterDrop), typeof(Zoom),
            typeof(Shader));
        Add("Storvane.Player.Commands.Scene2D",
            typeof(AddObject), typeof(RemoveObject), typeof(MoveObject), typeof(MoveObjectXY), typeof(MoveObjectID), typeof(FollowObject),
            typeof(AnimateObject), typeof(SetObjectVars), typeof(SetObjectColor), typeof(FlipObject), typeof(PushObjectFront),
            typeof(ObjectTransition), typeof(SetObjectClickable), typeof(MoveCamera), typeof(MoveCameraXY), typeof(MoveCameraID),
            typeof(MoveCameraIDS), typeof(CameraFollow), typeof(ShakeCamera), typeof(CameraColor), typeof(Particles), typeof(Video));
        Add("Storvane.Player.Commands.QTE", typeof(Count), typeof(Rythm), typeof(Rythm.Color));
        Add("Storvane.Player.Commands.Experimental", typeof(TextBoxLeftMargin));
        Add("Storvane.Player.Commands.Audio",
            typeof(PlayCommand), typeof(PlayBGM), typeof(StopBGM), typeof(PlayAmbient), typeof(StopAmbient), typeof(PlaySFX),
            typeof(StopAllSFX), typeof(PlayVoice), typeof(StopAllVoices));

        // These must be added before the names below: DramaData is written as
        // Storvane.Player.Drama.DramaData, while Storvane.Player.Ardyle.Drama is only read.
        Add("Storvane.Player.Drama", typeof(DramaData), typeof(DramaData.Episode), typeof(DramaData.Chapter), typeof(Scene2DData));
        Add<DramaData>("Storvane.Player.Ardyle.Drama");
        Add<DramaData.Episode>("Storvane.Player.Ardyle.Drama+Episode");
        Add<DramaData.Chapter>("Storvane.Player.Ardyle.Drama+Chapter");
        Add<Scene2DData>("Storvane.Player.Ardyle.Scene2DData");
        Add<LayerDescription>("Storvane.Player.Scene2D+LayerDescription");
        Add<EmptyDescription>("Storvane.Player.Scene2D+EmptyDescription");

        // Many of these classes are called Description, so the enclosing class keeps their names
        // apart, as in Storvane.Player.Scene2DNodes.ImageNode+Description.
        Add("Storvane.Player.Scene2DNodes",
            typeof(TransformNode.Description), typeof(AnchorNode.Description), typeof(ImageNode.Description),
            typeof(ImageScrollNode.Description), typeof(SequenceNode.Description), typeof(SequenceNode.Frame),
            typeof(TextNode.Description), typeof(VariantsNode.Description), typeof(ParticlesNode.Description),
            typeof(VideoNode.Description), typeof(DragonbonesNode.Description), typeof(DragonbonesNode.Description.Interaction),
            typeof(DragonbonesNode.Description.Interaction.Area), typeof(DragonbonesAnchorNode.Description),
            typeof(DragonbonesSkinNode.Description), typeof(DragonbonesVariantsNode.Description),
            typeof(DragonbonesVariantsNode.Conditions), typeof(DragonbonesVariantsNode.Condition), typeof(SpineNode.Description),
            typeof(SpineSkinNode.Description), typeof(AnimationNode.Description));
        Add("Storvane.Player.Scene2DNodes.Legacy",
            typeof(DragonbonesTagsNode.Description), typeof(BreathNode.Description), typeof(CameraAlphaNode.Description));
    }

    /// <summary>Adds records whose stored names are their own, after the given namespace.</summary>
    public static void Add(string prefix, params Type[] records)
    {
        // A record that is read or written needs a constructor without parameters, because
        // StoredRecord compiles a call to it. The generic Add has the compiler check this; here
        // the caller must see to it.
        foreach (var record in records)
            Name($"{prefix}.{OwnName(record)}", record);
    }

    /// <summary>
    /// Adds a record under a name of its own. Further names of the same record are older ones: read, but no longer written.
    /// </summary>
    public static void Add<T>(string name) where T : new() => Name(name, typeof(T));

    /// <summary>
    /// Names are matched exactly, case included. Null sends the reader to its fallback, if it has
    /// one.
    /// </summary>
    internal static Type? Find(string name) => Types.GetValueOrDefault(name);

    /// <summary>
    /// Looks for the exact type: a subclass needs an entry of its own even if its base has one.
    /// </summary>
    internal static string? NameOf(Type record) => Names.GetValueOrDefault(record);

    private static void Name(string name, Type record)
    {
        // A name given twice throws, even for the same record. In the static constructor that
        // would make the whole class unusable.
        Types.Add(name, record);
        Names.TryAdd(record, name);
    }

    /// <summary>
    /// Names the enclosing class first: for Rythm.Color it gets Rythm, then appends +Color.
    /// </summary>
    private static string OwnName(Type record) =>
        record.DeclaringType is null ? record.Name : $"{OwnName(record.DeclaringType)}+{record.Name}";
}
