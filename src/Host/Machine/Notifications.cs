namespace Storvane.Host;

/// <summary>
/// Reminders by number for those who are away: told when the minimised window is back. Whoever is here when one is due
/// needs none. A desktop keeps none for a program that has ended, so those of an earlier run are forgotten.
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
        loop.OnUpdate(UpdateOrder.World, _ => TakeDue());
        loop.Paused += paused =>
        {
            if (paused)
                return;
            foreach (var (title, text) in TakeDue())
                _show(title, text);
        };
    }

    /// <summary>Replaces an earlier one with the same number.</summary>
    public void Schedule(int id, string title, string text, TimeSpan delay) => _waiting[id] = (title, text, _now() + delay);

    public void Cancel(int id) => _waiting.Remove(id);

    private (string Title, string Text)[] TakeDue()
    {
        if (_waiting.Count == 0)
            return [];
        var now = _now();
        var due = _waiting.Where(pair => pair.Value.Due <= now).ToArray();
        foreach (var (id, _) in due)
            _waiting.Remove(id);
        return [.. due.Select(pair => (pair.Value.Title, pair.Value.Text))];
    }
}
