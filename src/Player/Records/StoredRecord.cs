/*
 * Reaches the members of records through compiled expressions. Of finds or builds the StoredRecord
 * of a type; ObjectWriter then gets the values of its Members in order, while ObjectReader calls
 * Create and sets the members it has matched by name. The Slot of a member says which values may
 * be set.
 */
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Storvane.Player;

/// <summary>Creates records of a type and reaches their members. Reflection is slow, so each type is examined only once.</summary>
internal sealed class StoredRecord
{
    private static readonly ConcurrentDictionary<Type, StoredRecord> Known = [];

    private StoredRecord(Type type)
    {
        // Runs the record's own initialisers, so a member the file lacks keeps its default, such
        // as the influence of 1 in LayerDescription.
        Create = Expression.Lambda<Func<object>>(Expression.New(type)).Compile();

        // Written in this order: fields, then properties, each sorted by name.
        const BindingFlags own = BindingFlags.Public | BindingFlags.Instance;
        var nullability = new NullabilityInfoContext();
        // Inherited members are sorted in with the class's own. For Choice, condition, label and
        // nextID come in that order, and purchaseID and text follow as properties.
        Members =
        [
            .. type.GetFields(own).Where(field => !field.IsInitOnly).OrderBy(field => field.Name, StringComparer.Ordinal)
                .Select(field => new StoredMember(field, Slot.For(nullability.Create(field)))),
            .. type.GetProperties(own).Where(property => property.GetMethod?.IsPublic == true && property.SetMethod?.IsPublic == true)
                .OrderBy(property => property.Name, StringComparer.Ordinal)
                .Select(property => new StoredMember(property, Slot.For(nullability.Create(property)))),
        ];
    }

    public Func<object> Create { get; }

    public StoredMember[] Members { get; }

    /// <summary>
    /// Two threads asking at once may both build a record, but they get the same one back.
    /// </summary>
    public static StoredRecord Of(Type type) => Known.GetOrAdd(type, static type => new StoredRecord(type));
}

/// <summary>A field or property of a record.</summary>
internal sealed class StoredMember(MemberInfo member, Slot slot)
{
    private Func<object, object?>? _get;
    private Action<object, object?>? _set;

    public string Name => member.Name;

    public Slot Slot => slot;

    public object? Get(object record)
    {
        _get ??= CompileGet();
        return _get(record);
    }

    public void Set(object record, object? value)
    {
        // The value must have passed Slot.Takes: the compiled cast unboxes only the exact type, so
        // a boxed float throws for an int member.
        _set ??= CompileSet();
        _set(record, value);
    }

    private Func<object, object?> CompileGet()
    {
        var record = Expression.Parameter(typeof(object));
        return Expression.Lambda<Func<object, object?>>(Expression.Convert(Access(record), typeof(object)), record).Compile();
    }

    private Action<object, object?> CompileSet()
    {
        var record = Expression.Parameter(typeof(object));
        var value = Expression.Parameter(typeof(object));
        var assign = Expression.Assign(Access(record), Expression.Convert(value, slot.Type));
        return Expression.Lambda<Action<object, object?>>(assign, record, value).Compile();
    }

    /// <summary>
    /// Casts to the declaring type, so one way of access serves inherited members as well.
    /// </summary>
    private MemberExpression Access(Expression record) =>
        Expression.MakeMemberAccess(Expression.Convert(record, member.DeclaringType!), member);
}
