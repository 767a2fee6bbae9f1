using System.Text.Json;

namespace Storvane.Host;

/// <summary>
/// Reminders for readers who were away, each with a number. One that has become due is shown when the minimised window is restored or
/// the program starts again. One that becomes due while the window is open is dropped.
/// </summary>
public sealed class Notifications
{
    private const string Key = "reminders";

    private readonly Preferences _preferences;
    private readonly Dictionary<int, Reminder> _waiting;
    private readonly Func<DateTime> _now;

    /// <param name="show">Shows a title and a text to the reader.</param>
    public Notifications(FrameLoop loop, Preferences preferences, Action<string, string> show, Func<DateTime>? now = null)
    {
        (_preferences, _now) = (preferences, now ?? (() => DateTime.UtcNow));
        _waiting = Read(preferences.GetText(Key, "{}"));
        loop.OnUpdate(UpdateOrder.World, _ => TakeDue());
        loop.Paused += paused =>
        {
            if (!paused)
                ShowDue();
        };
        ShowDue();

        void ShowDue()
        {
            foreach (var reminder in TakeDue())
                show(reminder.Title, reminder.Text);
        }
    }

    /// <summary>Replaces an earlier one with the same number.</summary>
    public void Schedule(int id, string title, string text, TimeSpan delay)
    {
        _waiting[id] = new Reminder(title, text, _now() + delay);
        Save();
    }

    public void Cancel(int id)
    {
        if (_waiting.Remove(id))
            Save();
    }

    private Reminder[] TakeDue()
    {
        if (_waiting.Count == 0)
            return [];
        var now = _now();
        var due = _waiting.Where(pair => pair.Value.Due <= now).ToArray();
        foreach (var (id, _) in due)
            Cancel(id);
        return [.. due.Select(pair => pair.Value)];
    }

    private static Dictionary<int, Reminder> Read(string saved)
    {
        try
        {
            return JsonSerializer.Deserialize<Dictionary<int, Reminder>>(saved) ?? [];
        }
        catch (JsonException error)
        {
            Log.Warn("The saved reminders are damaged and dropped", error);
            return [];
        }
    }

    private void Save()
    {
        _preferences.Set(Key, JsonSerializer.Serialize(_waiting));
        _preferences.Save();
    }

    private sealed record Reminder(string Title, string Text, DateTime Due);
}
