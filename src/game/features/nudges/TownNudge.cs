using Engine;

namespace TOWN;

/// <summary>For which player levels the popups show their pointing fingers.</summary>
public class TownNudge : DesignAsset<TownNudge>
{
    [Record]
    public class DISTINCT
    {
        /// <summary>The first and the last level.</summary>
        public List<int> level = [0, 0];
    }

    public DISTINCT distinct_factory = new(), distinct_product = new(), distinct_service = new();

    public static new TownNudge Instance => DesignAsset<TownNudge>.Instance!;
}
