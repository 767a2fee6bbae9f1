using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The timeline of one step of the story. It plays a section to its end and stops there; only a jump leads on.
/// A jump repeats what comes before its target, so the target looks the same however the reader got there.
/// Callers give seconds from the start of the step; inside, time is whole milliseconds.
/// </summary>
/// <param name="condition">Tests the conditions of events when they come due.</param>
/// <param name="onSection">Called when a jump begins a section, before anything in it.</param>
public sealed class CommandAnimator(Predicate<string>? condition = null, Action? onSection = null)
{
    /// <summary>A time before the step begins, from which events at 0 are still to come.</summary>
    private const int BeforeStart = -1;

    /// <summary>More jumps than this in one go lead in a circle.</summary>
    private const int MaxJumps = 1000;

    private List<Section> _sections = [new(0)];
    private int _current;
    private int _timeMs;

    /// <summary>Nothing has played yet: the next pass includes the events at 0.</summary>
    private bool _fresh = true;

    /// <summary>A pass or a jump is running: jumps asked for by its callbacks wait until it is over.</summary>
    private bool _busy;

    private (string? Id, bool IsPlaying, int? Since)? _pendingJump;

    /// <summary>Where the running jump leads.</summary>
    private (int Section, int TimeMs) _target;

    /// <summary>The time in milliseconds, for <see cref="Jump"/>.</summary>
    public int Now => _timeMs;

    /// <summary>A jump is passing what comes before its target, which the reader doesn't get to see.</summary>
    public bool IsPassing { get; private set; }

    /// <summary>A jump hasn't reached its target yet: what runs now only leads there.</summary>
    public bool IsOnTheWay => (_current, _timeMs).CompareTo(_target) < 0;

    /// <summary>The end of the current section in seconds.</summary>
    public float EndTime => ToSeconds(_sections[_current].EndMs);

    /// <summary>Seconds until the current section has played out.</summary>
    public float RemainingTime => Math.Abs(EndTime - ToSeconds(_timeMs));

    /// <summary>Drops everything that was scheduled, without calling it.</summary>
    public void Reset()
    {
        // A new list: that's how a running pass knows that it is over.
        _sections = [new(0)];
        _current = 0;
        _timeMs = 0;
        _fresh = true;
        _pendingJump = null;
    }

    /// <summary>
    /// Schedules a call that receives the seconds by which it comes late. Events before the start of the last section are dropped:
    /// that time is over.
    /// </summary>
    public void AddEvent(
        string? id, float startTime, Action<float> onEvent, string? condition = null, EventKind kind = EventKind.Sets)
    {
        var startMs = ToStartMs(startTime);
        if (startMs >= _sections[^1].StartMs)
            _sections[^1].Add(new Event(id, startMs, Conditional(condition, onEvent), kind));
    }

    /// <summary>
    /// Schedules calls with a progress from 0 to 1, every frame of the duration. Those with an order above 0 come again after all
    /// others, in ascending order, to have the last word. <paramref name="onEnd"/> follows the last call.
    /// </summary>
    public void AddLerp(
        string? id, float startTime, float duration, Action<float> onLerp, Easing easing = Easing.Linear, int order = 0,
        Action? onEnd = null)
    {
        if (easing != Easing.Linear)
        {
            var linear = onLerp;
            onLerp = progress => linear(easing.Ease(progress));
        }
        if (onEnd is not null)
        {
            var change = onLerp;
            onLerp = progress =>
            {
                change(progress);
                if (progress == 1)
                    onEnd();
            };
        }

        var durationMs = ToMs(duration);
        if (durationMs < 1)
            AddEvent(id, startTime, _ => onLerp(1));
        else
            _sections[^1].Add(new Lerp(id, ToStartMs(startTime), durationMs, 0.001f / duration, order, onLerp));
    }

    /// <summary>
    /// Lets playback stop here until a jump leads on. What is added from now on belongs to the new section, which can be jumped to
    /// by <paramref name="startID"/>.
    /// </summary>
    /// <param name="onEnd">Called when all else of the section that ends here has played.</param>
    public void AddSection(string? startID = null, Action? onEnd = null)
    {
        if (onEnd is not null)
            _sections[^1].Add(new Event(null, _sections[^1].EndMs, _ => onEnd(), EventKind.Sets));
        var section = new Section(_sections[^1].EndMs);
        _sections.Add(section);
        if (startID is not null)
            section.Add(new Event(startID, section.StartMs, _ => { }, EventKind.Sets));
    }

    public bool HasEvent(string? id) => _sections.Exists(section => section.IndexOf(id) >= 0);

    /// <summary>This id and those that follow it in its section.</summary>
    public IEnumerable<string> IdsFrom(string id)
    {
        var events = _sections.Find(section => section.IndexOf(id) >= 0)?.Events ?? [];
        return events.Select(other => other.Id).OfType<string>().SkipWhile(other => other != id);
    }

    /// <summary>
    /// Moves to the event with this id, or to the start without one. Nothing happens for an unknown id. While playing, a section that will
    /// get there by itself just plays on.
    /// </summary>
    /// <param name="since">
    /// Up to this time (ms) the reader has been through the target's section: what happened there doesn't happen again.
    /// </param>
    public void Jump(string? id, bool isPlaying, int? since = null)
    {
        _pendingJump = (id, isPlaying, since);
        if (!_busy)
            RunPendingJumps();
    }

    /// <summary>Moves time on, at most to the end of the section. A step of 0 still updates the running lerps.</summary>
    public void Tick(float seconds)
    {
        var end = _sections[_current].EndMs;
        var newMs = _timeMs + ToMs(seconds);
        if (_fresh || newMs <= end || _timeMs < end)
            Advance(Math.Clamp(newMs, 0, end));
    }

    /// <summary>Plays the rest of the section at once. False when it had played out already.</summary>
    public bool SkipToEnd()
    {
        var end = _sections[_current].EndMs;
        var moves = end > _timeMs;
        if (_fresh || moves)
            Advance(end);
        return moves;
    }

    /// <summary>Runs the remaining events of kind <see cref="EventKind.Counts"/> at once if the place lies in a later section.</summary>
    public void Leave(string? nextID)
    {
        var section = _sections[_current];
        if (!_fresh && !WillReach(nextID) && !StartsOver(nextID))
            foreach (var counted in section.Events.FindAll(other => other.Kind == EventKind.Counts))
                counted.Run(_timeMs, section.EndMs, section.EndMs);
    }

    /// <summary>Whether the current section gets to this event by itself.</summary>
    public bool WillReach(string? id)
    {
        var section = _sections[_current];
        return !_fresh && section.IndexOf(id) is >= 0 and var index && section.Events[index].StartMs > _timeMs;
    }

    /// <summary>Whether a jump to this event plays everything before it again.</summary>
    public bool StartsOver(string? id) => !WillReach(id) && _sections.FindIndex(section => section.IndexOf(id) >= 0) <= _current;

    private void Advance(int toMs)
    {
        var fromMs = _fresh ? BeforeStart : _timeMs;
        _fresh = false;
        _busy = true;
        Play(_sections[_current], fromMs, toMs, toMs);
        _busy = false;
        RunPendingJumps();
    }

    /// <summary>
    /// Runs everything between two times, the first not included. Stops whenever something begins or ends, so that the result doesn't
    /// depend on the length of the frames.
    /// </summary>
    /// <param name="nowMs">Events are told how long before this time they were due.</param>
    private void Play(Section section, int fromMs, int toMs, int nowMs, Predicate<Event>? takesPart = null)
    {
        var walked = _sections;
        do
        {
            var moment = _timeMs = section.NextMoment(fromMs, toMs);
            Pass(section, fromMs, moment, nowMs, takesPart);
            fromMs = moment;
        }
        while (fromMs < toMs && walked == _sections);
    }

    private void Pass(Section section, int fromMs, int toMs, int nowMs, Predicate<Event>? takesPart)
    {
        var walked = _sections;
        for (var i = 0; i < section.Events.Count && walked == _sections && section.Events[i].StartMs <= toMs; i++)
            if (takesPart?.Invoke(section.Events[i]) != false)
                section.Events[i].Run(fromMs, toMs, nowMs);
        for (var i = 0; i < section.LateLerps.Count && walked == _sections; i++)
            if (takesPart?.Invoke(section.LateLerps[i]) != false)
                section.LateLerps[i].Run(Math.Max(fromMs, toMs - 1), toMs, nowMs);
    }

    private void RunPendingJumps()
    {
        string? last = null;
        for (var jumps = 0; _pendingJump is { } jump; jumps++)
        {
            _pendingJump = null;
            if (jumps > 0 && jump.Id == last)
                return;
            if (jumps == MaxJumps)
            {
                Log.Warn($"The story jumps in a circle at '{jump.Id}'");
                return;
            }

            last = jump.Id;
            _busy = true;
            if (jump.Id is null)
                PlayStart(jump.IsPlaying);
            else
                PlayUpTo(jump.Id, jump.IsPlaying, jump.Since);
            _busy = IsPassing = false;
        }
    }

    /// <summary>Runs the events at 0 or, if not playing, only the first. The clock stays, so the first tick runs them again.</summary>
    private void PlayStart(bool isPlaying)
    {
        _current = 0;
        var events = _sections[0].Events;
        for (var i = 0; i < (isPlaying ? events.Count : Math.Min(1, events.Count)); i++)
            events[i].Run(BeforeStart, 0, 0);
    }

    private void PlayUpTo(string id, bool isPlaying, int? since)
    {
        var target = _sections.FindIndex(section => section.IndexOf(id) >= 0);
        if (target < 0)
            return;

        onSection?.Invoke();
        if (isPlaying && WillReach(id))
            return;

        var walked = _sections;
        var index = walked[target].IndexOf(id);
        var targetMs = walked[target].Events[index].StartMs;

        // Only a chapter's end is left at its own time. If something else is there, the chapter has changed, and all of the page is new.
        if (since >= targetMs && walked[target].Events[index].Kind != EventKind.Ends)
            since = null;
        // A reader who comes back to the middle of a section has already seen what lies before the target.
        IsPassing = since is null;

        // Forwards, the current section plays out from where it stands. Backwards and on a resume, all is built up from the start.
        var forwards = target > _current && !_fresh;
        _fresh = false;
        _target = (target, targetMs);
        for (var i = forwards ? _current : 0; i <= target && walked == _sections; i++)
        {
            var section = walked[i];
            var fromMs = forwards && i == _current ? _timeMs : section.StartMs - 1;
            _current = i;
            if (i < target)
                Play(section, fromMs, section.EndMs, targetMs, passed => passed.Kind == EventKind.Sets);
            else
                Play(section, fromMs, targetMs, targetMs, due => isPlaying
                    ? due.Kind == EventKind.Sets || due.Id == id || since is null || due.StartMs > since
                    : section.Events.IndexOf(due) <= index);
        }
        _target = default;
    }

    /// <summary>
    /// Sums of seconds aren't exact: what begins at the very end of the last section may seem to come a millisecond too early.
    /// </summary>
    private int ToStartMs(float seconds)
    {
        var ms = ToMs(seconds);
        return ms == _sections[^1].StartMs - 1 ? ms + 1 : ms;
    }

    /// <summary>
    /// The factor is slightly below 1000, so every whole number of milliseconds comes out 1 ms lower. The product is a double, because a
    /// float would round some of them up again. Numbers that are too large become the earliest time, and their events are dropped.
    /// </summary>
    private static int ToMs(float seconds)
    {
        var ms = seconds * (double)999.99994f;
        return ms is > int.MinValue and < int.MaxValue ? (int)ms : int.MinValue;
    }

    private static float ToSeconds(int ms) => ms * 0.001f;

    private Action<float> Conditional(string? text, Action<float> onEvent)
    {
        if (string.IsNullOrEmpty(text))
            return onEvent;
        return lateness =>
        {
            if (condition?.Invoke(text) == true)
                onEvent(lateness);
        };
    }

    /// <summary>A stretch of the timeline that plays in one go.</summary>
    private sealed class Section(int startMs)
    {
        public readonly int StartMs = startMs;

        /// <summary>In the order of their times, those of the same time as they were added.</summary>
        public readonly List<Event> Events = [];

        /// <summary>
        /// The times at which something begins, is 2 ms and 1 ms from its end, and ends. The last steps let an object that follows another
        /// one find it almost at its goal, and the same for an object that follows the follower.
        /// </summary>
        private readonly List<int> _moments = [];

        /// <summary>Those that run again after all others, in ascending order.</summary>
        public readonly List<Lerp> LateLerps = [];

        /// <summary>The latest end of anything in the section.</summary>
        public int EndMs { get; private set; }

        public void Add(Event added)
        {
            EndMs = Math.Max(EndMs, added.EndMs);
            foreach (var moment in (ReadOnlySpan<int>)[added.StartMs, added.EndMs - 2, added.EndMs - 1, added.EndMs])
                if (moment >= added.StartMs && _moments.BinarySearch(moment) is < 0 and var place)
                    _moments.Insert(~place, moment);
            Events.Insert(Events.FindLastIndex(other => other.StartMs <= added.StartMs) + 1, added);
            if (added is Lerp { Order: > 0 } late)
                LateLerps.Insert(LateLerps.FindLastIndex(other => other.Order <= late.Order) + 1, late);
        }

        /// <summary>The first moment after a time, at the latest a given one.</summary>
        public int NextMoment(int afterMs, int latestMs)
        {
            var place = _moments.BinarySearch(afterMs + 1);
            place = place < 0 ? ~place : place;
            return place < _moments.Count ? Math.Min(_moments[place], latestMs) : latestMs;
        }

        public int IndexOf(string? id) => Events.FindIndex(other => other.Id == id);
    }

    private class Event(string? id, int startMs, Action<float> callback, EventKind kind)
    {
        private bool _failed;

        public string? Id => id;
        public int StartMs => startMs;
        public EventKind Kind => kind;
        public virtual int EndMs => startMs;

        /// <summary>Takes part in a pass from one time to another, the first not included.</summary>
        public virtual void Run(int fromMs, int toMs, int nowMs)
        {
            if (fromMs < startMs && startMs <= toMs)
                Call(ToSeconds(nowMs - startMs));
        }

        /// <summary>A failing event must not stop the others. It is reported once, as a lerp fails every frame.</summary>
        protected void Call(float value)
        {
            try
            {
                callback(value);
            }
            catch (Exception exception)
            {
                if (!_failed)
                    Log.Error($"The story's event '{id}' failed", exception);
                _failed = true;
            }
        }
    }

    private sealed class Lerp(string? id, int startMs, int durationMs, float rate, int order, Action<float> callback)
        : Event(id, startMs, callback, EventKind.Sets)
    {
        public int Order => order;
        public override int EndMs => StartMs + durationMs;

        /// <summary>
        /// Ends with exactly 1 and doesn't run again, or it would overwrite what other events have changed at its end.
        /// </summary>
        public override void Run(int fromMs, int toMs, int nowMs)
        {
            if (StartMs <= toMs && EndMs > fromMs)
                Call(toMs < EndMs ? Math.Clamp(rate * (toMs - StartMs), 0, 1) : 1);
        }
    }
}
