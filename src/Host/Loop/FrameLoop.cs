namespace Storvane.Host;

/// <summary>The order of updates within a frame.</summary>
public enum UpdateOrder { Story, World, Controls }

/// <summary>
/// One frame after another, without a window: awaited work, then updates and routines, then the frame's end.
/// The window steps it; tests step it themselves.
/// </summary>
public sealed class FrameLoop
{
    /// <summary>In seconds. After a stall the game goes on where it was instead of leaping ahead.</summary>
    private const double LongestStep = 1 / 3.0;

    private readonly List<Subscription> _updates = [];

    public Input Input { get; } = new();
    public RoutineRunner Routines { get; } = new();
    public MainThread MainThread { get; } = new();

    /// <summary>Seconds of game time since the last frame.</summary>
    public double Step { get; private set; }

    /// <summary>Seconds of game time so far.</summary>
    public double Time { get; private set; }

    public bool IsPaused { get; private set; }

    /// <summary>True when the window was minimised or is about to close, false when it is back.</summary>
    public event Action<bool>? Paused;

    /// <summary>Calls back in every frame with its seconds, from the next frame on, until the result is disposed.</summary>
    public IDisposable OnUpdate(UpdateOrder order, Action<double> update)
    {
        var subscription = new Subscription(order, update);
        var place = _updates.FindLastIndex(other => other.Order <= order) + 1;
        _updates.Insert(place, subscription);
        return subscription;
    }

    /// <summary>Completes in the first frame after so much game time.</summary>
    public async Task Delay(double seconds, CancellationToken cancel = default)
    {
        var passed = new TaskCompletionSource();
        var routine = Routines.Start(Pass());
        await using var _ = cancel.Register(() => passed.TrySetCanceled(cancel));
        try
        {
            await passed.Task;
        }
        finally
        {
            Routines.Stop(routine);
        }

        IEnumerator<Wait> Pass()
        {
            yield return Wait.Seconds(seconds);
            passed.TrySetResult();
        }
    }

    /// <summary>Runs one frame's work up to the drawing.</summary>
    public void Update(double seconds)
    {
        using var here = MainThread.Enter();
        Step = Math.Clamp(seconds, 0, LongestStep);
        Time += Step;
        MainThread.Continue();
        foreach (var subscription in _updates.ToArray())
            Run(subscription);
        Routines.Update(Time);
        _updates.RemoveAll(subscription => subscription.Ended);
    }

    /// <summary>Closes the frame after it has been drawn.</summary>
    public void EndFrame() => Input.NextFrame();

    public void SetPaused(bool paused)
    {
        if (IsPaused == paused)
            return;
        IsPaused = paused;
        using var here = MainThread.Enter();
        foreach (var listener in Delegate.EnumerateInvocationList(Paused))
        {
            try
            {
                listener(paused);
            }
            catch (Exception error)
            {
                Log.Error("A pause listener failed", error);
            }
        }
    }

    private void Run(Subscription subscription)
    {
        if (subscription.Ended)
            return;
        try
        {
            subscription.Update(Step);
            subscription.Failing = false;
        }
        catch (Exception error)
        {
            // A lasting failure is logged once, not thirty times a second.
            if (!subscription.Failing)
                Log.Error("An update failed; the others go on", error);
            subscription.Failing = true;
        }
    }

    private sealed class Subscription(UpdateOrder order, Action<double> update) : IDisposable
    {
        public UpdateOrder Order { get; } = order;
        public Action<double> Update { get; } = update;
        public bool Ended { get; private set; }
        public bool Failing { get; set; }

        public void Dispose() => Ended = true;
    }
}
