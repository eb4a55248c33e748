namespace TOWN;

public partial class SceneTown
{
    /// <summary>The map of the town that is shown: 0 the main map, 1 the second.</summary>
    public static int map_id;

    /// <summary>The town is loaded and can be played.</summary>
    public static bool done;

    /// <summary>The town that is shown is the player's own.</summary>
    public static bool owner = true;
}
