using ECS;
using TOWN.ECS.Product;
using USER;
using Job = TOWN.ECS.Product.Item;

namespace TOWN;

/// <summary>
/// The workshop in its first form. Its record has end times in ticks, and no job keeps a buff's time.
/// </summary>
public class BuildingWorkProductCore : BuildingWorkProduct4
{
    protected override string QuickLog => "QuickComplete";
    protected override string SlotLog => "AddSlotCapacity";
    protected override bool FixesDuration => false;
    protected override int MostSlots => int.MaxValue;

    protected override IData WriteJob(Job job) =>
        NewRecord().AddNumber("ID", job.id).AddNumber("Count", job.count).AddNumber("Time", TicksOf(job.time));

    protected override void JoinGroup() => building.Carry(new ECS.BuildingWorkProductCore(this)
    {
        BUILDING_PRODUCT_IDLE = BUILDING_PRODUCT_IDLE,
        BUILDING_PRODUCT_COMPLETED = BUILDING_PRODUCT_COMPLETED,
    });

    public override void OnEntityAdded(object sender, Entity entity, Complete component)
    {
        base.OnEntityAdded(sender, entity, component);
        Save(false);
    }

    public override void OnDemolish()
    {
        Archive.Instance.WorkRemove(building.Index);
        base.OnDemolish();
    }
}
