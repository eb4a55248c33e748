namespace TOWN;

public partial class SceneTown
{
    /// <summary>The page of the HUD that others go back to: 0 in the own town, 1 on a visit.</summary>
    public static int default_page;
}
