using System.Diagnostics;
using Storvane.App;
using Storvane.Host;
using Storvane.Samples.Story;

namespace Storvane.Bench;

/// <summary>
/// Uses the application in its window for a long time, with random clicks. Now and then the service fails, and every few minutes the
/// application is closed and opened again. Reports errors, dead ends, lost places and growing memory. Links open in the browser, so run
/// it on a virtual screen: <c>xvfb-run dotnet run -c Release --project bench -- evening 60</c>.
/// </summary>
internal sealed class EveningBench
{
    private const double FrameTime = 1 / 12.0;
    private const int ActsRemembered = 12;
    private const int FramesToTurnAPage = 20;

    /// <summary>After so many acts without any text on the screen, the check for the right place is given up.</summary>
    private const int ActsToArrive = 150;

    private static readonly string[] Faults =
    [
        "error 1", "error 3", "silence 1", "refusal 1", "cut 1", "denied 1", "page 1", "without 050001 2", "moved",
        "digest files 2", "error files 2", "error token 1"
    ];

    private readonly Random _random;
    private readonly Folders _folders = new(Directory.CreateTempSubdirectory("storvane-evening").FullName);
    private readonly Stopwatch _clock = Stopwatch.StartNew();
    private readonly Queue<string> _acts = [];
    private readonly Dictionary<string, int> _complaints = [];
    private readonly SortedDictionary<string, (TimeSpan Time, long Growth)> _screens = [];
    private readonly HashSet<string> _pages = [];
    private string? _lastPage;
    private int _actsSoFar;
    private TimeSpan _lastFault = TimeSpan.FromHours(-1);

    private EveningBench(int seed) => _random = new Random(seed);

    /// <summary>Takes the minutes and, to repeat an earlier run, its seed; true when there were no complaints.</summary>
    public static bool Run(string[] args)
    {
        var minutes = args.Length > 0 ? double.Parse(args[0]) : 60;
        var seed = args.Length > 1 ? int.Parse(args[1]) : Random.Shared.Next(10000);
        Console.WriteLine($"evening {minutes} {seed}");
        return new EveningBench(seed).Run(TimeSpan.FromMinutes(minutes));
    }

    private bool Run(TimeSpan length)
    {
        Log.Written += Hear;
        for (var visit = 1; _clock.Elapsed < length; visit++)
        {
            var (pages, acts) = (_pages.Count, _actsSoFar);
            Visit(TimeSpan.FromMinutes(1 + 5 * Math.Pow(_random.NextDouble(), 2)));
            GC.Collect();
            Console.WriteLine($"{_clock.Elapsed:hh\\:mm\\:ss} visit {visit}: {_actsSoFar - acts} acts, {_pages.Count - pages} new pages; "
                + $"when closed {GC.GetTotalMemory(true) >> 20} MB managed, {Environment.WorkingSet >> 20} MB in all");
        }
        Log.Written -= Hear;
        foreach (var (screen, (time, growth)) in _screens)
            Console.WriteLine($"{screen,-10} {time:mm\\:ss}  grew by {growth >> 20} MB");
        foreach (var (complaint, times) in _complaints)
            Console.WriteLine($"{times}× {complaint}");
        Directory.Delete(Path.GetDirectoryName(_folders.Data)!, true);
        return _complaints.Count == 0;
    }

    /// <summary>Opens the application, uses it for a while and closes it.</summary>
    private void Visit(TimeSpan length)
    {
        using var surroundings = new Surroundings(_folders);
        using var application = new AppWindow(_folders, surroundings.Settings, new CrashLog(_folders.Data), surroundings.Outside);
        surroundings.ShowOn(application.Player.Controls);
        var reader = new RandomReader(application, _random);
        var watch = new EveningWatch(application, _folders, Complain);

        var end = _clock.Elapsed + length;
        var (arrived, actsBefore) = (_lastPage is null, _actsSoFar);
        while (_clock.Elapsed < end && !application.Window.IsClosing)
        {
            var (screen, since, memory) = (watch.Screen, _clock.Elapsed, Environment.WorkingSet);
            if (!arrived && (_actsSoFar - actsBefore > ActsToArrive || watch.AsksWithoutPage))
                (arrived, _lastPage) = (true, null);
            Remember(arrived ? reader.Act() : reader.Agree());
            _actsSoFar++;
            for (var frames = _random.Next(1, 12); frames > 0 && !application.Window.IsClosing; frames--)
                application.RunFrame(FrameTime);
            var (time, growth) = _screens.GetValueOrDefault(screen);
            _screens[screen] = (time + _clock.Elapsed - since, growth + Environment.WorkingSet - memory);

            if (!watch.Look())
                break;
            if (watch.Page is { } page)
            {
                if (!arrived && !page.Contains(_lastPage!)) // Options may have joined it.
                    Complain($"The reader left at «{_lastPage}» and came back to «{page}»");
                arrived = true;
                _pages.Add(page);
                _lastPage = page;
            }
            if (arrived && _random.Next(100) == 0)
                Disturb(surroundings.Service);
        }
        // The last tap may still turn the page.
        for (var frame = 0; frame < FramesToTurnAPage && !application.Window.IsClosing; frame++)
            application.RunFrame(FrameTime);
        watch.Look();
        // Without a page on the screen there is nothing to compare with after the next start.
        _lastPage = watch.Page;
    }

    private void Disturb(LocalService service)
    {
        var fault = Faults[_random.Next(Faults.Length)];
        Remember($"The service fails: {fault}");
        service.Fault = ServiceFault.Parse(fault);
        _lastFault = _clock.Elapsed;
    }

    private void Hear(LogLevel level, string line)
    {
        // After a fault of the service, errors in the log are expected, but no stack traces.
        var isExpected = _clock.Elapsed - _lastFault < TimeSpan.FromMinutes(1) && !line.Contains("   at ");
        if (level == LogLevel.Error && !isExpected)
            Complain(line);
    }

    private void Complain(string what)
    {
        lock (_complaints)
        {
            _complaints[what] = _complaints.GetValueOrDefault(what) + 1;
            if (_complaints[what] == 1)
                Console.WriteLine($"{_clock.Elapsed:hh\\:mm\\:ss} {what}\n    after: {string.Join("; ", _acts)}");
        }
    }

    private void Remember(string act)
    {
        lock (_complaints)
        {
            _acts.Enqueue(act);
            if (_acts.Count > ActsRemembered)
                _acts.Dequeue();
        }
    }
}
