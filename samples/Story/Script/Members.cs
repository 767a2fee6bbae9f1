using System.Reflection;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>Sets the members of commands by the names that a script uses.</summary>
internal static class Members
{
    /// <summary>A command's text fields in the order of their declaration, the base class's first.</summary>
    public static IEnumerable<MemberInfo> TextsOf(Type command) => command.GetFields()
        .Where(field => field.FieldType == typeof(string) && field.Name != nameof(Command.id))
        .OrderBy(field => Depth(field.DeclaringType!)).ThenBy(field => field.MetadataToken);

    public static void Set(Command command, string name, string value)
    {
        var type = command.GetType();
        if (type.GetField(name) is { } field)
            field.SetValue(command, Read(value, field.FieldType));
        else if (type.GetProperty(name) is { } property)
            property.SetValue(command, value);
        else if (command is Player.Commands.SetObjectVars set)
            set.variables[name] = value;
        else if (command is Player.Commands.Expression assign)
            assign.expression = $"{name}=\"{value}\"";
        else
            throw new FormatException($"{type.Name} has no {name}");
    }

    /// <summary>A copy that shares the lists.</summary>
    public static T Copy<T>(T command) where T : Command
    {
        var copy = (T)Activator.CreateInstance(command.GetType())!;
        foreach (var field in command.GetType().GetFields())
            field.SetValue(copy, field.GetValue(command));
        return copy;
    }

    private static object Read(string value, Type type) =>
        type == typeof(string) ? value
        : type == typeof(float) ? Words.Number(value)
        : type == typeof(int) ? (int)Words.Number(value)
        : type == typeof(bool) ? bool.Parse(value)
        : type.IsEnum ? Enum.Parse(type, value)
        : type == typeof(List<string>) ? value.Split(',').ToList()
        : throw new FormatException($"a script can't write a {type.Name}");

    private static int Depth(Type type) => type.BaseType is { } above ? Depth(above) + 1 : 0;
}
