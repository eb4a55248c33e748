/// <summary>The buildings that the code knows by number. One that a single file asks for is named there.</summary>
public static class BuildingIds
{
    public const int Lobby = 50002, HillLobby = 50034, Barn = 50006, StaffHouse = 52040;
    /// <summary>The player's stall, which is a building of its own in each town.</summary>
    public const int HarbourStall = 50010, HillStall = 50037;
    /// <summary>Those whose boxes friends can fill.</summary>
    public const int Airport = 50013, Cruise = 50023, Heliport = 50035;
    public const int GoodsShop = 50014, MarketPlace = 50016, HeartMailbox = 50045;
    public const int HarvestWorkshop = 51011, JuiceBar = 51002;
    public const int AlchemyTent = 50021, AlchemyShop = 50022, MagicPot = 50024;
    public const int ClanHouse = 50026, ClanTaskBoard = 50027, ClanShop = 50028;
    public const int Bingo = 50019, PrizeWheel = 59002, FruitMachine = 59001, Waterfall = 50933, FireworksTower = 50029;
    public const int Mine = 50018, BlockedMine = 50918, FishingPort = 50020, TreasureCave = 50041, IslandGate = 50032;
}
