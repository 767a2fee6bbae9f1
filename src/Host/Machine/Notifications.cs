namespace Storvane.Host;

/// <summary>
/// Reminders by number, told when they are due, or when a minimised window is back. A desktop keeps none for a
/// program that has ended, so those of an earlier run are forgotten.
/// </summary>
public sealed class Notifications
{
    private readonly Dictionary<int, (string Title, string Text, DateTime Due)> _waiting = [];
    private readonly Func<DateTime> _now;
    private readonly Action<string, string> _show;

    /// <param name="show">Shows a title and a text to the reader.</param>
    public Notifications(FrameLoop loop, Action<string, string> show, Func<DateTime>? now = null)
    {
        _show = show;
        _now = now ?? (() => DateTime.UtcNow);
        loop.OnUpdate(UpdateOrder.World, _ => ShowDue());
    }

    /// <summary>Replaces an earlier one with the same number.</summary>
    public void Schedule(int id, string title, string text, TimeSpan delay) => _waiting[id] = (title, text, _now() + delay);

    public void Cancel(int id) => _waiting.Remove(id);

    private void ShowDue()
    {
        if (_waiting.Count == 0)
            return;
        var now = _now();
        foreach (var (id, (title, text, _)) in _waiting.Where(pair => pair.Value.Due <= now).ToArray())
        {
            _waiting.Remove(id);
            _show(title, text);
        }
    }
}
