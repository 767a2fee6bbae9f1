using System.Collections;
using System.Reflection;

namespace Storvane.Player;

/// <summary>Compares descriptions by their types and all their fields, at every level; lists and maps in their order.</summary>
internal static class DescriptionEquality
{
    public static bool AreEqual(object? a, object? b)
    {
        if (a is null || b is null || a.GetType() != b.GetType())
            return a is null && b is null;
        return (a, b) switch
        {
            (string or ValueType, _) => a.Equals(b),
            (IDictionary from, IDictionary to) => AllEqual(from.Keys, to.Keys) && AllEqual(from.Values, to.Values),
            (IEnumerable from, IEnumerable to) => AllEqual(from, to),
            _ => a.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance)
                .All(field => AreEqual(field.GetValue(a), field.GetValue(b))),
        };
    }

    private static bool AllEqual(IEnumerable a, IEnumerable b)
    {
        var (from, to) = (a.Cast<object?>().ToList(), b.Cast<object?>().ToList());
        return from.Count == to.Count && from.Zip(to).All(pair => AreEqual(pair.First, pair.Second));
    }
}
