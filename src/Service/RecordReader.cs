using System.Linq.Expressions;
using static System.Linq.Expressions.Expression;

namespace Storvane.Service;

/// <summary>Reads values of one type. The reader of a record is compiled on first use, so decoding costs no reflection.</summary>
internal static class RecordReader<T>
{
    public static readonly Func<WireReader, T?> Read = Compile();

    private static Func<WireReader, T?> Compile()
    {
        var reader = Parameter(typeof(WireReader), "reader");
        var body = ReadSimple(reader, typeof(T)) ?? ReadRecord(reader, RecordLayout.Of(typeof(T)));
        return Lambda<Func<WireReader, T?>>(body, reader).Compile();
    }

    private static Expression? ReadSimple(Expression reader, Type type) => type switch
    {
        _ when type == typeof(int) => Call(reader, nameof(WireReader.ReadInt32), null),
        _ when type == typeof(bool) => Call(reader, nameof(WireReader.ReadBoolean), null),
        _ when type == typeof(string) => Call(reader, nameof(WireReader.ReadString), null),
        { IsEnum: true } => Convert(Call(reader, nameof(WireReader.ReadInt32), null), type),
        { IsGenericType: true } when type.GetGenericTypeDefinition() == typeof(IReadOnlyList<>) =>
            Call(reader, nameof(WireReader.ReadList), type.GetGenericArguments()),
        { IsGenericType: true } when type.GetGenericTypeDefinition() == typeof(IReadOnlyDictionary<,>) =>
            Call(reader, nameof(WireReader.ReadDictionary), [type.GetGenericArguments()[1]]),
        _ => null,
    };

    /// <summary>
    /// Members may come in any order, repeatedly (the last one wins) or not at all (null, 0 or false);
    /// what no member is waiting for is skipped.
    /// </summary>
    private static BlockExpression ReadRecord(Expression reader, RecordLayout layout)
    {
        var slots = layout.Members.Select(member => Variable(member.Property.PropertyType)).ToArray();
        var left = Variable(typeof(int), "left");
        var member = Variable(typeof(int), "member");
        var end = Label(typeof(T));

        var nextMember = Add(member, Constant(1));
        var readHeader = Call(reader, layout.IsArray ? nameof(WireReader.ReadArrayHeader) : nameof(WireReader.ReadMapHeader), null);
        Expression findMember = layout.IsArray
            ? nextMember
            : Call(reader, nameof(WireReader.ReadKey), null, Constant(layout.Members.Select(known => known.Key).ToArray()), nextMember);
        var skip = Call(reader, nameof(WireReader.Skip), null);
        Expression readMember = slots.Length == 0
            ? skip
            : Switch(typeof(void), member, skip, null, slots.Select((slot, index) => SwitchCase(
                Block(typeof(void), Assign(slot, ReadSimple(reader, slot.Type) ?? Invoke(Field(null, typeof(RecordReader<>).MakeGenericType(slot.Type), nameof(Read)), reader))),
                Constant(index))));

        return Block(
            [.. slots, left, member],
            IfThen(Call(reader, nameof(WireReader.TryReadNil), null), Return(end, Default(typeof(T)))),
            Assign(left, readHeader),
            Assign(member, Constant(-1)),
            Loop(Block(
                IfThen(Equal(left, Constant(0)), Return(end, New(layout.Constructor, slots))),
                Assign(member, findMember),
                readMember,
                PreDecrementAssign(left))),
            Label(end, Default(typeof(T))));
    }
}
