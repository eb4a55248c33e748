using System.Collections;
using Engine;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkCruise;

namespace TOWN;

// Sending the ship off with its rewards, and fetching it back for cash.
public partial class UIPopupCruise
{
    public void OnSend()
    {
        if (work.Data is not { } voyage) return;
        menu.Close();
        if (!SceneTown.owner) Say("701 Not possible in this town.");
        else if (IsHelpWaiting() || shutter.Object.Active) return;
        else if (work.IsAllClear())
        {
            GameEvent.Publish(CRUISE_FULL_BOX_SEND, count: 1);
            GameEvent.Publish(DELIVERY_ORDER, work.building.ID, 1);
            Send();
        }
        else
        {
            send.Active = true;
            PaintTiers(send_tiers, voyage);
            // What a friend has brought just now is heard of while the player reads.
            if (work.Helps.Any()) GameEvent.Publish(MESSAGE_SYNC);
        }
    }

    /// <summary>What friends have brought must be taken in first; it would be left behind. It points to that.</summary>
    bool IsHelpWaiting()
    {
        var uncollected = work.Helps.Where(help => help.IsClear() && !work.Order(help.help_index).complete).ToList();
        if (uncollected.Count == 0) return false;
        foreach (var help in uncollected) BoxCell.Shake(BoxCell.Crate(recipes[help.help_index]));
        Say("401 Fill or collect the marked...");
        return true;
    }

    public void OnSendClose()
    {
        send.Active = false;
        GameEvent.Publish(ADV_INTERSTITIAL_CHECK);
    }

    public void Send()
    {
        if (work.state != STATE.WAIT || work.Data is not { } voyage) return;
        send.Active = false;
        // It may have come while the player was asked.
        if (IsHelpWaiting()) return;
        var earned = work.Earned(work.GetClearCount());
        if (earned.Count > 0) Reward(earned, withExtras: voyage.Type == Special && work.IsAllClear());
        work.SetTravelTime();
        work.Depart();
        StartRoutine(SeeOff());
        LogEvent.SendAction("cruise_use");
    }

    IEnumerator SeeOff()
    {
        yield return Roll(from: shutter.Size.Y, to: 0);
        OnClose();
    }

    void Reward(List<Item> shown, bool withExtras)
    {
        const int Percent = 100;
        if (withExtras && SceneTownReward.Instance != null)
            shown.AddRange(SceneTownReward.Instance.CruiseComplete(Dice.Range(0, Percent))
                .Select(extra => new Item(extra.id, 1)));
        foreach (var item in shown) GameEvent.Obtain(item.id, item.count);

        LogEventHelper.Rewards(shown, this).AddTimeStamp().Send(immediate: false);
        UIPopupReward.Popup().SetTitle(Localization.Get("400 Voyage rewards")).AddList(shown).SetSave(false).Open(true, false);
    }

    /// <summary>What is charged is the price at the moment of the answer.</summary>
    public void OnQuickTravel()
    {
        if (work.state != STATE.TRAVEL) return;
        Cash.AskToFinish(TimeControl.Instance.toCash(Left), () =>
        {
            if (work.state != STATE.TRAVEL) return;
            int price = TimeControl.Instance.toCash(Left);
            work.time -= Left;
            work.Save(false);
            Cash.Spend(price, "유람선 즉시완료", 0, this);
        });
    }
}
