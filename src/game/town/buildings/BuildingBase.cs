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
}
