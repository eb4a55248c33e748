using Engine;
using USER;

namespace TOWN;

/// <summary>The catch of a boat, taken piece by piece. What is left waits in the boat.</summary>
public class UIPopupFishingReward : UIPopupFishingDialog
{
    public SceneObject[] slots = [];

    IData data = null!;
    BuildingWorkFishing work = null!;
    Action? onComplete;

    public UIPopupFishingReward SetData(IData boat)
    {
        data = boat;
        return this;
    }

    public UIPopupFishingReward SetWork(BuildingWorkFishing port)
    {
        work = port;
        return this;
    }

    public UIPopupFishingReward SetComplete(Action action)
    {
        onComplete = action;
        return this;
    }

    public void Open()
    {
        Show();
        SetRewardItems();
    }

    static bool IsTaken(IData reward) => reward.GetBoolean("get") == true;
    static Item ItemOf(IData reward) => new(reward.GetInt("id") ?? 0, reward.GetInt("count") ?? 0);

    void SetRewardItems()
    {
        var caught = data.Catch;
        foreach (var (index, slot) in slots.Index())
        {
            slot.Active = index < caught.Count;
            if (slot.Active) BoxCell.PaintParcel(slot, ItemOf(caught[index]), IsTaken(caught[index]));
        }
    }

    public void OnSelectItem(SceneObject slot)
    {
        var caught = data.Catch;
        if (caught.ElementAtOrDefault(StringUtility.GetIndex(slot.Name)) is not { } reward || IsTaken(reward)) return;
        var item = ItemOf(reward);
        if (!AssetHelper.CheckRoom(item.id)) return;

        List<Item> gains =
            [item, .. SceneTownReward.Instance != null ? SceneTownReward.Instance.FishingComplete() : []];
        foreach (var gain in gains) GameEvent.Obtain(gain.id, gain.count, UITools.GetPosition(slot));
        if (item.id.IsCurrency(KZMType.BlueStone)) Cash.Gain(item.count, "낚싯배 보상", this).Send(immediate: true);
        reward.AddBoolean("get", true);
        data.AddDataList("rewards", caught);
        work.Save(false);

        SetRewardItems();
        if (!caught.TrueForAll(IsTaken)) return;
        onComplete?.Invoke();
        onComplete = null;
        OnClose();
    }
}
