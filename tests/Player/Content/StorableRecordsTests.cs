using Storvane.Player;
using Xunit;

namespace Storvane.Tests.Player;

public class StorableRecordsTests
{
    /// <summary>A command or a kind of node that is missing in the table, or has a member that can't be stored, would be lost from stories.</summary>
    [Fact]
    public void Every_command_and_every_description_can_be_stored()
    {
        var kinds = typeof(Command).Assembly.GetTypes().Where(type =>
            !type.IsAbstract && type != typeof(UnknownCommand) && (type.IsAssignableTo(typeof(Command)) || type.IsAssignableTo(typeof(NodeDescription))));

        Assert.All(kinds, kind =>
        {
            var record = StoredRecord.Of(kind).Create();
            foreach (var member in StoredRecord.Of(kind).Members)
                if (Sample(member.Slot.Type) is { } value)
                    member.Set(record, value);

            var errors = new List<string>();
            var copy = BinarySerializer.Deserialize<object>(BinarySerializer.Serialize(record), errors.Add);

            Assert.Empty(errors);
            Assert.IsType(kind, copy);
            Assert.Equivalent(record, copy, strict: true);
        });
    }

    private static object? Sample(Type type) =>
        type == typeof(string) ? "some text"
        : type == typeof(int) ? 3
        : type == typeof(float) ? 1.5f
        : type == typeof(bool) ? true
        : type.IsEnum ? Enum.ToObject(type, 2)
        : type == typeof(List<string>) ? new List<string> { "a", "b" }
        : type == typeof(Dictionary<string, string>) ? new Dictionary<string, string> { ["a"] = "b" }
        : null;
}
