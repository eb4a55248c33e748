/*
 * Holds missions by id, each with progress values that are weighed against the subject counts of
 * its table row, and beside them the bingo blocks and rewards. Progress comes in through Value or
 * BingoValue as a finished figure, not as an increase. Completion of a mission is worked out from
 * it on demand, while a bingo block stores its state. Most changes look the entry up first and do
 * nothing when it is not held.
 */
using static MissionData.TYPE;

namespace USER;

/// <summary>The missions that the player holds and has not been rewarded for, and the day's bingo board.</summary>
public class Mission() : ISaveable("USER_Mission")
{
    public const string BINGO_REFRESH_TIME = "bingo_refresh_time", BINGO_BLOCKS = "bingo_blocks", BINGO_REWARDS = "bingo_rewards";
    const int BoardBlocks = 9, BoardRewards = 6;

    [Saved] public List<ITEM> list = [];
    /// <summary>Epoch seconds.</summary>
    [Saved(BINGO_REFRESH_TIME)] public long bingo_refresh_time;
    [Saved(BINGO_BLOCKS)] public List<BingoBlock> bingo_blocks = [];
    [Saved(BINGO_REWARDS)] public List<BingoReward> bingo_rewards = [];
    [Saved] public List<int> nudge = [];

    public class ITEM
    {
        /// <summary>
        /// Not saved: GetData fills it from the table on first use, so id must be set before that.
        /// </summary>
        public MissionData? data;
        [Saved] public int id;
        [Saved] public bool accept, reward;
        /// <summary>The progress of each subject.</summary>
        [Saved] public List<int> values = [0, 0];

        // Of a clan's mission.
        [Saved(Missing = long.MinValue)] public long expiry_time;
        [Saved] public bool isFailed;
        [Saved] public string club_id = "";
        /// <summary>It counts no longer.</summary>
        public bool IsLost => isFailed || SyncTimeControl.Instance.epoch_now >= expiry_time;

        /// <summary>
        /// A row that was not found stays null, so the next call searches again.
        /// </summary>
        public MissionData? GetData() => data ??= GameDatabaseSearch.Mission(id);
        /// <summary>
        /// The progress is a mean of clamped shares, so it reaches 1 only when each counted subject
        /// is full. Counts 10 and 4 with values 10 and 2 give (1 + 0.5) / 2 = 0.75. With no row or
        /// no counted subject it is 0, and the mission is not complete.
        /// </summary>
        public bool IsComplete() => GetAchieve() >= 1;

        /// <summary>The mean progress of the subjects that count something, 0 to 1.</summary>
        public float GetAchieve() => (GetData()?.subjects ?? []).Index().Where(subject => subject.Item.count > 0)
            .Select(subject => Math.Clamp((float)values.Get(subject.Index) / subject.Item.count, 0, 1)).DefaultIfEmpty().Average();
    }

    public enum BINGO_STATE { UNABLE, ABLE, REWARDED }

    public class BingoBlock
    {
        [Saved] public int id;
        [Saved] public BINGO_STATE state;
        [Saved] public int total, current;
        [Saved] public GameEvent.BEHAVIOUR behaviour;
    }

    public class BingoReward
    {
        [Saved] public int id;
        [Saved] public BINGO_STATE state;
        [Saved] public int index, type;
        /// <summary>1 when it may be on a board only once.</summary>
        [Saved] public int unique;
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        list.RemoveAll(item => item.reward);
        Trim(bingo_rewards, BoardRewards);
        Trim(bingo_blocks, BoardBlocks);
    }

    /// <summary>
    /// Keeps the front of the list: 11 blocks with a limit of 9 lose those at index 9 and 10.
    /// </summary>
    void Trim<T>(List<T> all, int most)
    {
        if (all.Count <= most) return;
        all.RemoveRange(most, all.Count - most);
        isChanged = true;
    }

    public ITEM? Find(int id) => list.Find(item => item.id == id);
    public int GetValue(int id, int index) => Find(id)?.values.Get(index) ?? 0;
    public void Remove(int id) => Drop(list, item => item.id == id);
    public void LinkDataBase() => list.ForEach(item => item.GetData());

    public void Add(int id)
    {
        if (Find(id) == null) Append(list, new() { id = id });
    }

    public void AddForClub(int id, long time)
    {
        // The clan tag is read at this moment and stored with the mission.
        if (Find(id) == null) Append(list, new() { id = id, expiry_time = time, club_id = GameSparksContents.Instance.clans.GetClanTag() });
    }

    public void Accept(int id, bool value)
    {
        if (Find(id) is { } item) Change(ref item.accept, value);
    }

    public void Value(int id, int index, int value)
    {
        if (Find(id) is { } item) Change(item.values, index, value);
    }

    /// <summary>A rewarded mission is no longer held.</summary>
    public void Reward(int id, bool value)
    {
        // The flag is set before the removal, so whoever still has the item in hand sees it as
        // rewarded. With false the mission stays in the list.
        if (Find(id) is not { } item) return;
        Change(ref item.reward, value);
        if (value) Remove(id);
    }

    /// <summary>Has the rewards of a finished mission sent by the older mail.</summary>
    public bool DailyRewardCheck(int id)
    {
        // Only sends the mail and leaves the reward flag alone, so Reward has to follow or another
        // call sends it again. False also comes back for a complete mission without rewards.
        if (Find(id) is not { reward: false } item || !item.IsComplete()) return false;
        var rewards = item.GetData()?.rewards ?? [];
        foreach (var reward in rewards) GameSparksContents.Instance.mission.Send_RewardMail(reward.id, reward.count);
        return rewards.Count > 0;
    }

    public void SetFail(int id)
    {
        if (Find(id) is { } item) Change(ref item.isFailed, true);
    }

    /// <summary>Missions that the tables no longer know go too.</summary>
    public void RemoveByType(MissionData.TYPE type) => isChanged |= list.RemoveAll(item => (item.GetData()?.type ?? type) == type) > 0;

    /// <summary>
    /// The first in list order if there are several.
    /// </summary>
    public ITEM? GetClubMission() => list.Find(item => item.GetData()?.type == CLAN);

    public void RemoveClubMission()
    {
        if (GetClubMission() is { } item) Remove(item.id);
    }

    public bool HasNormalClear() => list.Exists(item => IsNormal(item) && item.IsComplete());
    public bool HasNormalNew() => list.Exists(item => IsNormal(item) && !item.accept);
    public int GetNormalCount() => list.Count(IsNormal);

    // Also the missions of a second story, while the first has the main entry.
    static bool IsNormal(ITEM item) =>
        item.GetData()?.type is EVENT or NORMAL or CHAPTER or EVENT_UPGRADABLEBUILDING && item.id != TOWN.UIWidgetMission.MAIN_MISSION_ID;

    public void BingoValue(int id, int value)
    {
        // With a total of 5, a value of 5 turns UNABLE into ABLE. A later 3 lowers current but
        // leaves ABLE, and REWARDED is not touched either.
        if (bingo_blocks.Find(block => block.id == id) is not { } block) return;
        block.current = value;
        if (value >= block.total && block.state == BINGO_STATE.UNABLE) block.state = BINGO_STATE.ABLE;
        isChanged = true;
    }

    public void AddNudge(int id) => Include(nudge, id);
    public void RemoveNudge(int id) => isChanged |= nudge.Remove(id);
}
