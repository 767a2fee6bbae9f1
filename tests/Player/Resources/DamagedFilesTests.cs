using System.Reflection;
using Storvane.Host;
using Storvane.Player.Commands;
using Xunit;

namespace Storvane.Player.Tests;

/// <summary>Files damaged in every way: each must end as nothing or as something, once.</summary>
public sealed class DamagedFilesTests : IDisposable
{
    private const int Rounds = 300;
    private const long MostMemory = 100 << 20;

    private readonly MemoryProvider _provider = new();
    private readonly Random _random = new(1);
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    public DamagedFilesTests() => ResourceProvider.Current = _provider;

    public void Dispose()
    {
        ResourceProvider.Current = null;
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Chapters()
    {
        Command[] commands = [new Text { text = "a" }, new Rythm { frames = ["a", "b"] }, new SetObjectVars()];
        var chapter = new Chapter { states = [new CommandState { commands = commands }] };
        foreach (var compression in Enum.GetValues<CompressionKind>())
            Damage(BinarySerializer.Serialize(chapter, compression), done => StoryDataLoader.LoadChapter("file", _ => done()));
    }

    [Fact]
    public void Pictures()
    {
        foreach (var file in PictureFiles.All.Values)
            Damage(file, done => TextureLoader.Load("file", texture =>
            {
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

        Damage(file, done => Load<AudioClipLoader>(done));
        Damage(file, done => Load<StreamedAudioClipLoader>(done));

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

        Damage(File.ReadAllBytes(path), done =>
        {
            File.WriteAllBytes(path, _provider.Files["file"]);
            store.LoadString("record");
            done();
        });
    }

    private void Damage(byte[] whole, Action<Action> load)
    {
        for (var round = 0; round < Rounds; round++)
        {
            var file = whole[..(_random.Next(4) == 0 ? _random.Next(whole.Length) : whole.Length)];
            for (var changes = _random.Next(1, 6); changes > 0 && file.Length > 0; changes--)
                file[_random.Next(_random.Next(2) == 0 ? Math.Min(file.Length, 64) : file.Length)] = (byte)(_random.Next(3) switch
                {
                    0 => 0xFF,
                    1 => 0,
                    _ => _random.Next(256),
                });
            _provider.Files["file"] = file;

            var answers = 0;
            var before = GC.GetAllocatedBytesForCurrentThread();
            load(() => answers++);
            var memory = GC.GetAllocatedBytesForCurrentThread() - before;
            Assert.True(
                answers == 1 && memory < MostMemory,
                $"{answers} answers, {memory:N0} bytes: {Convert.ToHexString(file)}");
        }
    }
}
