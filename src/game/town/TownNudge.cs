using Engine;

namespace TOWN;

/// <summary>When the game gives hints.</summary>
public class TownNudge : DesignAsset<TownNudge>
{
    public DISTINCT distinct_factory = new(), distinct_product = new(), distinct_service = new();

    /// <summary>The first and the last player level at which a popup shows its finger.</summary>
    [Record]
    public class DISTINCT
    {
        public List<int> level = [];
    }
}
