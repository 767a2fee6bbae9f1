using Storvane.Host;
using Storvane.Samples.Story;

// Opens a window and plays the sample story. "--language ru" and "--chapter 2" say what to open.
string? Option(string name) => Array.IndexOf(args, "--" + name) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : null;
var chapter = int.TryParse(Option("chapter"), out var number) ? number - 1 : 0;

try
{
    var folders = new Folders();
    _ = new CrashLog(folders.Data);
    using var story = new StoryWindow(folders, Languages.Choose(Option("language")), chapter);
    story.Run();
    return 0;
}
catch (HostException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}
