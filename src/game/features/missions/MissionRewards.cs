using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>Paying, showing and logging the rewards of missions, goals and achievements.</summary>
static class MissionRewards
{
    public static List<RewardData> Paid(this List<RewardData> rewards) => rewards.FindAll(reward => reward.count > 0);
    public static List<Item> AsItems(this List<RewardData> rewards) =>
        rewards.ConvertAll(one => new Item(one.id, one.count));
    public static bool IsCash(int id) => id == (int)KZMType.BlueStone;
    public static Vector3 PlaceOf(SceneObject widget) => UIPosition.Instance.GetLocalPosition(widget);

    /// <summary>Grants rewards, which fly from a widget to their counters. Boxes are opened, and what was in them is shown.</summary>
    public static void Pay(List<RewardData> rewards, SceneObject from, Action<RewardData>? paid = null)
    {
        var boxes = rewards.Paid().ToLookup(reward => reward.id.Is(KZMType.Gacha));
        foreach (var reward in boxes[false])
        {
            GameEvent.Obtain(reward.id, reward.count, PlaceOf(from));
            paid?.Invoke(reward);
        }
        if (boxes[true].SelectMany(Unpack).ToList() is { Count: > 0 } contents)
            UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(contents).Open(false);
    }

    /// <summary>Pays a mission of the player's list, which leaves the list with that.</summary>
    public static void Settle(MissionData mission, SceneObject from)
    {
        Pay(mission.rewards, from);
        Retire(mission.id);
    }

    public static void Retire(int id)
    {
        USER.User.me.mission.Reward(id, true);
        GameEvent.Publish(GameEvent.BEHAVIOUR.MISSION_REWARD, id, 1);
    }

    /// <summary>What a box holds, drawn now; anything else stands for itself.</summary>
    public static List<Item> Unpack(RewardData reward) => reward.id.Is(KZMType.Gacha)
        ? GachaHelper.MakeListByItem(reward.id, reward.count)
            .ConvertAll(item => new Item(item.id, Math.Max(1, item.count)))
        : [new(reward.id, reward.count)];

    public static void Paint(UIWidgetHelper cell, RewardData reward) =>
        cell.SetAtlasImage("img_icon", AssetHelper.GetResource(reward.id)).SetText("txt_count", $"{reward.count:N0}");

    public static void ShowName(int id, SceneObject target) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(id)).End().Show(target, new(0, 50, 0));

    public static void LogCash(string purpose, int count, object payer, int? id = null) =>
        Cash.Gain(count, purpose, payer).AddID(id).Send(immediate: true);

    /// <summary>Cash is reported at once and with its purpose, anything else with the next batch.</summary>
    public static void Log(string purpose, RewardData reward, object payer)
    {
        if (IsCash(reward.id))
        {
            LogCash(purpose, reward.count, payer);
            return;
        }
        LogEvent.GetGameLogItem().AddString("type", $"{AssetHelper.GetBehaviour(reward.id, obtain: true)}")
            .AddNumber("count", reward.count).AddNumber("total", AssetHelper.GetCount(reward.id))
            .AddClass(payer).AddTimeStamp().AddID(reward.id).Send(immediate: false);
    }
}
