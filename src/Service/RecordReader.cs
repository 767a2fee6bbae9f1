/*
 * Builds, for each type T, a delegate that decodes a T from a WireReader. Compile first tries
 * ReadSimple, which maps known types to a single reader call, and otherwise has ReadRecord
 * generate a loop over the members in RecordLayout. Members that are records themselves go through
 * the Read field of their own RecordReader, so the delegates call one another at run time.
 */
using System.Linq.Expressions;
using static System.Linq.Expressions.Expression;

namespace Storvane.Service;

/// <summary>Reads values of one type. The reader of a record is compiled on first use, so decoding costs no reflection.</summary>
internal static class RecordReader<T>
{
    /// <summary>
    /// A static field of a generic class exists once per T, so each type is compiled once and then
    /// shared.
    /// </summary>
    public static readonly Func<WireReader, T?> Read = Compile();

    private static Func<WireReader, T?> Compile()
    {
        var reader = Parameter(typeof(WireReader), "reader");
        var body = ReadSimple(reader, typeof(T)) ?? ReadRecord(reader, RecordLayout.Of(typeof(T)));
        return Lambda<Func<WireReader, T?>>(body, reader).Compile();
    }

    /// <summary>
    /// The order of the cases matters. Type.GetTypeCode reports an enum as its underlying integer,
    /// so enums must be caught before the integer case. Their numbers aren't checked: a 7 for
    /// DramaSex is kept as it is. Null means that the type has to be read as a record.
    /// </summary>
    private static Expression? ReadSimple(Expression reader, Type type) => type switch
    {
        _ when type == typeof(int) => Call(reader, nameof(WireReader.ReadInt32), null),
        _ when type == typeof(bool) => Call(reader, nameof(WireReader.ReadBoolean), null),
        _ when type == typeof(string) => Call(reader, nameof(WireReader.ReadString), null),
        _ when type == typeof(float) => Call(reader, nameof(WireReader.ReadSingle), null),
        _ when type == typeof(double) => Call(reader, nameof(WireReader.ReadDouble), null),
        _ when type == typeof(byte[]) => Call(reader, nameof(WireReader.ReadBytes), null),
        _ when type == typeof(DateTime) => Call(reader, nameof(WireReader.ReadDateTime), null),
        { IsEnum: true } => Convert(Call(reader, nameof(WireReader.ReadInt32), null), type),
        _ when Type.GetTypeCode(type) is >= TypeCode.SByte and <= TypeCode.UInt64 =>
            Call(reader, nameof(WireReader.ReadInteger), [type]),
        { IsGenericType: true } when type.GetGenericTypeDefinition() == typeof(IReadOnlyList<>) =>
            Call(reader, nameof(WireReader.ReadList), type.GetGenericArguments()),
        { IsGenericType: true } when type.GetGenericTypeDefinition() == typeof(IReadOnlyDictionary<,>) =>
            Call(reader, nameof(WireReader.ReadDictionary), [type.GetGenericArguments()[1]]),
        _ => null,
    };

    /// <summary>
    /// Members may come in any order, repeatedly (the last one wins) or not at all (null, 0 or false);
    /// unknown ones are skipped. In code:
    /// <code>
    /// if (reader.TryReadNil()) return null;
    /// var left = reader.ReadMapHeader();
    /// var member = -1;
    /// for (; left != 0; left--)
    /// {
    ///     member = reader.ReadKey(keys, member + 1);
    ///     switch (member) { case 0: a = reader.ReadInt32(); break; ... default: reader.Skip(); break; }
    /// }
    /// return new T(a, ...);
    /// </code>
    /// </summary>
    private static BlockExpression ReadRecord(Expression reader, RecordLayout layout)
    {
        // One variable per constructor parameter, in the same order, so that they can be passed to
        // the constructor as they stand.
        var values = layout.Members.Select(member => Variable(member.Property.PropertyType)).ToArray();
        var left = Variable(typeof(int), "left");
        var member = Variable(typeof(int), "member");
        var end = Label(typeof(T));

        var header = layout switch
        {
            { IsArray: true } => nameof(WireReader.ReadArrayHeader),
            { MayBeArray: true } => nameof(WireReader.ReadMapHeaderOrSkipArray),
            _ => nameof(WireReader.ReadMapHeader),
        };
        // This is an expression, not a number: the generated code evaluates it anew in each round.
        var next = Add(member, Constant(1));
        var keys = layout.Members.Select(known => known.Key).ToArray();
        // In an array the position is the member. With two members and three elements, the index
        // runs 0, 1, 2, and 2 matches no case and is skipped; with one element, the second member
        // keeps its default.
        Expression find = layout.IsArray ? next : Call(reader, nameof(WireReader.ReadKey), null, Constant(keys), next);

        var skip = Call(reader, nameof(WireReader.Skip), null);
        // An assignment yields a value, so the void block is needed to fit the void switch.
        var cases = values.Select((value, index) =>
            SwitchCase(Block(typeof(void), Assign(value, ReadMember(reader, value.Type))), Constant(index)));
        // A record without members, such as EmptyReply, skips whatever it is sent.
        Expression readMember = values.Length == 0 ? skip : Switch(typeof(void), member, skip, null, cases);

        // The count is tested before anything is read, so an empty map or array goes straight to
        // the constructor. The loop has no other exit than that return; the default at the end
        // only gives the label its type.
        return Block(
            [.. values, left, member],
            IfThen(Call(reader, nameof(WireReader.TryReadNil), null), Return(end, Default(typeof(T)))),
            Assign(left, Call(reader, header, null)),
            Assign(member, Constant(-1)),
            Loop(Block(
                IfThen(Equal(left, Constant(0)), Return(end, New(layout.Constructor, values))),
                Assign(member, find),
                readMember,
                PreDecrementAssign(left))),
            Label(end, Default(typeof(T))));
    }

    /// <summary>
    /// The field is looked up here but read only when the generated code runs. The other record is
    /// thus compiled when it is first needed, and a record that contains itself doesn't send
    /// Compile round in circles.
    /// </summary>
    private static Expression ReadMember(Expression reader, Type type) =>
        ReadSimple(reader, type) ?? Invoke(Field(null, typeof(RecordReader<>).MakeGenericType(type), nameof(Read)), reader);
}
