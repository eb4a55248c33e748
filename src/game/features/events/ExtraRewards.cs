using Engine;
using USER;

namespace TOWN;

/// <summary>
/// Asked by the town's activities for what they pay on top of their own reward. Every answer is the same list: use it
/// before asking again. A rate is a roll from 0 to 99.
/// </summary>
public class SceneTownReward : Component
{
    public RewardBase[] list = [];

    readonly List<Item> temp = [];

    public static SceneTownReward? Instance { get; private set; }

    protected override void Awake() => Instance = this;

    public List<Item> ServiceOrder() => Collect(hook => hook.ServiceOrder());
    public List<Item> ServiceComplete(int count, int rate) => Collect(hook => hook.ServiceComplete(count, rate));
    public List<Item> AirportBoxFill() => Collect(hook => hook.AirportBoxFill());
    public List<Item> AirportComplete() => Collect(hook => hook.AirportComplete());
    public List<Item> AirportHelpAssist() => Collect(hook => hook.AirportHelpAssist());
    public List<Item> CruiseBoxFill() => Collect(hook => hook.CruiseBoxFill());
    public List<Item> CruiseComplete(int rate) => Collect(hook => hook.CruiseComplete(rate));
    public List<Item> CruiseHelpAssist() => Collect(hook => hook.CruiseHelpAssist());
    public List<Item> FishingComplete() => Collect(hook => hook.FishingComplete());
    public List<Item> FriendRecipeGet() => Collect(hook => hook.FriendRecipeGet());

    List<Item> Collect(Func<RewardBase, Item?> ask)
    {
        temp.Clear();
        foreach (var hook in list)
            if (hook != null && ask(hook) is { } extra) temp.Add(extra);
        return temp;
    }
}

/// <summary>One source of extra rewards.</summary>
public class RewardBase : Component
{
    public virtual Item? ServiceOrder() => null;
    public virtual Item? ServiceComplete(int count, int rate) => null;
    public virtual Item? AirportBoxFill() => null;
    public virtual Item? AirportComplete() => null;
    public virtual Item? AirportHelpAssist() => null;
    public virtual Item? CruiseBoxFill() => null;
    public virtual Item? CruiseComplete(int rate) => null;
    public virtual Item? CruiseHelpAssist() => null;
    public virtual Item? FishingComplete() => null;
    public virtual Item? FriendRecipeGet() => null;
}

/// <summary>Drops a clan scroll now and then.</summary>
public class RewardClubMission : RewardBase
{
    // Places in a row's lists of weights.
    const int Service = 0, Airport = 1, Cruise = 2;

    public override Item? ServiceComplete(int count, int rate) =>
        Drop(rate, Service, row => (int)(row.service * count));
    public override Item? AirportComplete() => Drop(0, Airport, row => row.airport);
    public override Item? CruiseComplete(int rate) => Drop(rate, Cruise, row => row.cruise);

    public bool IsJoinClan() => GameSparksContents.Instance.clans.IsJoinClan();

    /// <summary>The rows of the tier that a player level belongs to.</summary>
    public static List<ClubScrollRateData> GetList(int rank)
    {
        var rows = GameDatabase.Instance.club_scroll_rates;
        int? tier = rows.FindLast(row => row.rank <= rank)?.rank;
        return rows.FindAll(row => row.rank == tier);
    }

    public static Item? SelectItem(int rank, int rate, int index, bool club, Func<ClubScrollRateData, int> onCalcRate)
    {
        var rows = GetList(rank);
        if (rows.Count == 0 || onCalcRate(rows[0]) < rate) return null;
        var scrolls = new Chances<int>();
        foreach (var row in rows) scrolls.Push((club ? row.club_rate : row.single_rate).Get(index), row.id);
        return scrolls.Count > 0 ? new Item(scrolls.Get(), 1) : null;
    }

    Item? Drop(int rate, int activity, Func<ClubScrollRateData, int> chance) =>
        SelectItem(UserHelper.GetRank(), rate, activity, IsJoinClan(), chance);
}

/// <summary>Gives the materials of the event island while its event runs.</summary>
public class RewardEventRecipe : RewardBase
{
    // The table's "Type".
    const int Order = 1, Fishing = 2, AirportBox = 3, CruiseBox = 4, Help = 5, Friend = 6;

    public override Item? ServiceOrder() => GetItem(Order);
    public override Item? FishingComplete() => GetItem(Fishing);
    public override Item? AirportBoxFill() => GetItem(AirportBox);
    public override Item? CruiseBoxFill() => GetItem(CruiseBox);
    public override Item? AirportHelpAssist() => GetItem(Help);
    public override Item? CruiseHelpAssist() => GetItem(Help);
    public override Item? FriendRecipeGet() => GetItem(Friend);

    public Item? GetItem(int type)
    {
        // The calendar may have changed since the town was loaded.
        var island = EventManager.Instace.list.FindLast(one => one.type == EventManager.EVENT.UPGRADABLE);
        if (island?.Runs(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank()) != true) return null;
        if (GameDatabase.Instance.event_recipes.Find(row => row.event_id == island.id && row.type == type) is not { } recipe) return null;
        int count = User.me.barn2.GetObtainableCount(recipe.recipe_id, Dice.Range(recipe.min, recipe.max + 1));
        return count > 0 ? new Item(recipe.recipe_id, count) : null;
    }
}

/// <summary>Gives pieces of the newest theme's buildings for fish, voyages and friendly turns.</summary>
public class RewardThemePieces : RewardBase
{
    // The table's "Type".
    const int Fishing = 2, Help = 5, Friend = 6, Voyage = 7;

    public override Item? FishingComplete() => PieceFor(Fishing);
    public override Item? CruiseComplete(int rate) => PieceFor(Voyage);
    public override Item? AirportHelpAssist() => PieceFor(Help);
    public override Item? CruiseHelpAssist() => PieceFor(Help);
    public override Item? FriendRecipeGet() => PieceFor(Friend);

    static Item? PieceFor(int type)
    {
        var calendar = EventManager.Instace;
        calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        int theme = calendar.GetLatestActiveMainEvent();
        return GameDatabase.Instance.event_recipes.Find(row => row.event_id == theme && row.type == type) is { } piece
            ? new Item(piece.recipe_id, piece.min) : null;
    }
}
