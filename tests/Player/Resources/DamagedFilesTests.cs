/*
 * Saves or takes a whole file, damages copies of it and feeds them to the loaders of chapters,
 * pictures, sounds and local records. ReadDamaged puts each copy under the name "file" in the
 * provider that the constructor made current, so the loaders find it there. It counts answers as
 * soon as a load returns, so each load must call done before returning.
 */
using System.Reflection;
using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

/// <summary>Loads randomly damaged files. Each load must answer exactly once, with or without a result, and use little memory.</summary>
public sealed class DamagedFilesTests : IDisposable
{
    private const int Rounds = 300;
    private const long MostMemory = 100 << 20;

    private readonly MemoryProvider _provider = new();
    /// <summary>
    /// The fixed seed repeats the same damage in each run, as long as the order of the draws stays
    /// the same.
    /// </summary>
    private readonly Random _random = new(1);
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    public DamagedFilesTests() => ResourceProvider.Current = _provider;

    public void Dispose()
    {
        // Current is static and would outlive this test, so it is reset here.
        ResourceProvider.Current = null;
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Chapters()
    {
        Command[] commands = [new Text { text = "a" }, new Rythm { frames = ["a", "b"] }, new SetObjectVars()];
        var chapter = new Chapter { states = [new CommandState { commands = commands }] };
        foreach (var compression in Enum.GetValues<CompressionKind>())
            ReadDamaged(BinarySerializer.Serialize(chapter, compression), done => StoryDataLoader.LoadChapter("file", _ => done()));
    }

    [Fact]
    public void Pictures()
    {
        foreach (var file in PictureFiles.All.Values)
            ReadDamaged(file, done => TextureLoader.Load("file", texture =>
            {
                // A damaged picture may give no texture, and that still counts as an answer.
                texture?.Dispose();
                done();
            }));
    }

    [Theory]
    [InlineData("tone.ogg")]
    [InlineData("tone.mp3")]
    [InlineData("tone.aiff")]
    public void Sounds(string name)
    {
        using var stream = Assembly.GetExecutingAssembly().GetManifestResourceStream(name)!;
        var file = new byte[stream.Length];
        stream.ReadExactly(file);

        ReadDamaged(file, done => Load<AudioClipLoader>(done));
        ReadDamaged(file, done => Load<StreamedAudioClipLoader>(done));

        static void Load<T>(Action done) where T : ResourceLoader, new()
        {
            var set = new ResourceSet();
            set.Register<T>("file");
            set.Load(done);
        }
    }

    [Fact]
    public void LocalRecords()
    {
        var store = new LocalStore(_folder);
        store.SaveString("record", string.Concat(Enumerable.Repeat("saved ", 50)));
        var path = Path.Combine(_folder, "usrdata", "record");

        ReadDamaged(File.ReadAllBytes(path), done =>
        {
            // The store reads from disk, not from the provider, so the damaged copy is moved over
            // the record. Only one save was made, so there is no backup to fall back on.
            File.WriteAllBytes(path, _provider.Files["file"]);
            store.LoadString("record");
            done();
        });
    }

    private void ReadDamaged(byte[] whole, Action<Action> load)
    {
        for (var round = 0; round < Rounds; round++)
        {
            var file = Damage.Copy(whole, _random);
            _provider.Files["file"] = file;

            var answers = 0;
            // Taken after the copy is made, so only the load is measured, and only what it
            // allocates on this thread.
            var before = GC.GetAllocatedBytesForCurrentThread();
            load(() => answers++);
            var memory = GC.GetAllocatedBytesForCurrentThread() - before;
            // The message holds the damaged file, so a failing one can be loaded again without
            // replaying the rounds before it.
            Assert.True(
                answers == 1 && memory < MostMemory,
                $"{answers} answers, {memory:N0} bytes: {Convert.ToHexString(file)}");
        }
    }
}
