using Engine;
using static TOWN.BuildingWorkDaily;
using static USER.Mission;

namespace TOWN;

/// <summary>
/// The bingo board: finished blocks and full lines are claimed here, an open block shows its mission.
/// </summary>
public class UIPopupDaily : UIPopupBase
{
    public const string Popup = "town_attendence_mission";

    [Record]
    public class LIST
    {
        /// <summary>A block's cell is named with its place, a reward's with its id and place: "301,4".</summary>
        public SceneObject[] blocks = [], rewards = [];

        public void Build()
        {
            foreach (var (index, block) in bingo_blocks.Index()) FillData(blocks[index], block, index);
            foreach (var (index, cell) in rewards.Index()) cell.Active = index < bingo_rewards.Count;
            foreach (var (cell, reward) in rewards.Zip(bingo_rewards)) FillData(cell, reward);
        }

        static void FillData(SceneObject cell, BingoBlock block, int index)
        {
            var goal = GameDatabaseSearch.Mission(block.id)?.subjects[0] ?? new();
            cell.Name = $"{index}";
            Mark(cell, block.state).SetText("txt_count", Figures.Progress(block.current, block.total))
                .SetSlider("slider_count", block.current, block.total)
                .SetText("txt_name", goal.title).SetAtlasImage("img_icon", goal.icon)
                .SetImageVisible("img_icon2", goal.icon2 != "").SetAtlasImage("img_icon2", goal.icon2);
        }

        static void FillData(SceneObject cell, BingoReward reward)
        {
            cell.Name = $"{reward.id},{reward.index}";
            bool special = reward.state != BINGO_STATE.REWARDED && reward.type is BingoDraw.Extra or BingoDraw.RarePick;
            var widgets = Mark(cell, reward.state).SetImageVisible("img_special", special);
            if (PrizeOf(reward.id) is { } prize) MissionRewards.Paint(widgets, prize);
        }

        static UIWidgetHelper Mark(SceneObject cell, BINGO_STATE state) => cell.GetWidgetHelper()
            .SetImageVisible("img_reward", state == BINGO_STATE.ABLE)
            .SetImageVisible("img_complete", state == BINGO_STATE.REWARDED);
    }

    public LIST list = new();
    public UIWidgetEventEnd event_end = null!;
    public Label reward_count = null!;
    /// <summary>The strokes through the rows, then through the columns.</summary>
    public SceneObject[] bingo_lines = [];

    BuildingWorkDaily? work;
    int _secondsShown;

    static RewardData? PrizeOf(int id) => GameDatabase.Instance.reward_bingo.Find(row => row.id == id)?.reward.Get(0);
    static int[] KeysOf(SceneObject cell) => [.. cell.Name.Split(',').Select(StringUtility.GetID)];

    public void Open(BuildingWorkDaily work)
    {
        this.work = work;
        Init();
        USER.User.me.mission.Accept(MissionId, true);
        if (UIWidgetMission.Instance != null) UIWidgetMission.Instance.SelectUpdate(MissionId);
        Begin();
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BINGO_OPEN, count: 1);
    }

    public void Init()
    {
        if (work == null) return;
        if (work.NeedRefresh() || !IsWhole) work.Refresh();
        work.CheckBingo();
        event_end.SetByEndTimeString(true, GetLeftTime(), Localization.Get("904 Renews in"));
        Paint();
    }

    void Paint()
    {
        list.Build();
        SetRewardCount();
        SetBingoLine();
    }

    protected override void Update()
    {
        if (work == null || work.GetLeftTime() == _secondsShown) return;
        Refresh();
        _secondsShown = work.GetLeftTime();
        event_end.SetTime(GetLeftTime());
    }

    /// <summary>Draws the next board if its time has come, and shows what has happened in the town meanwhile.</summary>
    public void Refresh()
    {
        if (work == null) return;
        if (work.NeedRefresh()) work.Refresh();
        Paint();
    }

    public string GetLeftTime() => work == null ? "" : StringUtility.toTime(work.GetLeftTime());
    public void SetRewardCount() => reward_count.Text = $"{GetRewardCount()}/{bingo_rewards.Count}";

    public void SetBingoLine()
    {
        foreach (var (index, line) in bingo_lines.Index()) line.Active = bingo_rewards.Get(index) is { state: not BINGO_STATE.UNABLE };
    }

    public void OnBingoBlock(SceneObject cell)
    {
        if (work == null || GetBingoBlock2(cell.Id()) is not { } block) return;
        if (block.state == BINGO_STATE.ABLE) Claim(block, cell);
        if (block.state != BINGO_STATE.UNABLE) return;
        UIPopupStoryMissions.bingo_index = cell.Id();
        OnQuest(block.id);
    }

    void Claim(BingoBlock block, SceneObject cell)
    {
        SoundManager2.Instance.Play("stinger_3");
        MissionRewards.Pay(GameDatabaseSearch.Mission(block.id)?.rewards ?? [], cell, reward =>
        {
            if (reward.id.IsCurrency(KZMType.Gold)) MissionRewards.Log("빙고 보상", reward, this);
        });
        work!.SetBingoMissionState(block, BINGO_STATE.REWARDED);
        Paint();
    }

    public void OnBingoReward(SceneObject cell)
    {
        if (work == null || KeysOf(cell) is not [var id, var index]) return;
        if (GetBingoReward(id, index) is not { state: BINGO_STATE.ABLE } reward) return;
        if (PrizeOf(id) is { count: > 0 } prize)
        {
            UIPopupReward.Popup().SetTitle(Localization.Get("1312 Bingo reward")).AddList(MissionRewards.Unpack(prize))
                .SetSave(false)
                .SetComplete(() => MissionRewards.Log("빙고 보상", prize, this)).Open(false);
        }
        work!.SetBingoRewardState(reward, BINGO_STATE.REWARDED);
        Paint();
    }

    public void OnRewardTooltip(SceneObject cell)
    {
        if (PrizeOf(KeysOf(cell)[0]) is { } prize) MissionRewards.ShowName(prize.id, cell);
    }

    public void OnQuest(int id)
    {
        if (USER.User.current.own) UIPopupRoot.Instance.Open(UIPopupStoryMissions.Popup, id);
    }

    public void Close() => End(true);
    public override void Esc() => OnClose();

    public void OnClose()
    {
        SceneTown.BuildingLandUnselect();
        Close();
    }
}
