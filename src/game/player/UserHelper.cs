using Engine;
using TOWN;
using USER;

/// <summary>
/// What every feature asks about a player. Without a user it is the player's own record, without a map id the map that is shown; map 1 has
/// the second of each pair of parts, any other the first.
/// </summary>
public static class UserHelper
{
    public static readonly IDataCreator data_creator = new GameSparksDataCreator();

    static List<PlayerRankData> Ranks => GameDatabase.Instance.player_ranks;
    static bool Second(int? map_id) => (map_id ?? SceneTown.map_id) == 1;

    public static Town2 GetTown(int? map_id = null) => GetTown(User.me, map_id);
    public static Town2 GetTown(User user, int? map_id = null) => Second(map_id) ? user.town3 : user.town2;
    public static USER.Guest GetGuest(int? map_id = null) => GetGuest(User.me, map_id);
    public static USER.Guest GetGuest(User user, int? map_id = null) => Second(map_id) ? user.guest2 : user.guest;
    public static USER.Land GetLand(int? map_id = null) => GetLand(User.me, map_id);
    public static USER.Land GetLand(User user, int? map_id = null) => Second(map_id) ? user.land2 : user.land;
    public static USER.NPC GetNpc(int? map_id = null) => GetNpc(User.me, map_id);
    public static USER.NPC GetNpc(User user, int? map_id = null) => Second(map_id) ? user.npc2 : user.npc;

    /// <summary>One part serves both maps.</summary>
    public static Work GetWork(int? map_id = null) => User.me.work;
    public static Work GetWork(User user, int? map_id = null) => user.work;

    public static int GetTownRank(int? map_id = null) => GetTownRank(User.me, map_id);
    public static int GetTownRank(User user, int? map_id = null) => GetTownRank(user.info, map_id);
    public static int GetTownRank(Info info, int? map_id) => Second(map_id) ? info.TownRank2 : info.TownRank;
    public static void SetTownRank(int value, int? map_id = null) => SetTownRank(User.me, value, map_id);
    public static void SetTownRank(User user, int value, int? map_id = null) => SetTownRank(user.info, value, map_id);

    public static void SetTownRank(Info info, int value, int? map_id)
    {
        if (Second(map_id)) info.TownRank2 = value;
        else info.TownRank = value;
    }

    public static int GetTownExp(int? map_id = null) => GetTownExp(User.me, map_id);
    public static int GetTownExp(User user, int? map_id = null) => GetTownExp(user.info, map_id);
    public static int GetTownExp(Info info, int? map_id) => Second(map_id) ? info.TownExp2 : info.TownExp;
    public static void SetTownExp(int value, int? map_id = null) => SetTownExp(User.me, value, map_id);
    public static void SetTownExp(User user, int value, int? map_id = null) => SetTownExp(user.info, value, map_id);

    public static void SetTownExp(Info info, int value, int? map_id)
    {
        if (Second(map_id)) info.TownExp2 = value;
        else info.TownExp = value;
    }

    public static string GetID() => User.me.info.player_id;
    public static string GetName() => User.me.info.name;

    /// <summary>The code by which friends find the player.</summary>
    public static string GetTag() => GameSparksContents.Instance.auth.private_tag;

    /// <summary>Of the player whose town is shown.</summary>
    public static MapState GetMapStates() => User.current.map_state;
    public static int GetMapCount() => GameDatabase.Instance.land_open.Count + 1;

    public static int GetRank(User? user = null) => (user ?? User.me).info.Rank;
    public static int GetRankMax() => Ranks[^1].rank;
    public static int GetRankExpMax() => Ranks[^1].exp;
    public static PlayerRankData GetRankData(int rank) => Ranks.GetElementOrLast(rank - 1);
    public static List<Item> GetRankRewards(int rank) => GameDatabase.Instance.levelup_rewards.Find(row => row.level == rank)?.rewards ?? [];
    public static int GetTownRankMax(int? map_id = null) => GameDatabase.Instance.map_deco_scores[map_id ?? SceneTown.map_id][^1].rank;

    /// <summary>The level by which guests order: the one before, until the player is some way into the new one.</summary>
    public static int GetOrderRank(User? user = null)
    {
        var info = (user ?? User.me).info;
        if (Ranks.FindLast(row => row.rank <= info.Rank) is not { } level) return info.Rank;
        long percent = info.Exp < 1 || level.exp_total < 1 ? 0 : info.Exp * 100L / level.exp_total;
        return percent < level.order ? info.Rank - 1 : info.Rank;
    }

    /// <summary>Raises as many levels as the experience is enough for. The top level takes none.</summary>
    public static void AddExp(int amount, Info info)
    {
        while (info.Rank < GetRankMax())
        {
            info.Exp = AssetHelper.Sum(info.Exp, amount);
            amount = info.Exp - GetRankData(info.Rank).exp_total;
            if (amount < 0) return;
            info.Rank++;
            info.Exp = 0;
        }
    }

    public static int GetNumberOfOrders() => Achieved(subject => subject.behaviour == GameEvent.BEHAVIOUR.SERVICE_START);
    public static int GetNumberOfRecipeOrdered(int id) =>
        Achieved(subject => subject.behaviour == GameEvent.BEHAVIOUR.GOODS_SELL && subject.target == id);

    static int Achieved(Predicate<MissionData.SUBJECT> counts) =>
        User.me.achievement.data.Find(item => item.GetData()?.subjects is [var first, ..] && counts(first))?.value ?? 0;

    /// <summary>The materials of a type in an inventory.</summary>
    public static List<USER.Asset> GetItmes(Inventory inventory, ItemData.TYPE type, List<USER.Asset>? container = null)
    {
        container ??= [];
        container.Clear();
        container.AddRange(inventory.data.Where(asset => GameDatabaseSearch.Material(asset.id)?.type == type));
        return container;
    }

    public static Texture? GetPhoto(User? user = null) => GetPhoto((user ?? User.me).info);
    public static Texture? GetPhoto(Info info) => ProfileManager.Instance.Get(info.player_id, info.photo, info.photo_url);

    public static Texture? GetPhoto(int id) =>
        GameDatabase.Instance.profile_photos.Find(row =>
            row.id == id) is { } photo ? ProfileManager.Instance.GetNativeTexture(photo.resource) : null;
}
