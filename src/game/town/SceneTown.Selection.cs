namespace TOWN;

public partial class SceneTown
{
    /// <summary>Clears the town's selection. Nothing can be selected yet.</summary>
    public static void BuildingLandUnselect() { }
}
