using static KZMType;

/// <summary>Names of icons by rarity, kind of fish, level and currency. Nothing of the game asks for them.</summary>
public static class UIIconHelper
{
    static readonly string[] Rarities = ["d", "d", "c", "b", "a", "s"];

    public static string GetRare(int value) => value < 1 ? "e" : value < 600 ? Rarities[value / 100] : "d";

    /// <summary>There are no icons of jobs.</summary>
    public static string Job(int value) => "";

    public static string FIsh(int value) => value switch
    {
        1 => "icon_type_fish",
        2 => "icon_type_mollusk",
        3 => "icon_type_crustacean",
        _ => "",
    };

    public static string Level(int value) => $"icon_rank_{value switch { <= 2 => 1, <= 4 => 2, 5 => 3, _ => 4 }}";

    public static string Cost(KZMType type, int id) => type switch
    {
        Recipe or Material or Crop => AssetHelper.GetResource(id),
        Exp or Point => "icon_exp",
        BlueStone => "icon_cash",
        Gold => "icon_coin",
        Bell => "icon_oxygen",
        Heart => "icon_heart",
        Clover => "icon_clover",
        Popularity => "crown_icon",
        DailyCoin => "icon_daily_coin",
        TownExp => "icon_style",
        _ => "",
    };
}
