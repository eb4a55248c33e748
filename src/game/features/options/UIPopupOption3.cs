using Engine;
using TOWN.OPTION;

namespace TOWN
{
    /// <summary>The settings: a page for each tab. A page stores what it still holds when it closes.</summary>
    public class UIPopupOption3 : UIPopup
    {
        public int default_tap;
        public List<Tap> tap_list = [];
        public UITabs tabs = null!;
        [Runtime] public int current_tap_index = UITabs.None;

        public override void Open()
        {
            Begin();
            tabs.onSelect = OnSelectTap;
            SelectTap(default_tap);
            RefreshBadge();
        }

        public void OpenAccount()
        {
            Open();
            SelectTap(tap_list.FindIndex(tap => tap.page is UIPopupOption3_PageInfo));
        }

        public void OnSelectTap(int index)
        {
            if (index != current_tap_index) SelectTap(index);
        }

        public void SelectTap(int index)
        {
            tabs.Show(current_tap_index = index);
            foreach (var (number, tap) in tap_list.Index())
            {
                if (number == index) tap.page.Open(this);
                else tap.page.Close();
            }
        }

        public void RefreshBadge()
        {
            foreach (var (number, tap) in tap_list.Index())
                tabs.SetMark(number, tap.badge_id != "" && BadgeBuilder.Check(tap.badge_id));
        }

        public override void Esc()
        {
            if (current_tap_index != UITabs.None && !tap_list[current_tap_index].page.Esc()) return;
            SceneTown.BuildingLandUnselect();
            Close();
        }

        // Also when the town reloads or the player quits with the settings open.
        protected override void OnDisable()
        {
            foreach (var tap in tap_list) tap.page.Close();
            current_tap_index = UITabs.None;
        }
    }
}

namespace TOWN.OPTION
{
    [Record]
    public class Tap
    {
        public UIPageOption page = null!;
        /// <summary>The badge that marks the tab; empty for none.</summary>
        public string badge_id = "";
    }

    /// <summary>What one tab shows.</summary>
    public class UIPageOption : Component
    {
        public SceneObject root = null!;
        [Runtime] public UIPopupOption3 parent = null!;

        public void Open(UIPopupOption3 popup)
        {
            parent = popup;
            root.Active = true;
            OnOpen();
        }

        public void Close()
        {
            if (root == null || !root.Active) return;
            root.Active = false;
            OnClose();
        }

        public virtual void OnOpen() { }
        public virtual void OnClose() { }

        /// <summary>False when the back key has shut a panel of the page, and the popup stays.</summary>
        public virtual bool Esc() => true;
    }

    /// <summary>Choices of which one has its tick.</summary>
    [Record]
    public class ToggleGroup
    {
        public List<SceneObject> items = [];

        public int Index { get; private set; }

        public void Select(int index)
        {
            Index = index;
            Print();
        }

        public void Print()
        {
            foreach (var (number, item) in items.Index()) Tick(item, number == Index);
        }

        public static void Tick(SceneObject choice, bool on) => choice.GetWidgetHelper().SetActive("img_check", on);
    }
}
