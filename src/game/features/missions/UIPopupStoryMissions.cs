using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>One mission or bingo block: who asks for what, the way there, and the reward.</summary>
public partial class UIPopupStoryMissions : UIPopupBase
{
    public const string Popup = "town_story_mission2";

    /// <summary>The block of the bingo board whose mission is shown.</summary>
    public static int bingo_index = -1;

    /// <summary>A request for the entries of the HUD's widget.</summary>
    public class MISSION_LIST
    {
        public List<SceneObject> list = [];
    }

    public INFO info = new();
    public NORMAL_LIST normal_list = new();
    public SceneObject arrow_root = null!, main_mission_deco = null!;

    [Runtime] public int select_mission_id;

    readonly MISSION_LIST missionList = new();
    /// <summary>The side list keeps its order for as long as the popup stays open.</summary>
    bool IsStart = true;

    static USER.Mission Missions => User.me.mission;
    bool IsBingo => MissionHelper.IsBingo(select_mission_id);
    /// <summary>Midnight has brought a new bingo board since the block was opened.</summary>
    bool IsOffTheBoard => IsBingo && BuildingWorkDaily.GetBingoBlock2(bingo_index)?.id != select_mission_id;
    bool IsCenterViewMainMission => select_mission_id == UIWidgetMission.MAIN_MISSION_ID;
    MissionData? Shown => Find(select_mission_id);

    static MissionData? Find(int id) =>
        MissionHelper.IsBingo(id) ? GameDatabaseSearch.Mission(id) : Missions.Find(id)?.GetData();

    static int ValueOf(MissionData mission, int subject) => MissionHelper.IsBingo(mission.id)
        ? BuildingWorkDaily.GetBingoBlock2(bingo_index)?.current ?? 0
        : Missions.GetValue(mission.id, subject);

    static bool IsComplete(MissionData mission) =>
        mission.subjects.Count > 0
            && mission.subjects.Index().All(one => ValueOf(mission, one.Index) >= one.Item.count);

    // While the player looks, a clan mate may bring the goods, a building be finished, or midnight bring a new bingo board.
    protected override void Start() => GameEvent.Receive(GOODS_OBTAIN, MISSION_UPDATE, MISSION_NEW).DebounceFrame(1).Where(_ => Running)
        .Subscribe(_ => Follow()).AddTo(this);

    void Follow()
    {
        if (IsOffTheBoard) OnClose();
        else info.Build(select_mission_id);
        normal_list.Refresh();
    }

    public void Open(int _id)
    {
        select_mission_id = _id;
        if (_id < 1)
        {
            Close();
            return;
        }
        info.Build(_id);
        Broker.Publish(missionList);
        main_mission_deco.Active = MissionHelper.Family(_id) == MissionHelper.MainFamily;
        if (IsStart) NormalListSetting();
        IsStart = false;
        normal_list.ItemSelectViewRefresh(_id);
        if (Missions.Find(_id) is { accept: false })
        {
            Missions.Accept(_id, true);
            RefreshEntries();
        }
        arrow_root.Active = normal_list.main.Active && normal_list.list.Count > 1;
        Begin();
    }

    void NormalListSetting()
    {
        normal_list.main.Active = !IsCenterViewMainMission
            && Shown is { type: not (MissionData.TYPE.CLAN or MissionData.TYPE.BINGO) };
        if (normal_list.main.Active) normal_list.Build();
    }

    void RefreshEntries()
    {
        normal_list.SelectUpdate(select_mission_id);
        if (UIWidgetMission.Instance != null) UIWidgetMission.Instance.SelectUpdate(select_mission_id);
    }

    public void Close() => End(true);
    public override void Esc() => OnClose();
    protected override void OnDisable() => IsStart = true;

    public void OnClose()
    {
        Object.Active = false;
        if (!IsBingo) GameEvent.Publish(CHAPTER_ADVANCE, count: 1);
        else if (UIPopupRoot.Activate<UIPopupDaily>(UIPopupDaily.Popup) is { } board) board.Init();
        // The story may have opened this popup again for its next mission.
        if (!Object.Active) Close();
    }

    public void OnQuickComplete(SceneObject obj)
    {
        int index = obj.Id();
        if (Shown is not { } mission || mission.subjects.Get(index) is not { } subject) return;
        if (IsOffTheBoard) return;
        Cash.AskToFinish(subject.cash, () => Finish(mission, index));
    }

    void Finish(MissionData mission, int index)
    {
        var subject = mission.subjects[index];
        // The town has gone on while the question stood.
        bool open = !IsOffTheBoard && ValueOf(mission, index) < subject.count;
        if (open && IsBingo) Missions.BingoValue(mission.id, subject.count);
        else if (open) Missions.Value(mission.id, index, subject.count);
        info.Build(mission.id);
        if (!open) return;

        if (IsComplete(mission)) GameEvent.Publish(MISSION_COMPLETE, mission.id, 1);
        UIPanelNotification.Instance.RegisterSuccess(Localization.Get("101 Completed!"), mission.title);
        GameEvent.Publish(CASH_USE, count: subject.cash);
        Cash.Record(subject.cash, "스토리 미션 즉시완료", this).AddNumber("rt_code", 0).AddNumber("index", index).AddID(mission.id).Send(immediate: true);
        RefreshEntries();
    }

    public void OnReward()
    {
        if (Shown is not { } mission || !IsComplete(mission)) return;
        bool bingo = IsBingo;
        var board = bingo ? SceneTown.Instance.FindBuildingWorkDaily() : null;
        var block = BuildingWorkDaily.GetBingoBlock(mission.id);
        if (bingo && (board == null || block?.state != USER.Mission.BINGO_STATE.ABLE)) return;

        int level = UserHelper.GetRank();
        MissionRewards.Pay(mission.rewards, info.reward_root, reward =>
        {
            if (MissionRewards.IsCash(reward.id)) MissionRewards.LogCash("스토리 미션 보상", reward.count, this);
        });
        if (board != null) board.SetBingoMissionState(block, USER.Mission.BINGO_STATE.REWARDED);
        MissionRewards.Retire(mission.id);
        ChapterHelper.CompleteMission(mission.id);
        Close();
        // After a new level it is the celebration that lets the story go on.
        if (!bingo && UserHelper.GetRank() <= level) GameEvent.Publish(CHAPTER_ADVANCE, count: 1);
    }

    public void OnNextMission() => Step(GetNextMissionId(true));
    public void OnPrevMission() => Step(GetNextMissionId(false));
    public void OnSelectNormalListMission(SceneObject obj) => Step(obj.Id());

    void Step(int id)
    {
        if (normal_list.list.Exists(entry => entry.Id() == id)) Open(id);
    }

    /// <summary>The side list's entry after the shown mission or before it; 0 when the list is empty.</summary>
    public int GetNextMissionId(bool forward)
    {
        var entries = normal_list.list;
        if (entries.Count == 0) return 0;
        int at = entries.FindIndex(entry => entry.Id() == select_mission_id);
        return entries[forward ? (at + 1) % entries.Count : at > 0 ? at - 1 : entries.Count - 1].Id();
    }

    public void OnShortcuts(SceneObject obj) => StartRoutine(Shortcut(obj.Id()));

    IEnumerator Shortcut(int index)
    {
        yield return null;
        if (Shown?.subjects.Get(index) is not { } subject || ItemDetailOpen(subject)) yield break;
        Close();
        Broker.Publish(subject);
    }

    public void OnItemDetailOpen(SceneObject obj)
    {
        if (Shown?.subjects.Get(obj.Id()) is { } subject) ItemDetailOpen(subject);
    }

    /// <summary>False for a subject that is not about goods.</summary>
    static bool ItemDetailOpen(MissionData.SUBJECT subject)
    {
        if (subject.behaviour is not (GOODS_COUNT or GOODS_OBTAIN)) return false;
        UIPopupRoot.Instance.Open("town_item_detail")!.Get<UIPopupItemDetail>()!.SetItem(subject.target).Build(true);
        return true;
    }

    public void OnTooltipReward(SceneObject obj) => MissionRewards.ShowName(obj.Id(), obj);

    public void OnMapTooltip(SceneObject obj)
    {
        if (Shown?.subjects.Get(obj.Id()) is not { map: not UIWidgetMission.AnyMap } subject) return;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(subject.title).AddLine()
            .AddContents(Localization.Get(subject.map == 0 ? "1527 On Sunmere" : "1528 On Coral Hill")).End()
            .Show(obj, new(-150, 50, 0));
    }
}
