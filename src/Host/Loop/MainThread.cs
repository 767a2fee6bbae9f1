using System.Collections.Concurrent;

namespace Storvane.Host;

/// <summary>Brings awaited work back to the main thread: it continues at the start of the next frame.</summary>
public sealed class MainThread : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Work, object? State)> _waiting = new();
    private readonly int _thread = Environment.CurrentManagedThreadId;

    public override void Post(SendOrPostCallback work, object? state) => _waiting.Enqueue((work, state));

    public override void Send(SendOrPostCallback work, object? state)
    {
        if (Environment.CurrentManagedThreadId == _thread)
        {
            work(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(_ =>
        {
            try { work(state); }
            finally { done.Set(); }
        }, null);
        done.Wait();
    }

    /// <summary>Does heavy work beside the frames and goes on with its result in a later one; at once where no frames run.</summary>
    public static void Beside<T>(Func<T> work, Action<T> goOn)
    {
        if (Current is MainThread)
            GoOnLater();
        else
            goOn(work());

        async void GoOnLater()
        {
            // Quick work may be done before it is awaited; it waits for a later frame all the same.
            const ConfigureAwaitOptions later = ConfigureAwaitOptions.ForceYielding | ConfigureAwaitOptions.ContinueOnCapturedContext;
            goOn(await Task.Run(work).ConfigureAwait(later));
        }
    }

    /// <summary>Lets work go on by itself. That it was cancelled is its own affair; any other error is logged.</summary>
    public static async void LetRun(Task work)
    {
        try
        {
            await work;
        }
        catch (OperationCanceledException)
        {
        }
        catch (Exception error)
        {
            Log.Error("Work that ran by itself failed", error);
        }
    }

    /// <summary>Until the answer is disposed of, what this thread awaits comes back to it.</summary>
    public Visit Enter()
    {
        var before = Current;
        SetSynchronizationContext(this);
        return new Visit(before);
    }

    /// <summary>Continues what had arrived by now; what that posts waits for the next frame.</summary>
    public void Continue()
    {
        for (var count = _waiting.Count; count > 0 && _waiting.TryDequeue(out var next); count--)
        {
            try
            {
                next.Work(next.State);
            }
            catch (Exception error)
            {
                Log.Error("Awaited work failed", error);
            }
        }
    }

    public readonly struct Visit(SynchronizationContext? before) : IDisposable
    {
        public void Dispose() => SetSynchronizationContext(before);
    }
}
