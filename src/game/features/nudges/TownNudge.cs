using Engine;

namespace TOWN;

/// <summary>When the game gives hints.</summary>
public class TownNudge : DesignAsset<TownNudge>
{
    public DISTINCT distinct_factory = new(), distinct_product = new(), distinct_service = new();

    // From before the table of reminders. The asset may still hold them; nothing reads them.
    public DISTINCT distinct_townrank = new(), distinct_facility = new();
    public TIMER timer = new();
    public LIMIT TownRank = new(), SunbedBuild = new(), BrunchHouseBuild = new(), Factory = new(), Product = new(),
        SunbedService = new(), DecoBuild = new(), IndustrialProductMarketBuild = new(), FacilityBuild = new(),
        FiberBuild = new(), FacilityTouch = new(), FacilityEmpty = new(), TedBuy = new(), BeachBuild = new(),
        FacilityBuild2 = new(), AirportReward = new(), AirportFill = new(), ObstacleWater = new(),
        ObstacleShore = new(), RoomServiceReward = new(), RoomService = new(), MarketPlaceBuild = new(),
        MarketPlaceTouch = new(), UserMarketTouch = new(), LivestockMarketBuild = new();

    /// <summary>The first and the last player level at which a popup shows its finger.</summary>
    [Record]
    public class DISTINCT
    {
        public List<int> level = [];
    }

    [Record]
    public class LIMIT
    {
        public int sort, interval;
        public List<int> level = [];
    }

    [Record]
    public class TIMER
    {
        public float value = 60;
    }
}
