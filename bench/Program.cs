/*
 * Picks benchmarks by the command line and reports success as exit code 0, failure as 1. The long
 * ones are matched first and receive the remaining arguments; otherwise the arguments are taken as
 * names of subjects.
 */
using Storvane.Bench;
using Storvane.Samples.Story;

// These run for long, so they only run when they are named.
if (args is ["evening", .. var evening])
    return EveningBench.Run(evening) ? 0 : 1;
if (args is ["damage", .. var damage])
    return DamageBench.Run(damage) ? 0 : 1;
if (args is ["pages", .. var chapters])
{
    try
    {
        return PageSheets.Run(chapters) ? 0 : 1;
    }
    catch (ScriptException mistakes)
    {
        Console.Error.WriteLine(mistakes.Message);
        return 1;
    }
}
// Two whole numbers set the window size. With "reading 800 x" the pattern fails, so the loop below
// runs the plain reading and then stops at "800" with exit code 1.
if (args is ["reading", var across, var down] && int.TryParse(across, out var width) && int.TryParse(down, out var height))
{
    ReadingBench.Run(width, height);
    return 0;
}

// One line a subject; without a name all run.
var subjects = new SortedDictionary<string, Action>
{
    ["chapter"] = ChapterBench.Run,
    ["drawing"] = DrawingBench.Run,
    ["jackpot"] = JackpotBench.Run,
    ["particles"] = ParticleBench.Run,
    ["reading"] = ReadingBench.Run,
    ["scene"] = SceneBench.Run,
    ["screen"] = ScreenBench.Run,
    ["skeletal"] = SkeletalBench.Run,
    ["sound"] = SoundBench.Run,
    ["story"] = StoryBench.Run,
    ["wire"] = WireBench.Run,
};

// Names run in the order given, and a repeated one runs again. An unknown name is noticed only
// when reached, after those before it have run.
foreach (var name in args.Length > 0 ? args : [.. subjects.Keys])
{
    if (!subjects.TryGetValue(name, out var run))
    {
        Console.Error.WriteLine($"There is no '{name}'. There are: {string.Join(", ", subjects.Keys)}, "
            + "evening [minutes] [seed], damage [files] [first], pages [language] [chapters], reading [width height].");
        return 1;
    }
    Console.WriteLine(name);
    run();
}
return 0;
