/*
 * Shows the reader's id on a button that copies it, above buttons whose actions are set through
 * SetButton. The id and a notice share one overlay. A tap on the id fills the clipboard and starts
 * a countdown, from which Tick works out the opacity of both labels.
 */
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The reader's id, name and language.</summary>
public sealed class UserSettingsUI : Column
{
    public enum ButtonID
    {
        ChangeName,
        Language,
    }

    private const float NoticeTime = 1.5f;
    private static readonly ButtonLook Field = new(Theme.Field, Theme.Paper);

    private readonly Label _userId = new("", Theme.Small) { Wraps = false, MinSize = 14, Vertical = Align.Center };
    private readonly Icon _copy = new(Icons.Copy, Theme.Mist, 4 * Theme.Step);
    private readonly Label _notice =
        new("SETTING_ID_COPIED", Theme.Small with { Color = Theme.Amber }) { Wraps = false, MinSize = 14, Vertical = Align.Center };

    /// <summary>
    /// Filled by the constructor; SetButton throws for an id that has no entry, so a new ButtonID
    /// also needs an AddButton call.
    /// </summary>
    private readonly Dictionary<ButtonID, Button> _buttons = [];
    /// <summary>
    /// The bare id, kept apart from the label's text so that the clipboard doesn't get the prefix.
    /// </summary>
    private string _id = "";
    private float _noticeTime;

    public UserSettingsUI()
    {
        LocalizedText.LocalizeLabel(_notice);
        var words = new Overlay { Grow = 1, Vertical = Align.Center };
        words.Add(_userId, _notice);
        var row = new Row();
        row.Add(words, _copy);
        var id = new Button(Field, Copy) { Height = Theme.Touch, Padding = new Edges(2.5f * Theme.Step, 0) };
        id.Add(row);
        Add(id);
        AddButton(ButtonID.ChangeName, "SETTING_CHANGE_NAME");
        AddButton(ButtonID.Language, "SETTING_LANGUAGE");
    }

    public void SetUserId(string id)
    {
        _id = id;
        _userId.Text = "UserID: " + id;
    }

    /// <summary>Sets what a button does; null hides it.</summary>
    public void SetButton(ButtonID id, Action? clicked)
    {
        _buttons[id].Visible = clicked is not null;
        _buttons[id].Clicked = clicked;
    }

    protected override void Tick(Input input, float seconds)
    {
        // The factor 3 keeps the notice at full strength until a third of a second is left, and
        // then fades it: at 1.5 seconds 4.5 is capped to 1, while at 0.1 the notice has 0.3 and
        // the id 0.7.
        _noticeTime = Math.Max(0, _noticeTime - seconds);
        // The notice replaces the id for a moment.
        _notice.Opacity = Math.Min(1, 3 * _noticeTime);
        _userId.Opacity = 1 - _notice.Opacity;
        base.Tick(input, seconds);
    }

    private void Copy()
    {
        Desktop.Clipboard = _id;
        // Set rather than added to, so a second tap restarts the notice instead of lengthening it.
        _noticeTime = NoticeTime;
    }

    private void AddButton(ButtonID id, string key) => Add(_buttons[id] = LocalizedText.Button(key, ButtonLook.Plain, null));
}
