/// <summary>Reads what the digits of an asset id say.</summary>
public static class IDHelper
{
    public static int GetType(int id) => id % 1_000_000 / 10_000;
    public static bool TypeIs(int id, KZMType type) => GetType(id) == (int)type;

    /// <summary>The category of a building, 50 to 59.</summary>
    public static int GetBuilding(int id) => id % 100_000 / 1000;
    public static int GetBuildingCategory(int category, int sub_category) => category * 10_000 + sub_category;
    public static int GetBuildingCategoryBundle(int category, int sub_category, int bundle) => category * 1_000_000 + sub_category * 1000 + bundle;

    public static int GetArea(int id) => id % 100_000_000 / 1_000_000;
    /// <summary>What boats bring home.</summary>
    public static bool IsFish(int id) => id / 1000 == 35;
    /// <summary>What only counts while an event runs.</summary>
    public static bool IsEventGoods(int id) => id / 1000 == 36;
    /// <summary>The thousands of the id, by which storages sort goods into tabs. Fish lie with what grows.</summary>
    public static int GetShelf(int id) => IsFish(id) ? 33 : id / 1000;

    public static int GetID(int id) => id % 10_000;
    public static int GetGrade(int id) => id % 10_000 / 1000;
    public static int GetNPCID(int id) => id % 1000;
    public static int GetItemCategory(int id) => id % 1_000_000 / 1000;
    public static int GetRecipeID(int id) => id % 1000;
    public static int GetCurrency(int id) => GetGrade(id);
    public static int GetRecipe(int id) => GetGrade(id);

    /// <summary>The name under which a player's picture is stored.</summary>
    public static string GetScreenShotID(string? player_id) => Common.ScreenShot.NameOf(player_id);
    public static string GetScreenShotOwnerID(string? screenshot_id) => Common.ScreenShot.OwnerOf(screenshot_id);
}
