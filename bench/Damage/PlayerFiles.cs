/*
 * Pairs undamaged files with functions that put given bytes where the player looks for them, load
 * them with the player's own loaders and use what comes out. A function answers false when nothing
 * came out, and the bench first demands true for the whole file. Several functions share the
 * current resource provider, the files in memory or a temporary folder, so they have to run one
 * after another, never in parallel.
 */
using System.IO.Compression;
using System.Text;
using SkiaSharp;
using Storvane.App;
using Storvane.Host;
using Storvane.Player;
using Storvane.Player.Commands;
using Storvane.Player.Tests;
using Storvane.Tests;

namespace Storvane.Bench;

/// <summary>The files of a story and of the reader's own folder.</summary>
internal static class PlayerFiles
{
    /// <summary>The path under which the damaged file is loaded.</summary>
    private const string Place = "file";

    /// <summary>
    /// Kept from one file to the next: a read replaces its own entries and leaves the others in
    /// place.
    /// </summary>
    private static readonly MemoryProvider Provider = new();
    /// <summary>
    /// CreateDirectory accepts a folder that exists, so later runs use the same one and overwrite
    /// its files before reading them.
    /// </summary>
    private static readonly string Folder = Directory.CreateDirectory(Path.Combine(Path.GetTempPath(), "storvane-damage")).FullName;

    /// <summary>
    /// The order counts: the bench chooses a kind by the file's number modulo the number of kinds,
    /// so adding or moving one changes what an earlier number reads. Each access builds the files
    /// anew.
    /// </summary>
    public static IEnumerable<FileKind> All =>
    [
        .. Pictures(), .. Records(), .. Texts(), .. Sounds(), .. Effects(), .. Characters(),
        Archive(), Cached(), SavedRecord(), SavedValues(),
    ];

    private static IEnumerable<FileKind> Pictures() => PictureFiles.All.Concat(MorePictures()).Select(picture =>
        new FileKind(picture.Key, picture.Value, file =>
        {
            Provide(file);
            // Filled by the callback, which has to run before Load returns, or even a whole
            // picture would count as unread.
            Texture? texture = null;
            TextureLoader.Load(Place, loaded => texture = loaded);
            // Pixels lie outside the managed heap, and thousands of files are read in one process.
            // The variable stays set after this, so the answer below still holds.
            texture?.Dispose();
            return texture is not null;
        }));

    private static IEnumerable<KeyValuePair<string, byte[]>> MorePictures()
    {
        foreach (var name in new[] { "etc2-alpha.ktx", "etc2-punch-through.ktx", "pvrtc-2-bits.ktx", "pvrtc-4-bits.ktx" })
            yield return new(name, Resource(name));
        // DXT5 packs 4 × 4 pixels into 16 bytes, the length of this text, so the picture is a
        // single block.
        const string block = "FF00 8846 2AA2 0000 00F8 1F00 00 FF 55 AA";
        yield return new("dds, in blocks", PictureFiles.Dds(4, "DXT5", 0, 0, 0, 0, 0, block, size: 4));
        yield return new("bmp with a palette", PictureFiles.Bmp(2, 8, 0, "01000000 00000000", "0000FF80 00FF00FF"));
        yield return new("bmp in runs", PictureFiles.Bmp(2, 4, 2, "0210 0000 0200 0001", "0000FF80 00FF00FF"));
        yield return new("wbmp", PictureFiles.Hex("00001008" + new string('F', 32)));

        // In plain pictures a few bytes describe many pixels, so a damaged size can ask for much memory.
        using var plain = new SKBitmap(64, 64);
        plain.Erase(SKColors.White);
        foreach (var format in new[] { SKEncodedImageFormat.Png, SKEncodedImageFormat.Jpeg, SKEncodedImageFormat.Webp })
            yield return new($"plain {format}", plain.Encode(format, 100).ToArray());
    }

    private static IEnumerable<FileKind> Records()
    {
        Command[] commands = [new Text { text = "a" }, new Rythm { frames = ["a", "b"] }, new SetObjectVars()];
        var chapter = new Chapter { states = [new CommandState { commands = commands }] };
        return Enum.GetValues<CompressionKind>().Select(compression =>
            new FileKind($"chapter, {compression}", BinarySerializer.Serialize(chapter, compression), file =>
            {
                Provide(file);
                Chapter? read = null;
                StoryDataLoader.LoadChapter(Place, loaded => read = loaded);
                // The loader has read the file through the provider; here the serializer reads the
                // bytes directly. Both run whatever the other got, but the file counts as read
                // only if both succeeded.
                return BinarySerializer.Deserialize(file) is not null && read is not null;
            }));
    }

    private static IEnumerable<FileKind> Sounds() => new (string Name, byte[] Whole)[]
    {
        ("ogg", Resource("tone.ogg")), ("mp3", Resource("tone.mp3")), ("aiff", Resource("tone.aiff")), ("wav", Tone.Wave(441, 0.1, 8000)),
    }.Select(sound =>
        new FileKind(sound.Name, sound.Whole, file =>
        {
            Provide(file);
            // The same bytes go through both ways of playing a sound. The answer is worked out
            // before unloading, and both sets are unloaded even when the first clip is missing.
            var (whole, streamed) = (Load<AudioClipLoader>(Place), Load<StreamedAudioClipLoader>(Place));
            var isRead = whole.Get<SoundClip>(Place) is not null && streamed.Get<SoundClip>(Place) is not null;
            whole.UnloadAll();
            streamed.UnloadAll();
            return isRead;
        }));

    private static FileKind Archive()
    {
        using var stream = new MemoryStream();
        // Disposing the archive writes the zip's central directory, so this block must end before
        // ToArray. Each entry is closed before the next is created, because an archive being
        // created allows only one open entry.
        using (var archive = new ZipArchive(stream, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var name in new[] { "texts/a.txt", "texts/b.txt" })
                using (var entry = archive.CreateEntry(name).Open())
                    entry.Write(Encoding.UTF8.GetBytes(string.Concat(Enumerable.Repeat("some text ", 20))));
        return new("zip", stream.ToArray(), file =>
        {
            ResourceProvider.Current = new ZipResourceProvider(new MemoryStream(file));
            var read = 0;
            // Loads whatever names the damaged directory lists, and a list that is null counts as
            // empty. The whole archive gives 2 × 200 bytes, but one entry with any content is
            // enough.
            ResourceProvider.List("", names =>
            {
                foreach (var name in names ?? [])
                    ResourceProvider.LoadData(name, (byte[]? data) => read += data?.Length ?? 0);
            }, fullPaths: true);
            return read > 0;
        });
    }

    private static IEnumerable<FileKind> Effects()
    {
        // A fountain whose sparks leave others behind, over a floor.
        var bundle = """
            {"emitters":[{"id":1,"name":"fountain","core":{"type":"ring","params":{"radius":20,"angle":3,"uniform":true}},
              "spawnFrequencyMin":0.1,"spawnFrequencyMax":0.2,"spawnCountMin":2,"spawnCountMax":5,"duration":3,"infinite":true,
              "useGravity":true,"gravity":0.2,"useFloor":true,"floorY":40,"childs":[{"type":1,"id":1}],
              "particleSettings":{"componentType":1,"componentID":"spark","durationMin":1,"durationMax":2,"moveSpeedMin":2,"moveSpeedMax":4,
               "componentParams":{"animationSpeedMin":0.1,"animationSpeedMax":0.2,"loop":true},"bounceFacMin":0.5,"bounceFacMax":0.7,
               "useMotion":true,"useSpawns":true,"useAlpha":true,"alphaStartMin":1,"alphaStartMax":1,
               "spawn":{"onBounce":[{"type":0,"id":2}],"onComplete":[{"type":0,"id":2}]}}},
             {"id":2,"name":"rest","spawnFrequencyMin":1,"spawnFrequencyMax":1,"spawnCountMin":1,"spawnCountMax":1,"duration":1,
              "particleSettings":{"componentID":"spark0","durationMin":1,"durationMax":1}}],
             "sequences":[{"id":1,"effects":[{"componentId":"2","componentType":2,"delay":0.5}]}]}
            """u8.ToArray();
        var atlas = """
            {"frames":{"spark0":{"frame":{"w":0.5,"h":1},"spriteSourceSize":{"w":8,"h":8}},
             "spark1":{"frame":{"x":0.5,"w":0.5,"h":1},"rotated":true,"pivot":{"x":1},"spriteSourceSize":{"w":8,"h":8}}},
             "meta":{"image":"spark.png"}}
            """u8.ToArray();
        // Only one of the two files is damaged at a time, so that a fault in one doesn't always
        // keep the loader from the other.
        yield return new("particle bundle", bundle, file => Show(file, atlas));
        yield return new("particle atlas", atlas, file => Show(bundle, file));

        static bool Show(byte[] bundle, byte[] atlas)
        {
            Provide(bundle);
            Provider.Files["atlas"] = atlas;
            // The atlas names this picture in its meta block, so the two names must agree.
            Provider.Files["spark.png"] = PictureFiles.All["png"];
            var resources = Load<ParticlesNode.Loader>(Place, "atlas");
            // The fixed seed makes the effect run the same way when a file is read again by its
            // number.
            var effect = resources.Get<EffectAssets>(Place, "atlas")?.Spawn("fountain", new WorldObject("place"), new Random(1));
            // 60 frames of 1/30 make two seconds. Sparks appear every 0.1 to 0.2 and live 1 to 2,
            // so some end and spawn the second emitter.
            for (var frame = 0; frame < 60; frame++)
                effect?.Update(1 / 30f);
            resources.UnloadAll();
            return effect is not null;
        }
    }

    private static IEnumerable<FileKind> Characters()
    {
        // Starts from the files DollContent brings and replaces three of them with richer texts;
        // doll_tex.json stays as it was.
        var files = new DollContent().Files;
        files["doll/doll_ske.json"] = DollContent.Bytes(CharacterTexts.DragonBones);
        files["spine/doll.json"] = DollContent.Bytes(CharacterTexts.Spine);
        files["spine/doll.atlas"] = DollContent.Bytes(CharacterTexts.SpineAtlas);
        return new[] { "doll/doll_ske.json", "doll/doll_tex.json", "spine/doll.json", "spine/doll.atlas" }.Select(name =>
            new FileKind(name, files[name], file =>
            {
                // New for every read, since the loop below changes its files and the end unloads
                // it. Only the file called name is damaged; its companions stay whole, so that a
                // damaged atlas still meets a readable skeleton.
                var content = new DollContent();
                foreach (var (path, whole) in files)
                    content.Files[path] = path == name ? file : whole;
                content.Doll.animation = content.SpineDoll.animation = "wave";
                var scene = content.Build(name.StartsWith("spine", StringComparison.Ordinal) ? content.SpineDoll : content.Doll);
                // Three seconds in steps of 0.1, well past the last keys of "wave", so the end of
                // the animation is reached too.
                for (var frame = 0; frame < 30; frame++)
                    scene.Update(0.1f);
                content.Draw().Dispose();
                content.Unload();
                return scene.FindNode("doll") is not null;
            }));
    }

    /// <summary>Texts that are both shown as a line and evaluated as an expression.</summary>
    private static IEnumerable<FileKind> Texts()
    {
        var texts = new[]
        {
            """Good <b>evening</b>, <color=#F4A64A><variable reader/></color>. "That's <size=40>late</size>," she said. 「こんばんは。」""",
            """mood == "good" && (visits + 3) * 2 > 4 || name .. "!" != "Mira!" """,
        };
        // The text is written into a chapter and read back first, so it arrives the way a story's
        // line does. Then it serves as an expression, a condition and a line on the screen.
        return texts.Select((text, i) => new FileKind($"text {i}", Encoding.UTF8.GetBytes(text), file =>
        {
            var said = new Text { text = ResourceProvider.DecodeText(file, file.Length) };
            var chapter = StoryDataLoader.LoadChapter(
                BinarySerializer.Serialize(new Chapter { states = [new CommandState { commands = [said] }] }, CompressionKind.None));
            var loaded = ((Text)chapter!.states[0].commands[0]!).text;

            // Neither mood nor name has a value, so the second text also tries unknown variables.
            var variables = new StoryVariables { Values = { ["reader"] = "Mira", ["visits"] = "2" } };
            variables.Execute($"result = {loaded}");
            variables.Compare(loaded);
            // Variables are inserted before the markup is parsed, so their values pass through the
            // parser as well.
            var line = new RichTextMarkup(variables.Insert(loaded));
            JpLineBreaker.BreakLines(line.GetPlainText(), charsPerLine: 20);
            using var block = new TextBlock(line.GetTypedText(20), new TextStyle(30), maxWidth: 500);
            // "result" must exist even for the first text, which is a sentence and no expression,
            // because the bench insists that whole files are read.
            return block.LineCount > 0 && variables.Values.ContainsKey("result");
        }));
    }

    private static FileKind Cached()
    {
        var resource = new ResourceInfo("a.dat", "cached", Url: "", EncryptionKey: new string('k', 32), EncryptLocal: true);
        // With downloads off, only the file in Folder can answer.
        var cache = new ContentCache([resource], Folder) { AllowDownload = false };
        // The zeros aren't enciphered beforehand: what matters is that something comes out, not
        // what it says.
        return new("enciphered file", new byte[1024], file =>
        {
            // The cache finds its file by the resource's hash, not by its path.
            File.WriteAllBytes(Path.Combine(Folder, resource.Hash), file);
            byte[]? read = null;
            ResourceProvider.LoadData(cache, resource.Path, data => read = data);
            return read is not null;
        });
    }

    private static FileKind SavedRecord()
    {
        var store = new LocalStore(Folder);
        store.SaveString("record", string.Concat(Enumerable.Repeat("saved ", 50)));
        // Must match where LocalStore puts the record. The whole file is taken from there as the
        // store wrote it, and damaged ones are then written over it.
        var path = Path.Combine(Folder, "usrdata", "record");
        return new("saved record", File.ReadAllBytes(path), file =>
        {
            File.WriteAllBytes(path, file);
            return store.LoadString("record") is not null;
        });
    }

    private static FileKind SavedValues()
    {
        var path = Path.Combine(Folder, "preferences");
        return new("preferences", """{"uuid":"0123456789abcdef","language":2,"window":[540,960]}"""u8.ToArray(), file =>
        {
            File.WriteAllBytes(path, file);
            // A new object for each file, so that no values read earlier can answer. A language
            // that is missing or 0 counts as unread.
            return new Preferences(path).GetInt("language") > 0;
        });
    }

    /// <summary>
    /// Sets the provider every time, because the archive's reader leaves its own behind.
    /// </summary>
    private static void Provide(byte[] file)
    {
        ResourceProvider.Current = Provider;
        Provider.Files[Place] = file;
    }

    /// <summary>
    /// Loads one resource, described by the loader's arguments. The callback is empty because
    /// callers look for the result at once, so loading has to be finished when Load returns. The
    /// caller unloads the set.
    /// </summary>
    private static ResourceSet Load<T>(params string[] args) where T : ResourceLoader, new()
    {
        var resources = new ResourceSet();
        resources.Register<T>(args);
        resources.Load(() => { });
        return resources;
    }

    /// <summary>
    /// Samples come out of the bench's own assembly, so a new one has to be built into it.
    /// </summary>
    private static byte[] Resource(string name) => new BuiltInResources(typeof(PlayerFiles).Assembly).Bytes(name)!;
}
