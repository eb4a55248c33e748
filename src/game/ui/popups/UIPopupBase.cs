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

        /// <summary>The HUD page that was still there behind open popups when one over them hid it; -1 for none.</summary>
        internal static int covered = -1;
        /// <summary>A popup has closed under others: whichever of them ends last need not know of the HUD.</summary>
        internal static bool owes_page;
        bool _hides;

        public void Open()
        {
            if (title_show && UIPageManager.Instance != null) HidePage(UIPageManager.Instance);
            if (UIPopupRoot.Instance == null) return;
            UIPopupRoot.Instance.CloseSameParent(main);
            UIPopupRoot.Instance.Raise(main);
        }

        void HidePage(UIPageManager pages)
        {
            _hides = true;
            UI.BaseObjectMovement.EndSparkles();
            if (pages.Current < 0) return;
            covered = UIPopupRoot.Instance != null && UIPopupRoot.Instance.IsOpenBeside(owner) ? pages.Current : -1;
            pages.Open(-1);
        }

        public void Close(bool default_page)
        {
            main.Active = false;
            _hides = false;
            UncoverPage();
            if (!default_page) return;
            if (RestorePage && UIPageManager.Instance != null)
            {
                owes_page = UIPopupRoot.Instance.IsOpen();
                if (!owes_page) UIPageManager.Instance.Default();
            }
            RestorePage = true;
        }

        /// <summary>Once a frame, so that a popup that leads to another does not let the HUD flash up between them.</summary>
        internal static void ReturnOwedPage()
        {
            if (!owes_page || UIPopupRoot.Instance.IsOpen()) return;
            owes_page = false;
            if (UIPageManager.Instance.Current < 0 && !TownState.Instance.GetValue((int)TownStateID.CHAPTER_ADVANCE, 0)) UIPageManager.Instance.Default();
        }

        /// <summary>Whether an open popup has hidden the HUD, which it will bring back itself.</summary>
        internal static bool KeepsPageAway => UIPopupRoot.Instance.IsOpen(static popup => popup.main._hides);

        // What lies behind has left the HUD alone, and so will not bring it back.
        static void UncoverPage()
        {
            if (covered < 0 || !RestorePage || KeepsPageAway) return;
            if (UIPageManager.Instance.Current < 0) UIPageManager.Instance.Open(covered);
            covered = -1;
        }
    }

    /// <summary>A scripted tutorial step runs: prices count as 0 and stocks as sufficient.</summary>
    public static bool IsTutorial;
    /// <summary>Cleared to keep the HUD hidden at the next <c>End(true)</c>, which sets it again.</summary>
    public static bool RestorePage = true;

    static UIPopupBase() => World.Emptied += static () => (IsTutorial, RestorePage, MAIN.covered, MAIN.owes_page) = (false, true, -1, false);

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
