using System.Collections;
using System.Linq.Expressions;
using System.Reflection;

namespace Storvane.Player;

/// <summary>
/// A place for a stored value: a member of a record, or an element of a container. It only takes what its declaration allows.
/// </summary>
internal sealed class Slot
{
    private readonly bool _takesNull;

    private Slot(Type type, bool takesNull, params Slot[] elements)
    {
        Type = type;
        _takesNull = takesNull;

        if (type.IsValueType)
            Empty = Activator.CreateInstance(type);
        else if (type.IsArray)
        {
            Item = elements[0];
            var size = Expression.Parameter(typeof(int));
            NewList = Expression.Lambda<Func<int, IList>>(Expression.NewArrayBounds(Item.Type, size), size).Compile();
        }
        else if (IsGeneric(type, typeof(List<>)))
        {
            Item = elements[0];
            var size = Expression.Parameter(typeof(int));
            var constructor = type.GetConstructor([typeof(int)])!;
            NewList = Expression.Lambda<Func<int, IList>>(Expression.New(constructor, size), size).Compile();
        }
        else if (IsGeneric(type, typeof(Dictionary<,>)))
        {
            (Key, Item) = (elements[0], elements[1]);
            NewDictionary = Expression.Lambda<Func<IDictionary>>(Expression.New(type)).Compile();
        }
    }

    public Type Type { get; }

    /// <summary>Of a dictionary.</summary>
    public Slot? Key { get; }

    /// <summary>The elements of an array or a list, the values of a dictionary.</summary>
    public Slot? Item { get; }

    /// <summary>What takes the place of a refused value.</summary>
    public object? Empty { get; }

    public Func<int, IList>? NewList { get; }

    public Func<IDictionary>? NewDictionary { get; }

    /// <summary>The place for a whole file's value.</summary>
    public static Slot For(Type type) =>
        new(type, false, type.IsArray ? [For(type.GetElementType()!)] : Array.ConvertAll(type.GetGenericArguments(), For));

    public static Slot For(NullabilityInfo declared) =>
        new(declared.Type, declared.WriteState == NullabilityState.Nullable,
            declared.ElementType is not null ? [For(declared.ElementType)] : Array.ConvertAll(declared.GenericTypeArguments, For));

    public bool Takes(object? value) => value is null ? _takesNull : Type.IsInstanceOfType(value);

    private static bool IsGeneric(Type type, Type definition) => type.IsGenericType && type.GetGenericTypeDefinition() == definition;
}
