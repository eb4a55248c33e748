using Engine;
using TOWN;

/// <summary>
/// Base of every popup. A popup is open exactly while its object is active. Its <c>Open</c> fills the widgets and calls
/// <see cref="Begin()"/>; every way out ("Close", "OnClose", <see cref="Esc"/>) ends in <see cref="End"/>.
/// </summary>
public class UIPopupBase : Component
{
    /// <summary>What opening and closing do to the rest of the screen.</summary>
    [Record]
    public class MAIN
    {
        internal UIPopupBase owner = null!;

        /// <summary>Opening hides the HUD page.</summary>
        public bool title_show = true;
        /// <summary>What closing switches off: the popup's own object unless the layout names another.</summary>
        public SceneObject main { get => field != null ? field : owner.Object; set; } = null!;
        /// <summary>Parts that the popup's own code shows and hides.</summary>
        public SceneObject[] list = [];

        public void Open()
        {
            if (title_show && UIPageManager.Instance != null)
            {
                UI.BaseObjectMovement.EndSparkles();
                UIPageManager.Instance.Open(-1);
            }
            if (UIPopupRoot.Instance == null) return;
            UIPopupRoot.Instance.CloseSameParent(main);
            UIPopupRoot.Instance.Raise(main);
        }

        public void Close(bool default_page)
        {
            main.Active = false;
            if (!default_page) return;
            if (RestorePage && UIPageManager.Instance != null && !UIPopupRoot.Instance.IsOpen()) UIPageManager.Instance.Default();
            RestorePage = true;
        }
    }

    /// <summary>A scripted tutorial step runs: prices count as 0 and stocks as sufficient.</summary>
    public static bool IsTutorial;
    /// <summary>Cleared to keep the HUD hidden at the next <c>End(true)</c>, which sets it again.</summary>
    public static bool RestorePage = true;

    static UIPopupBase() => World.Emptied += static () => (IsTutorial, RestorePage) = (false, true);

    public UIPopupBase() => main = new();

    /// <summary>The back key goes to the open popup with the highest; among equals to the foremost.</summary>
    public int priority = 1;
    /// <summary>It may stay open with nothing to be seen. Any other popup that does so is closed, since it would block the town.</summary>
    public bool may_hide;

    public MAIN main
    {
        get;
        set
        {
            field = value;
            value.owner = this;
        }
    }

    public bool title_show { get => main.title_show; set => main.title_show = value; }

    /// <summary>The popup's widgets by name.</summary>
    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();

    public void Begin() => main.Open();

    /// <summary>Closes the popup; with <paramref name="default_page"/> the HUD returns once no other is open.</summary>
    public void End(bool default_page = true)
    {
        main.Close(default_page);
        OnEnd();
    }

    /// <summary>Closes the popup and leaves the page behind it as it is; the HUD returns where there is none.</summary>
    protected void EndOverPage() => End(UIPageManager.Instance.Current < 0);

    /// <summary>The back key has reached this popup. One that it should close overrides this.</summary>
    public virtual void Esc() => SceneTown.BuildingLandUnselect();

    public virtual void OnEnd() { }
}

/// <summary>A popup that only opens and closes: its buttons, the back key and a popup opening beside it all end in <see cref="Close"/>.</summary>
public class UIPopup : UIPopupBase
{
    public virtual void Open() => Begin();
    public virtual void Close() => End(true);
    public virtual void OnClose() => Close();
    public override void Esc() => Close();
}
