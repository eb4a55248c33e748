namespace TOWN;

/// <summary>A placed thing: one row of the building table, one instance of the player's town, one behaviour.</summary>
public class BuildingBase : Selectable
{
    /// <summary>The instance number in the town's record.</summary>
    public long Index;
    public BuildingData? data;
    public BuildingWork? goWork;
}
