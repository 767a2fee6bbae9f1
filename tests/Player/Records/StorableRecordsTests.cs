using Xunit;

namespace Storvane.Player.Tests;

public class StorableRecordsTests
{
    /// <summary>
    /// A command or a kind of node that is missing in the table, or has a member that can't be stored, would be lost from stories.
    /// </summary>
    [Fact]
    public void EveryCommandAndEveryDescriptionCanBeStored()
    {
        var kinds = typeof(Command).Assembly.GetTypes().Where(type => !type.IsAbstract && type != typeof(UnknownCommand)
            && (type.IsAssignableTo(typeof(Command)) || type.IsAssignableTo(typeof(NodeDescription))));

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

    /// <summary>
    /// Files hold the names of records, of their members and of choices, or the number of a choice. Renaming one in the code, or changing
    /// the order of choices, would lose it from every story and save there is; the list may only grow.
    /// </summary>
    [Fact]
    public void NamesInFilesStayAsTheyAre()
    {
        var records = typeof(Command).Assembly.GetTypes().Where(type => StorableRecords.NameOf(type) != null).ToArray();
        var choices = records.SelectMany(type => StoredRecord.Of(type).Members)
            .Select(member => member.Slot.Type).Where(type => type.IsEnum).Distinct();
        var names = records.Select(type => Line(StorableRecords.NameOf(type)!, StoredRecord.Of(type).Members.Select(member => member.Name)))
            .Concat(choices.Select(type => Line(type.Name, Enum.GetNames(type))))
            .ToHashSet();

        using var list = new StreamReader(typeof(StorableRecordsTests).Assembly.GetManifestResourceStream("names-in-files.txt")!);
        var known = list.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries);
        var lost = known.Except(names).Select(line => $"lost: {line}");
        var added = names.Except(known).Select(line => $"add to tests/Player/Records/names-in-files.txt: {line}");
        var changes = string.Join('\n', lost.Concat(added));
        Assert.True(changes == "", changes);

        static string Line(string name, IEnumerable<string> members) => $"{name}: {string.Join(' ', members)}".TrimEnd();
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
