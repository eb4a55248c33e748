/// <summary>
/// What an asset is. Its id tells: 1 to 12 is (id mod 1000000) / 10000, see IDHelper. From 10000 on, the currencies' own ids.
/// </summary>
public enum KZMType
{
    Unknown, Currency, NPC, Recipe, Material, Building, Gacha, Buff, Shard, Scroll, Lobby, Obstable, Crop,
    Exp = 10000, BlueStone, Gold, Bell, Heart, Clover, Point, Popularity, DailyCoin, TownExp, ClubCoin, ClubMissionPoint, VipCoin,
}
