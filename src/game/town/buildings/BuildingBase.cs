namespace TOWN;

/// <summary>A placed thing: one row of the building table, one instance of the player's town, one behaviour.</summary>
public class BuildingBase : Selectable
{
    /// <summary>The instance number in the town's record.</summary>
    public long Index;
    public BuildingData? data;
    /// <summary>The entry of its construction while that lasts.</summary>
    public USER.Construct.ITEM? construct;
    public BuildingWork? goWork;
    public Engine.SceneObject? goCenter;

    public float y => 0;

    public virtual void Init(int data_id, bool landed) => (ID, data) = (data_id, GameDatabaseSearch.Building(data_id));
    public virtual void Load(int id, long index, int xy, int z) => (ID, Index) = (id, index);
    public bool HasCompletedWork() => false;
    public void CompletedWork() { }
    public void Demolish(bool save) { }
    public bool Walkable() => false;
    public void ReplaceLayer() { }
}
