using Engine;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkAirlift;

namespace TOWN;

/// <summary>The heliport's popup: the boxes, the flight, and two pages for the guest.</summary>
public partial class UIPopupHeliport : UIPopupAirlift<BuildingWorkHeliport>
{
    protected override GameEvent.BEHAVIOUR HelpArrived => SOCIAL_HELIPORT_HELP_ASSIST_MESSAGE;
    protected override GameEvent.BEHAVIOUR Filled => HELIPORT_FILL;
    protected override GameEvent.BEHAVIOUR HelpedClanMate => CLAN_HELP_HELIPORT;
    protected override GameEvent.BEHAVIOUR? HelpedFriend => HELP_FRIEND_HELIPORT;
    protected override GameEvent.BEHAVIOUR Sent => HELIPORT_COMPLETE;
    protected override string AssistKind => FirebaseChat.ASSIST_HELIPORT;
    protected override string RefreshPurpose => nameof(OnRecipeRefresh);
    protected override string SpeedUpPurpose => "vip 즉시완료";
    protected override int SpeedUpPrice => IsTutorial ? 0 : base.SpeedUpPrice;

    protected override List<Item> Earnings(BuildingWorkBoxes.ITEM order) =>
        [new(KZMType.Exp, order.total * AssetHelper.GetEXP(order.id))];

    public override void OpenState()
    {
        menu.Close();
        switch (work.state)
        {
            case STATE.CLOSE or STATE.READY:
                Show(ready);
                break;
            case STATE.DELIVERY:
                ShowWait("1405 In flight", "1406 The helicopter is on its way.");
                break;
            case STATE.VIP_LEAVING:
                ShowWait("1409 VIP departed", "1410 The VIP is leaving.");
                break;
            case STATE.REWARD:
                Show(reward);
                break;
            case STATE.VIP_READY when work.vip_guest == null:
                OnClose();
                break;
            case STATE.VIP_READY:
                ShowWishes();
                break;
            case STATE.VIP_REWARD:
                ShowFarewell();
                break;
        }
    }

    void ShowWait(string title, string desc)
    {
        Show(delivery);
        delivery.GetWidgetHelper().SetText("txt_head", Localization.Get(title))
            .SetText("txt_desc", Localization.Get(desc));
    }

    protected override void Show(SceneObject page)
    {
        vip_fill.main.Active = page == vip_fill.main;
        vip_reward.main.Active = page == vip_reward.main;
        base.Show(page);
    }

    protected override void Refresh()
    {
        base.Refresh();
        if (vip_fill.main.Active) vip_fill.Refresh(work.guest);
    }

    protected override void UpdateTimer()
    {
        base.UpdateTimer();
        if (vip_fill.main.Active) FollowLine();
        if (ready.Active) work.NeedRefresh();
    }

    protected override void OnSpedUp() => OnClose();

    public void OnCheckReward() => OnClose();
}
