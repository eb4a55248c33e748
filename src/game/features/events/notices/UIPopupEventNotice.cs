using Engine;
using TOWN;

/// <summary>One thing that an event gives. Only its two buttons close it.</summary>
public class UIPopupEventNotice : UIPopup
{
    [Runtime] public int item_id, item_count;

    public static UIPopupEventNotice? Popup() => UIPopupRoot.Activate<UIPopupEventNotice>("town_event_notice");

    public UIPopupEventNotice SetItem(int id, int count)
    {
        item_id = id;
        item_count = count;
        return this;
    }

    public override void Open()
    {
        Widgets.SetItem("wdg_item", item_id, item_count);
        Begin();
    }

    public void OnReward()
    {
        MissionRewards.Pay([new(item_id, item_count, 0)], Widgets.GetObject("wdg_item")!);
        Close();
    }

    public override void Esc() { }
}

namespace TOWN
{
    /// <summary>A greeting by name, which tells what theme has begun.</summary>
    public class UIPopupOpenEvent : UIPopup
    {
        public Widget root = null!;
        public Label name = null!;

        public override void Open()
        {
            root.Alpha = 0;
            name.Text = USER.User.me.info.name;
            int theme = EventManager.Instace.GetLatestActiveMainEvent();
            Widgets.SetActive("wdg_theme", theme > 0).SetAtlasImage("img_banner", $"banner_{Math.Max(1, theme)}")
                .SetText("txt_theme", Localization.Format("events.theme_began", EventManager.Instace.GetEventName(theme)));
            Begin();
            root.Object.Get<Tween>()?.PlayFromStart();
        }
    }
}
