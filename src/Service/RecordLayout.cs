/*
 * Finds out by reflection how a record type maps to wire data. Of is the way in and caches one
 * layout per type, which RecordReader then turns into compiled code.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Text;
using System.Text.Json;

namespace Storvane.Service;

/// <summary>How a record type is written on the wire. Derived once from its constructor.</summary>
internal sealed class RecordLayout
{
    private static readonly ConcurrentDictionary<Type, RecordLayout> Known = new();

    private RecordLayout(Type type)
    {
        // Throws unless there is exactly one public constructor; a record's copy constructor isn't
        // public and doesn't count.
        Constructor = type.GetConstructors().Single();
        IsArray = type.IsDefined(typeof(WireArrayAttribute));
        MayBeArray = type.IsDefined(typeof(WireMapOrArrayAttribute));
        // Keeps the constructor's order, which RecordReader relies on for arguments and array
        // positions. Properties declared outside the constructor are left out.
        Members = [.. Constructor.GetParameters().Select(parameter => new Member(KeyOf(parameter), type.GetProperty(parameter.Name!)!))];
    }

    public ConstructorInfo Constructor { get; }

    public bool IsArray { get; }

    public bool MayBeArray { get; }

    public Member[] Members { get; }

    public static RecordLayout Of(Type type) => Known.GetOrAdd(type, static type => new RecordLayout(type));

    /// <summary>
    /// An explicit WireKey wins; otherwise DramaId becomes drama_id.
    /// </summary>
    private static byte[] KeyOf(ParameterInfo parameter) => Encoding.UTF8.GetBytes(
        parameter.GetCustomAttribute<WireKeyAttribute>()?.Key ?? JsonNamingPolicy.SnakeCaseLower.ConvertName(parameter.Name!));

    public sealed record Member(byte[] Key, PropertyInfo Property);
}
