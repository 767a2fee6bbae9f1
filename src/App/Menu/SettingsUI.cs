using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>What the settings page shows: how the story is played, who reads it, or both.</summary>
[Flags]
public enum SettingsSections
{
    Game = 1,
    User = 2,
    General = Game | User,
}

/// <summary>The page of the settings and of the reader's account.</summary>
public sealed class SettingsUI : MenuSheet
{
    public SettingsUI() : base("MENU_SETTINGS")
    {
        var sections = new Column { Gap = Theme.Padding, Padding = new Edges(Theme.Step, 0) };
        sections.Add(Game, User);
        Add(new ScrollView(sections) { Grow = 1 });
    }

    public GameSettingsUI Game { get; } = new();
    public UserSettingsUI User { get; } = new();

    public override string Code => Sections switch { SettingsSections.User => "us", SettingsSections.Game => "gs", _ => "gns" };

    /// <summary>The reader sees at once what the settings do to the story.</summary>
    public override bool ShowsStory => true;

    public SettingsSections Sections
    {
        get;
        set
        {
            field = value;
            Game.Visible = value.HasFlag(SettingsSections.Game);
            User.Visible = value.HasFlag(SettingsSections.User);
            Title = value == SettingsSections.User ? "MENU_PROFILE" : "MENU_SETTINGS";
        }
    }
}
