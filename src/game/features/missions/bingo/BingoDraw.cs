using Engine;
using static GameEvent.BEHAVIOUR;
using static USER.Mission;

namespace TOWN;

/// <summary>Draws a bingo board from the tables. Every draw ends, whatever they hold.</summary>
public static class BingoDraw
{
    /// <summary>The parts that the types of <c>reward_bingo</c> play on a board.</summary>
    public const int Filling = 0, Extra = 1, Pair = 2, Pick = 3, RarePick = 4;
    const int MostExtras = 2, FriendPlacesKeptFree = 5;

    /// <summary>The table is made of runs of rising ranks; of each run the row that reaches up to the level.</summary>
    public static IEnumerable<BingoMissionData> RowsFor(int level)
    {
        int before = 0;
        foreach (var row in GameDatabase.Instance.mission_bingo)
        {
            if (row.rank >= level && (before >= row.rank || before < level)) yield return row;
            before = row.rank;
        }
    }

    /// <summary>A host's table may have another number of runs: the board takes nine, and what is missing are free fields.</summary>
    public static List<BingoBlock> Blocks(int level)
    {
        var blocks = RowsFor(level).Select(BlockOf).ToList();
        blocks.Shuffle();
        blocks.AddRange(Enumerable.Range(0, BuildingWorkDaily.Blocks).Select(_ => new BingoBlock()));
        return blocks[..BuildingWorkDaily.Blocks];
    }

    static BingoBlock BlockOf(BingoMissionData row)
    {
        var known = row.missions.Select(GameDatabaseSearch.Mission).OfType<MissionData>().ToList();
        var possible = known.FindAll(mission => CanBeDone(mission.subjects[0]));
        var near = possible.FindAll(mission => IsOnOpenMap(mission.subjects[0]));
        return (near.GetRandom() ?? possible.GetRandom() ?? known.GetRandom()) is { } drawn
            ? new() { id = drawn.id, behaviour = drawn.subjects[0].behaviour, total = drawn.subjects[0].count }
            : new();
    }

    static bool CanBeDone(MissionData.SUBJECT goal) => goal.behaviour switch
    {
        CLAN_JOIN => !GameSparksContents.Instance.clans.IsJoinClan(),
        FRIEND_REQUEST => GameSparksContents.Instance.friends.me.GetOnlineFriendCount()
            < TownGlobalSetting.Instance.friend.total_friend - FriendPlacesKeptFree,
        _ => true,
    };

    static bool IsOnOpenMap(MissionData.SUBJECT goal) =>
        goal.map == UIWidgetMission.AnyMap || Maps.IsOpen(goal.map);

    /// <summary>From the tier of the lowest rank above the level.</summary>
    public static List<BingoReward> Rewards(int level)
    {
        var all = GameDatabase.Instance.reward_bingo;
        int tier = all.Select(row => row.rank).Where(rank => rank > level).DefaultIfEmpty().Min();
        var byType = all.Where(row => row.rank == tier).ToLookup(row => row.type);
        List<BingoRewardData> drawn = [];
        HashSet<int> bundles = [];

        Fill([.. byType[Extra]], Dice.Range(0, MostExtras + 1));
        if (byType[Pair].LastOrDefault() is { } pair) drawn.AddRange([pair, pair]);
        if (byType[Pick].Concat(byType[RarePick]).ToList().GetRandom() is { } pick) drawn.Add(pick);
        Fill([.. byType[Filling]], BuildingWorkDaily.Lines);

        drawn.Shuffle();
        return [.. drawn.Select(MakeNewBingoReward)];

        void Fill(List<BingoRewardData> pool, int size)
        {
            while (drawn.Count < size)
            {
                pool.RemoveAll(row => bundles.Contains(row.bundle));
                if (pool.GetRandom() is not { } row) return;
                drawn.Add(row);
                if (row.bundle > 0) bundles.Add(row.bundle);
                if (row.unique == 1) pool.Remove(row);
            }
        }
    }

    static BingoReward MakeNewBingoReward(BingoRewardData row, int index) =>
        new() { id = row.id, type = row.type, unique = row.unique, index = index };
}
