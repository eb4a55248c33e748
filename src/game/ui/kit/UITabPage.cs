using Engine;

namespace TOWN;

/// <summary>A page of a popup with tabs, or a sheet that such pages share.</summary>
public abstract class UITabPage : Component
{
    protected static GameSparksContents Services => GameSparksContents.Instance;

    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();

    /// <summary>What the mark of its tab says; null for no mark.</summary>
    public virtual string? Badge => null;

    public bool IsOpen => Object.Active;

    public virtual void Open() => Object.Active = true;
    public virtual void Close() => Object.Active = false;

    /// <returns>False when the page has used the key itself.</returns>
    public virtual bool Esc() => true;

    /// <summary>A player's picture has arrived.</summary>
    public virtual void UpdateProfile() { }

    /// <summary>Fills the template TimeLeft.</summary>
    protected void ShowTimeLeft(long endSeconds, string explanation, Action? onEnd = null) => Widgets
        .SetCountdown("txt_time", Deadline.EpochSeconds(endSeconds, null), onEnd)
        .SetText("txt_time_is", Localization.Get(explanation));
}
