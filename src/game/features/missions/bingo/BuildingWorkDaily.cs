using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using static USER.Mission;

namespace TOWN;

/// <summary>
/// The bingo house. It keeps the player's own board: nine blocks, and a reward for each row and column.
/// </summary>
public class BuildingWorkDaily : BuildingWork
{
    /// <summary>Stands in the player's missions for as long as the board has something to claim.</summary>
    public const int MissionId = 600_000;
    public const int Side = 3, Blocks = Side * Side, Lines = 2 * Side;
    const float SecondsBetweenChecks = 30;

    /// <summary>The player level from which there is a board.</summary>
    public int rank = 5;

    NPCWidget? widget;

    static USER.Mission Record => User.me.mission;
    public static List<BingoBlock> bingo_blocks => Record.bingo_blocks;
    public static List<BingoReward> bingo_rewards => Record.bingo_rewards;

    bool Unlocked => UserHelper.GetRank() >= rank;
    /// <summary>There is a board. A host's table may have fewer prizes than lines.</summary>
    public static bool IsWhole => bingo_blocks.Count == Blocks;
    static bool IsDue => Record.bingo_refresh_time != DayCount.EndOfUtcDay;

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        BuildingHelper.LowBatteryMode(Object);
        // A copy in a viewer must not count a second time.
        if (b is not BuildingPreview) GameEvent.Receive().Subscribe(Hear).AddTo(this);
    }

    public override SceneObject? OpenPopup()
    {
        if (Unlocked) return UIPopupRoot.Instance.Open(UIPopupDaily.Popup, this);
        UIPopupRoot.Instance.Open("town_content_preview", building.ID);
        return null;
    }

    void Hear(GameEvent e)
    {
        if (!Unlocked) return;
        if (e.behaviour != LOAD_COMPLETE) Count(e);
        // Several levels at once may pass the one that opens the board.
        bool opened = e.behaviour == RANK_UP && !IsWhole;
        if (opened || e.behaviour == LOAD_COMPLETE && SceneTown.owner) Resume();
    }

    void Resume()
    {
        if (NeedRefresh() || !IsWhole) Refresh();
        else AddMission();
        CheckBingo();
        RemoveBadge();
        StopRoutine(nameof(_REFRESH_CHECK));
        StartRoutine(nameof(_REFRESH_CHECK));
    }

    void Count(GameEvent e)
    {
        for (int i = 0; i < bingo_blocks.Count; i++)
        {
            var block = bingo_blocks[i];
            if (block.behaviour != e.behaviour || block.current >= block.total) continue;
            if (GameDatabaseSearch.Mission(block.id) is not { subjects: [var goal, ..] }) continue;
            if (goal.target > 0 && goal.target != e.id) continue;
            block.current += e.count;
            CheckBingo();
            DataSave();
        }
    }

    IEnumerator _REFRESH_CHECK()
    {
        while (Unlocked)
        {
            yield return SecondsBetweenChecks;
            if (!IsDue) continue;
            if (UIPopupRoot.Instance.Find(UIPopupDaily.Popup) is { Active: true } popup) popup.Send("Refresh");
            else Refresh();
        }
    }

    /// <summary>Draws a new board. What was not claimed of the old one is gone.</summary>
    public void Refresh()
    {
        Clear();
        SetBingoMission();
        SetBingoReward();
        SetRefreshTime();
        AddMission();
        RemoveBadge();
        DataSave();
    }

    public void Clear()
    {
        Record.bingo_refresh_time = 0;
        Record.Remove(MissionId);
        GameEvent.Publish(MISSION_REMOVE, count: 1);
        bingo_blocks.Clear();
        bingo_rewards.Clear();
    }

    public void SetBingoMission() => bingo_blocks.AddRange(BingoDraw.Blocks(UserHelper.GetRank()));
    public void SetBingoReward() => bingo_rewards.AddRange(BingoDraw.Rewards(UserHelper.GetRank()));
    public void SetRefreshTime() => Record.bingo_refresh_time = DayCount.EndOfUtcDay;
    public int GetLeftTime() => (int)(SyncTimeControl.Calendar.EpochResetTime - SyncTimeControl.Calendar.EpochSeconds);
    public void DataSave() => Record.isChanged = true;
    public void RemoveBadge() => SceneTownWidget.Instance.Dispose(ref widget);

    /// <summary>True once a day: the answer moves the time on, so whoever gets it must draw the new board.</summary>
    public bool NeedRefresh()
    {
        if (!IsDue) return false;
        SetRefreshTime();
        return true;
    }

    public void AddMission()
    {
        if (!ExistBingoMission()) return;
        Record.Add(MissionId);
        GameEvent.Publish(MISSION_NEW, count: 1);
    }

    /// <summary>The blocks of a line: the rows come first, then the columns.</summary>
    public static IEnumerable<int> BlocksOf(int line) =>
        Enumerable.Range(0, Side).Select(step => line < Side ? line * Side + step : step * Side + line - Side);

    /// <summary>A block counts for its lines once it has been claimed.</summary>
    public void CheckBingo()
    {
        for (int i = 0; i < bingo_blocks.Count; i++)
        {
            var block = bingo_blocks[i];
            block.current = Math.Min(block.current, block.total);
            if (block.current == block.total && block.state == BINGO_STATE.UNABLE)
                SetBingoMissionState(block, BINGO_STATE.ABLE);
        }
        for (int line = 0; line < bingo_rewards.Count; line++)
        {
            var reward = bingo_rewards[line];
            if (!IsClaimed(line)) reward.state = BINGO_STATE.UNABLE;
            else if (reward.state == BINGO_STATE.UNABLE) SetBingoRewardState(reward, BINGO_STATE.ABLE);
        }
    }

    static bool IsClaimed(int line) =>
        BlocksOf(line).All(index => GetBingoBlock2(index)?.state == BINGO_STATE.REWARDED);

    public void SetBingoMissionState(int id, BINGO_STATE state) => SetBingoMissionState(GetBingoBlock(id), state);

    public void SetBingoMissionState(BingoBlock? block, BINGO_STATE state)
    {
        if (block == null) return;
        if (state == BINGO_STATE.ABLE && block.state == BINGO_STATE.UNABLE)
            UIPanelNotification.Instance.RegisterSuccess(Localization.Get("101 Completed!"),
                GameDatabaseSearch.Mission(block.id) is { subjects: [var goal, ..] } ? goal.title : building.data!.name);
        block.state = state;
        GameEvent.Publish(BINGO_MISSION_UPDATE, count: 1);
        if (state == BINGO_STATE.REWARDED) GameEvent.Publish(BINGO_MISSION_COMPLETE, count: 1);
        CheckBingo();
        RemoveBadge();
        DataSave();
    }

    public void SetBingoRewardState(int id, int index, BINGO_STATE state) =>
        SetBingoRewardState(GetBingoReward(id, index), state);

    public void SetBingoRewardState(BingoReward? reward, BINGO_STATE state)
    {
        if (reward == null) return;
        reward.state = state;
        GameEvent.Publish(BINGO_MISSION_UPDATE, count: 1);
        if (ClearedAll())
        {
            Record.Remove(MissionId);
            GameEvent.Publish(MISSION_REMOVE, MissionId, 1);
        }
        RemoveBadge();
        DataSave();
    }

    // What the record says, also on a map without the house.
    public static BingoBlock? GetBingoBlock(int id) => bingo_blocks.Find(block => block.id == id);
    public static BingoBlock? GetBingoBlock2(int index) => bingo_blocks.Get(index);
    public static BingoReward? GetBingoReward(int id, int index) =>
        bingo_rewards.Find(one => one.id == id && one.index == index);
    public static bool ExistCompleteMission() => bingo_blocks.Exists(block => block.state == BINGO_STATE.ABLE);
    public static bool ExistCompleteReward() => bingo_rewards.Exists(reward => reward.state == BINGO_STATE.ABLE);
    public static int GetRewardCount() => bingo_rewards.Count(reward => reward.state == BINGO_STATE.REWARDED);
    public static bool ClearedAll() => GetRewardCount() == bingo_rewards.Count;
    public static bool ExistBingoMission() =>
        !ClearedAll() || bingo_blocks.Exists(block => block.state != BINGO_STATE.REWARDED);
}
