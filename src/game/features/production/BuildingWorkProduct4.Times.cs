using static GameEvent.BEHAVIOUR;

namespace TOWN;

// All that moves the times of the queue, and the places that can be bought.
public partial class BuildingWorkProduct4
{
    /// <summary>Shelf places are priced as if a workshop began with so many.</summary>
    const int ShelfPricedFrom = 2;

    public const int SandglassFinished = 1, SandglassShortened = 2;

    public int SlotPrice => Prices.interval_product_slot_cost * (slot_capacity.count - Data.slot_start + 1);
    public int ShelfPrice => Prices.interval_complete_slot_cost * (complete_capacity.count - ShelfPricedFrom + 1);

    protected virtual string QuickLog => "공장 아이템생성 즉시완료";
    protected virtual string SlotLog => "공장 슬롯 확장";

    static TownGlobalSetting.PRODUCT Prices => TownGlobalSetting.Instance.product;

    bool CanHurry => entitys.Count > 0 && list.Count > 0 && !IsMaxComplete() && Now < list[0].time;

    /// <summary>Sets the jobs from one on each behind the other, the first of them at a moment.</summary>
    void Chain(int first, long moment)
    {
        foreach (var job in list.Skip(first))
        {
            job.start_time = moment;
            job.time = moment += GetDuration(job.data, job.duration, moment);
        }
    }

    void EndHeadAt(long moment)
    {
        list[0].time = moment;
        Chain(1, moment);
        if (entitys.Count > 0) GetItem(0).Set(list[0]);
        Save(false);
    }

    /// <summary>As if the head had begun just now. Not saved: a lesson calls this in every frame.</summary>
    public void HoldFirstJob()
    {
        if (entitys.Count == 0 || list.Count == 0) return;
        list[0].time = Now + GetDuration(list[0].data, list[0].duration, Now);
        GetItem(0).Set(list[0]);
    }

    public void QuickComplete()
    {
        if (!CanHurry) return;
        var head = list[0];
        long asked = Now;
        int price = PriceToFinish(head);
        if (UIPopupBase.IsTutorial)
        {
            GameEvent.Publish(CASH_USE);
            EndHeadAt(asked);
            return;
        }
        Cash.AskToFinish(price, () =>
        {
            // It may have finished by itself while the question stood.
            if (!CanHurry || list[0] != head) return;
            Cash.Spend(price, QuickLog, head.id, this);
            EndHeadAt(asked);
        });
    }

    /// <param name="state">Left alone when nothing happens.</param>
    public void UseSandglass(ref int state)
    {
        if (!CanHurry || !SpendSandglass()) return;
        long end = Math.Max(Now, list[0].time - SandglassSeconds);
        state = end > Now ? SandglassShortened : SandglassFinished;
        EndHeadAt(end);
    }

    public void SetComplete()
    {
        if (entitys.Count > 0) GetItem(0).time = Now;
    }

    public void AddSlotCapacity()
    {
        if (slot_capacity.count >= slot_capacity.total) return;
        int price = SlotPrice;
        Cash.AskToAddSlot(price, () =>
        {
            slot_capacity.count++;
            if (ui_popup != null) ui_popup.ShowQueue();
            Cash.Spend(price, SlotLog, Data.id, this);
            GameEvent.Publish(PRODUCT_MAKE_SLOT_ADD, Data.id, 1);
            Save(false);
        });
    }

    public void AddCompleteCapacity()
    {
        if (complete_capacity.count >= complete_capacity.total) return;
        int price = ShelfPrice;
        Cash.AskToAddSlot(price, () =>
        {
            complete_capacity.count++;
            Cash.Spend(price, "AddCompleteCapacity", Data.id, this);
            AddCompleteSlot();
        });
    }

    /// <summary>One more empty place on the shelf. A queue that has waited for it starts now.</summary>
    public void AddCompleteSlot()
    {
        if (IsMaxComplete()) Chain(0, Now);
        complete_list.Add(0);
        if (ui_popup != null) ui_popup.ShowShelf();
        Save(false);
        UpdateProduct();
        ChangeState();
    }

    bool SavesTime(BuffData buff) => buff.behaviour == BuildingUpgradeBuff.TIME_REDUCE
        && (buff.target == BuffHelper.TARGET_BUILDING_PRODUCT || buff.target == Data.id);

    /// <summary>
    /// A buff has begun: the jobs that wait get its short time for good. The running one stays as it is.
    /// </summary>
    public void RecalcRecipeTime(BuffData buff)
    {
        if (IsMaxComplete() || list.Count < 2) return;
        if (FixesDuration)
            foreach (var job in list.Skip(1)) job.duration = GetDurationInt(job.data, job.duration, Now);
        EndHeadAt(list[0].time);
    }

    public override void ShortenForUpgrade()
    {
        if (list.Count > 0) EndHeadAt(list[0].time - GetDurationForUpgradeTimeRemove(list[0].data));
    }
}
