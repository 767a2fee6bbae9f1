namespace Storvane.Host;

/// <summary>Brings the program's life-cycle to a plain class: first run, every frame, enabled or not, paused or resumed.</summary>
public sealed class LifecycleHook
{
    private readonly FrameLoop _loop;
    private readonly Action? _onStart;
    private readonly Action? _onUpdate;
    private readonly Action<bool>? _onActiveChanged;
    private readonly Action<bool>? _onPause;
    private IDisposable? _updates;
    private bool _started;

    public LifecycleHook(
        FrameLoop loop,
        Action? onStart = null,
        Action? onUpdate = null,
        Action<bool>? onActiveChanged = null,
        Action<bool>? onPause = null)
    {
        (_loop, _onStart, _onUpdate, _onActiveChanged, _onPause) = (loop, onStart, onUpdate, onActiveChanged, onPause);
        _updates = loop.OnUpdate(UpdateOrder.World, _ => Run());
        if (onPause is not null)
            loop.Paused += onPause;
        onActiveChanged?.Invoke(true);
    }

    /// <summary>Ends all calls. The last one says that the hook is disabled.</summary>
    public void Destroy()
    {
        if (_updates is null)
            return;
        _updates.Dispose();
        _updates = null;
        _loop.Paused -= _onPause;
        _onActiveChanged?.Invoke(false);
    }

    private void Run()
    {
        if (!_started)
        {
            _started = true;
            _onStart?.Invoke();
        }
        _onUpdate?.Invoke();
    }
}
