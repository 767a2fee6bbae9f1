using Storvane.Host;

namespace Storvane.App;

/// <summary>A page of the menu. It says itself what the menu shows around it; <see cref="MenuUI"/> only opens and closes it.</summary>
public abstract class MenuPage : Column
{
    protected MenuPage()
    {
        Visible = false;
        FadeTime = Theme.Gentle;
    }

    /// <summary>Names the page in crash reports.</summary>
    public abstract string Code { get; }

    /// <summary>False for a page that stays open until the reader has chosen something on it.</summary>
    public virtual bool IsClosable => true;

    /// <summary>Whether the story stays in sight behind the page, only slightly dimmed.</summary>
    public virtual bool ShowsStory => false;

    /// <summary>Whether the rubies show above the page.</summary>
    public virtual bool ShowsRubies => false;

    /// <summary>Whether the tickets show above the page.</summary>
    public virtual bool ShowsTickets => false;

    /// <summary>Tells the page whether the back button leads to the main menu.</summary>
    public virtual void SetBackButtonVisible(bool visible)
    {
    }
}
