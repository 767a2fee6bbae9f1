using System.Collections.Concurrent;
using System.Reflection;
using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>The members of commands, by the names that a script uses.</summary>
internal static class Members
{
    /// <summary>The fields that name places in the story, for each kind of command.</summary>
    private static readonly ConcurrentDictionary<Type, FieldInfo[]> Targets = [];

    private static readonly string[] Content = ["descriptionID", "path", "atlasPath", "image", "maskTexture"];

    /// <summary>A command's text fields in the order of their declaration, the base class's first.</summary>
    public static IEnumerable<FieldInfo> TextsOf(Type command) => command.GetFields()
        .Where(field => field.FieldType == typeof(string) && field.DeclaringType != typeof(Command))
        .OrderBy(field => Depth(field.DeclaringType!)).ThenBy(field => field.MetadataToken);

    /// <summary>What can be set of a command, for people.</summary>
    public static string NamesOf(Type command) => string.Join(", ",
        command.GetFields().Where(field => field.DeclaringType != typeof(Command)).Select(field => field.Name));

    /// <summary>The places to which a command leads.</summary>
    public static IEnumerable<string> TargetsOf(Command command) =>
        TargetFields(command).Select(target => target.GetValue(command)).OfType<string>().Where(place => place.Length > 0);

    /// <summary>Whether a command leads to whatever comes next, because the script doesn't say where.</summary>
    public static bool IsOpen(Command command) => OpenTargets(command).Any();

    public static void LeadTo(Command command, string place) =>
        OpenTargets(command).ToList().ForEach(target => target.SetValue(command, place));

    private static IEnumerable<FieldInfo> OpenTargets(Command command) =>
        TargetFields(command).Where(target => target.GetValue(command) is null);

    private static FieldInfo[] TargetFields(Command command) => Targets.GetOrAdd(command.GetType(), type =>
        [.. new[] { "nextID", "elseID", "failID", "nextYesID", "nextNoID" }.Select(type.GetField).OfType<FieldInfo>()]);

    /// <summary>What a command brings to the stage or to the ear: descriptions and files.</summary>
    public static IEnumerable<string> ContentOf(Command command) =>
        (command is PlayCommand ? Content.Append("name") : Content).Select(name => Text(command, name)).OfType<string>();

    /// <summary>The layers that a command is about.</summary>
    public static IEnumerable<string> LayersOf(Command command) =>
        command.GetType().GetField("layers")?.GetValue(command) as List<string> ?? new[] { Text(command, "layer") }.OfType<string>();

    public static string? Text(Command command, string name) => command.GetType().GetField(name)?.GetValue(command) as string;

    /// <summary>How many seconds a command's effect takes.</summary>
    public static float Seconds(Command command) => command.GetType().GetField("time")?.GetValue(command) as float? ?? 0;

    public static void Set(Command command, string name, string value)
    {
        var type = command.GetType();
        if (type.GetField(name) is { } field && field.DeclaringType != typeof(Command))
            field.SetValue(command, Read(value, field.FieldType));
        else if (type.GetProperty(name) is { } property)
            property.SetValue(command, value);
        else if (command is SetObjectVars set)
            set.variables[name] = value;
        else
            throw new FormatException($"{type.Name} has no “{name}”{(type.GetField("condition") is null ? "" : "; a condition needs quotes")}");
    }

    /// <summary>A copy without motion. It shares the lists.</summary>
    public static Command AtOnce(Command command)
    {
        var copy = (Command)Activator.CreateInstance(command.GetType())!;
        foreach (var field in command.GetType().GetFields())
            field.SetValue(copy, field.Name == "time" ? 0f : field.GetValue(command));
        return copy;
    }

    /// <summary>Says what a command can't do without and hasn't got: it would do nothing, or lead nowhere.</summary>
    public static string? Missing(Command command) => command.GetType().GetFields()
        .FirstOrDefault(field => field.GetValue(command) is null or 0f && IsNeeded(command, field.Name))?.Name;

    private static bool IsNeeded(Command command, string name) => name switch
    {
        "objectID" => command is not AIChat,
        "nextID" => command is Jump or SetObjectClickable,
        "condition" => command is Condition,
        "text" => command is Text,
        "time" => command is Count,
        "name" => command is PlayBGM or PlayAmbient or PlaySFX or PlayVoice or Shader,
        _ => name is "descriptionID" or "targetID" or "expression" or "layers" or "layer" or "path" or "emitter" or "image" or "maskTexture"
            or "chapterId" or "profile"
    };

    private static object Read(string value, Type type) =>
        type == typeof(string) ? value
        : type == typeof(float) ? Words.Number(value)
        : type == typeof(int) ? Words.WholeNumber(value)
        : type == typeof(bool) ? Words.OneOf(["false", "true"], value) == 1
        : type.IsEnum ? Enum.GetValues(type).GetValue(Words.OneOf(Enum.GetNames(type), value))!
        : type == typeof(List<string>) ? value.Split(',').ToList()
        : throw new FormatException("a script can't say that");

    private static int Depth(Type type) => type.BaseType is { } above ? Depth(above) + 1 : 0;
}
