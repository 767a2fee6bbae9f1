namespace Storvane.Host;

/// <summary>A started routine, which <see cref="RoutineRunner.Stop"/> can end.</summary>
public sealed class Routine
{
    internal Stack<IEnumerator<Wait>> Steps { get; } = new();
    internal WorldObject? Owner { get; init; }
    internal double WakeAt { get; set; }

    public bool Finished { get; internal set; }
}

/// <summary>Runs work that is spread over frames, for any class. An error ends the one routine and is logged.</summary>
public sealed class RoutineRunner
{
    private readonly List<Routine> _routines = [];
    private double _now;

    /// <summary>Runs the first step at once. A routine with an owner ends when the owner becomes inactive.</summary>
    public Routine Start(IEnumerator<Wait> steps, WorldObject? owner = null)
    {
        var routine = new Routine { Owner = owner };
        routine.Steps.Push(steps);
        _routines.Add(routine);
        Advance(routine);
        return routine;
    }

    public void Stop(Routine? routine)
    {
        if (routine is null || routine.Finished)
            return;
        routine.Finished = true;
        while (routine.Steps.TryPop(out var steps))
            steps.Dispose();
    }

    internal void Update(double now)
    {
        _now = now;
        // Routines started meanwhile have had their first step and wait for the next frame.
        for (int i = 0, count = _routines.Count; i < count; i++)
        {
            var routine = _routines[i];
            if (routine.Owner is { } owner && (owner.Destroyed || !owner.ActiveInWorld))
                Stop(routine);
            else if (!routine.Finished && now >= routine.WakeAt)
                Advance(routine);
        }
        _routines.RemoveAll(routine => routine.Finished);
    }

    private void Advance(Routine routine)
    {
        try
        {
            while (routine.Steps.TryPeek(out var steps))
            {
                if (!steps.MoveNext())
                {
                    if (routine.Steps.TryPop(out var done))
                        done.Dispose();
                    continue;
                }
                if (routine.Finished)
                    return; // It stopped itself.
                if (steps.Current is Wait.Nested nested)
                {
                    routine.Steps.Push(nested.Routine);
                    continue;
                }
                routine.WakeAt = steps.Current is Wait.Time time ? _now + time.Length : _now;
                return;
            }
            routine.Finished = true;
        }
        catch (Exception error)
        {
            Log.Error("A routine failed", error);
            Stop(routine);
        }
    }
}
