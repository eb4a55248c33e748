using TOWN;
using USER;

namespace Sunmere;

/// <summary>What the player owns, and what else is his: announced as won, begun and paid for, or done towards something. A figure a line.</summary>
/// <param name="Purse">What he owns, and which rewards he has taken for it: a saved state has all of these figures, or none.</param>
/// <param name="Claims">None of them falls unless he gains something for it.</param>
/// <param name="Due">What a reward window shows and he has not got yet: a state in which he has taken it must not be saved.</param>
/// <param name="Day">On which the figures of a <see cref="Period"/> are true: they begin anew.</param>
sealed record Books(Dictionary<string, int> Purse, Dictionary<string, int> Claims, int Due, long Day)
{
    const char Line = '|', Column = '=', Page = '\t';
    const string Period = " of the running period";

    /// <summary>How the scene's own buildings, but for litter, were last seen, by map and index: 1 in ruins, 2 under repair, 3 in use.</summary>
    static readonly Dictionary<string, int> Pieces = [];

    static bool AtHome => SceneTown.done && SceneTown.owner;

    public static Books Now(Holdings holdings, int due = 0)
    {
        var me = User.me;
        Dictionary<string, int> purse = [], claims = [];
        foreach (var (id, count) in holdings.Counts) Enter(purse, $"{(KZMType)id}", count);
        Enter(purse, "standing", holdings.Standing);
        Enter(purse, "stored", holdings.Stored);
        Enter(purse, "of any kind in the store", me.building.GetCount());
        Enter(purse, "scrolls", Scrolls);
        Enter(purse, "level", me.info.Rank);
        Enter(purse, "experience", me.info.Exp);
        EnterGoals(purse, "daily goals taken" + Period, me.daily_mission);
        EnterGoals(purse, "weekly goals taken" + Period, me.weekly_mission);
        if (SyncTimeControl.Instance.EpochSeconds < me.mission.bingo_refresh_time)
            Enter(purse, "bingo lines taken" + Period, me.mission.bingo_rewards.Count(line => line.state == USER.Mission.BINGO_STATE.REWARDED));
        foreach (var done in me.achievement.data.Where(done => done.reward)) Enter(purse, $"taken {done.id}", 1);

        foreach (var held in me.mission.list.Where(IsHis)) Enter(claims, $"mission {held.id}", 1 + held.values.Sum());
        foreach (var work in me.work.list) EnterWork(claims, work.data);
        foreach (int id in me.staff.slot.Where(IsShiftOver)) Enter(claims, $"earnings of staff {id}", 1);
        LookAround();
        foreach (var (piece, state) in Pieces) Enter(claims, piece, state);
        return new(purse, claims, due, DayCount.UtcDay);
    }

    static GameSparksClans.BOX_STORAGE ScrollBox => GameSparksContents.Instance.clans.box_storage;
    static int RoomForScrolls => ScrollBox.capacity - ScrollBox.boxs.Count;
    static int ScrollsOnTheWay => User.me.outbox.list.Count(parcel => parcel.Base.GetString("operator") == "change_count");

    /// <summary>Those that hang on the clan's board belong to it, and what finds no room in the storage soon runs out.</summary>
    static int Scrolls => ScrollBox.boxs.Count(box => box.state == GameSparksClans.BOX_STATE.WAIT)
        + Math.Min(ScrollsOnTheWay, RoomForScrolls);

    /// <summary>It pays something. What an event or a clan asks for goes with it, unless it is done.</summary>
    static bool IsHis(USER.Mission.ITEM held) => held.GetData() is { } mission && mission.rewards.Exists(static reward => reward.count > 0)
        && (held.IsComplete() || mission.type is MissionData.TYPE.NORMAL or MissionData.TYPE.CHAPTER);

    static void Enter(Dictionary<string, int> page, string line, int count)
    {
        if (count != 0) page[line] = page.GetValueOrDefault(line) + count;
    }

    /// <summary>Those of a day that is over go with the next start.</summary>
    static void EnterGoals(Dictionary<string, int> purse, string line, PeriodMission goals)
    {
        if (goals.Period != goals.Current || goals.GetData() is not { } row) return;
        Enter(purse, line, Enumerable.Range(0, row.subjects.Count).Count(goals.IsComplete) + (goals.reward ? 1 : 0));
    }

    /// <summary>What lies in a building, stands over it or grows there. A building may change its index, so that all of a kind share a line.</summary>
    static void EnterWork(Dictionary<string, int> claims, IData work)
    {
        bool takesScrolls = ScrollsOnTheWay < RoomForScrolls;
        foreach (var reward in GuestOrder.Read(work.GetString("close_rewards")))
            if (takesScrolls || IDHelper.GetType(reward.id) != (int)KZMType.Scroll) Enter(claims, $"{(KZMType)reward.id} over buildings", reward.count);
        if (work.GetInt("crop") is > 0 and int crop) Enter(claims, $"beds with {crop}", 1);
        Enter(claims, "jobs of factories", work.GetDataList("items")?.Count(job => job.GetInt("ID") > 0) ?? 0);
        Enter(claims, "jobs of workshops", (work.GetDataList("Working")?.Count ?? 0)
            + (work.GetString("Complete") ?? "").Split(',').Count(static good => good is not ("" or "0")));
    }

    static bool IsShiftOver(int id) => User.me.staff.Find(id) is { time_stamp: > 0 } staff && GameDatabase.findCrew(id) is { } crew
        && staff.time_stamp + crew.play_time * TimeSpan.TicksPerMinute <= SyncTimeControl.Instance.date_time_now;

    static void LookAround()
    {
        if (!AtHome) return;
        foreach (string gone in Pieces.Keys.Where(IsOfThisMap).ToList()) Pieces.Remove(gone);
        foreach (var piece in SceneTown.Instance.build.GetAllBelow<BuildingBase>())
        {
            bool isHis = piece.Index is > 0 and < Holdings.FirstBuilt and not EventSquare.Index;
            if (!isHis || piece.goWork is BuildingWorkClearable) continue;
            bool damaged = piece.data is BuildingSystemData { products.Count: > 0 };
            Pieces[$"{Map} building {piece.Index}"] = !damaged ? 3 : User.me.construct.Find(piece.Index) != null ? 2 : 1;
        }
    }

    static string Map => $"map {SceneTown.map_id}";
    static bool IsOfThisMap(string piece) => piece.StartsWith($"{Map} ");
    static bool IsInSight(string line) => !line.StartsWith("map ") || AtHome && IsOfThisMap(line);

    /// <summary>Of these claims, what is now less.</summary>
    public IEnumerable<string> Losses(Books now) => Claims
        .Where(claim => IsInSight(claim.Key) && now.Claims.GetValueOrDefault(claim.Key) < claim.Value)
        .Select(claim => $"{claim.Key}: {now.Claims.GetValueOrDefault(claim.Key)}, not {claim.Value}");

    /// <summary>The same with whatever is different in the purse, after a start.</summary>
    public IEnumerable<string> Differences(Books now) => Purse.Keys.Union(now.Purse.Keys)
        .Where(line => Purse.GetValueOrDefault(line) != now.Purse.GetValueOrDefault(line) && (Day == now.Day || !line.EndsWith(Period)))
        .Select(line => $"{line}: {now.Purse.GetValueOrDefault(line)}, not {Purse.GetValueOrDefault(line)}")
        .Concat(Losses(now)).Concat(Due > 0 ? [$"{Due} pieces were on show and not paid"] : []);

    public bool HasGained(Books before) => Purse.Any(line => line.Value > before.Purse.GetValueOrDefault(line.Key));

    public override string ToString() => $"{Write(Purse)}{Page}{Write(Claims)}{Page}{Due}{Page}{Day}";

    public static Books Read(string text)
    {
        string[] pages = text.Split(Page);
        return new(ReadPage(pages[0]), ReadPage(pages[1]), int.Parse(pages[2]), long.Parse(pages[3]));
    }

    static string Write(Dictionary<string, int> page) => string.Join(Line, page.Select(line => $"{line.Key}{Column}{line.Value}"));

    static Dictionary<string, int> ReadPage(string page) => page.Split(Line, StringSplitOptions.RemoveEmptyEntries)
        .Select(line => line.Split(Column)).ToDictionary(line => line[0], line => int.Parse(line[1]));
}
