using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>A building that keeps goods, and tells the town's hints how full it is.</summary>
public class BuildingWorkStorage : BuildingWork
{
    public virtual Inventory? GetInventory() => null;
    public virtual int GetCapacity() => 1;
    public virtual void SetLevel(int value) { }
    public virtual StorageData? GetNext() => null;
    public virtual bool IsLast() => false;

    public virtual bool CanBeUpgraded() =>
        GetNext() is { } next && next.capacity != GetCapacity() && next.material.TrueForAll(need => AssetHelper.GetCount(need.id) >= need.count);

    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_storage", this);

    public void ChangeState()
    {
        float fill = GetInventory()?.GetCharge(GetCapacity()) ?? 0;
        bool upgradable = CanBeUpgraded();
        Set(TownStateID.BUILDING_STORAGE_FULL, fill >= 1);
        Set(TownStateID.BUILDING_STORAGE_UP_TO_90, fill >= .9f);
        Set(TownStateID.BUILDING_STORAGE_CAN_UPGRADE, upgradable);
        Set(TownStateID.BUILDING_STORAGE_CAN_NOT_UPGRADE, !upgradable);

        static void Set(TownStateID fact, bool value) => TownState.Instance.SetValue(fact, value);
    }
}

public class BuildingWorkBarn : BuildingWorkStorage
{
    static StorageData? NextStep => GameDatabase.Instance.barn_storage.Find(step => step.level == User.me.info.Barn + 1);

    public override Inventory GetInventory() => User.me.barn;
    public override int GetCapacity() => User.me.info.GetBarnCapacity();
    public override void SetLevel(int value) => User.me.info.Barn = value;
    public override StorageData? GetNext() => NextStep ?? GameDatabase.Instance.barn_storage.LastOrDefault();
    public override bool IsLast() => NextStep == null;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        GameEvent.Receive(GameEvent.BEHAVIOUR.STORAGE_UPDATE, GameEvent.BEHAVIOUR.GOODS_OBTAIN).Subscribe(_ => BounceOnGain()).AddTo(this);
        GameEvent.onStorageUpdate.Subscribe(_ => ChangeState()).AddTo(this);
        ChangeState();
    }

    void BounceOnGain()
    {
        if (!Object.IsTweening()) Object.PunchScale(new(.04f, -.05f, .04f), .5f, vibrato: 6);
    }
}
