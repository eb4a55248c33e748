using USER;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkAirlift;

namespace TOWN;

/// <summary>
/// The airport's popup. After the parcels of the boxes comes that of the bonus, on a page of its own.
/// </summary>
public class UIPopupAirport : UIPopupAirlift<BuildingWorkAirport2>
{
    protected override GameEvent.BEHAVIOUR HelpArrived => SOCIAL_AIRPORT_HELP_ASSIST_MESSAGE;
    protected override GameEvent.BEHAVIOUR Filled => AIRPORT_FILL;
    protected override GameEvent.BEHAVIOUR HelpedClanMate => CLAN_HELP_AIRPORT;
    protected override GameEvent.BEHAVIOUR? HelpedFriend => HELP_FRIEND_AIRPORT;
    protected override GameEvent.BEHAVIOUR Sent => AIRPORT_COMPLETE;
    protected override string AssistKind => FirebaseChat.ASSIST_AIRPORT;
    protected override string RefreshPurpose => "공항 레시피 변경";
    protected override string SpeedUpPurpose => "공항 즉시완료";

    protected override STATE AfterCollecting => work.bonus_reward.complete ? STATE.READY : STATE.BONUS_REWARD;

    protected override List<Item> Earnings(BuildingWorkBoxes.ITEM order) =>
        [new(KZMType.Exp, order.total * BuffHelper.BonusExpInAirport(User.me, AssetHelper.GetEXP(order.id), Now))];

    protected override List<Item> Extras(SceneTownReward events) =>
        SceneTown.owner ? events.AirportBoxFill() : events.AirportHelpAssist();

    protected override BuildingWorkBoxes.ITEM? RewardAt(int index) =>
        work.state == STATE.BONUS_REWARD && index == 0 ? work.bonus_reward : base.RewardAt(index);

    public override void Open(BuildingWorkAirport2 work)
    {
        base.Open(work);
        if (work.state == STATE.DELIVERY) GameEvent.Publish(POPUP_AIRPORT_DELIVERY_OPEN);
        if (work.state == STATE.READY) GameEvent.Publish(POPUP_AIRPORT_READY_OPEN);
    }

    public override void OpenState()
    {
        if (work.state == STATE.BONUS_REWARD && work.bonus_reward.complete)
        {
            work.state = STATE.READY;
            work.SelectRecipe();
            Changed();
        }
        bool bonus = work.state == STATE.BONUS_REWARD, back = bonus || work.state == STATE.REWARD;
        Show(back ? reward : work.state == STATE.DELIVERY ? delivery : ready);
        if (!back) return;
        reward.GetWidgetHelper().SetText("txt_news", Localization.Get(bonus ? "airport.bonus" : "airport.back"));
        if ((bonus || !work.isRewardCheck) && !isPlayRewardEndTween) StartRoutine(LiftBanner());
        work.isRewardCheck = true;
    }

    protected override void OnSent() => LogEvent.SendAction("airport_use");

    protected override void EndCollecting()
    {
        base.EndCollecting();
        GameEvent.Publish(ADV_INTERSTITIAL_CHECK);
    }
}
