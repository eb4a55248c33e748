using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The clan's board of tasks. It tells of rewards and new scrolls, and the clan of how the player's own task goes on.</summary>
public class BuildingWorkClanQuest : BuildingWorkFeature
{
    const int QuietMilliseconds = 500;
    const float Done = 1;

    /// <summary>A task's progress is reported when it reaches one of these.</summary>
    static readonly float[] Marks = [.25f, .5f, .75f];

    int CLAN_MISSION_NEW_SCROLL_OBTAIN;
    /// <summary>The next progress that will be reported.</summary>
    float club_mission_task_amount;

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksClans Clans => Services.clans;

    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_club_mission");

    protected override void Start()
    {
        GameEvent.onPostLoadComplete.Subscribe(_ => CheckBadge()).AddTo(this);
        GameEvent.Receive(CLUB_PURPOSE_REWARD_NOTICE, CLUB_PURPOSE_REWARD_REMOVE, REFRESH_CLUB_LEAGUE,
            UPDATE_CLUB_LEAGUE_MODEL, GET_CLUB_LEAGUE_REWARD).Subscribe(_ => CheckBadge()).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        CLAN_MISSION_NEW_SCROLL_OBTAIN =
            TownState.Instance.GetHandle(TownStateID.CLAN_MISSION_NEW_SCROLL_OBTAIN);
        GameEvent.Receive(CLUB_STORAGE_NEW_ITEM, SCROLL_OBTAIN).Where(_ => SceneTown.owner).Subscribe(_ => ChangeState()).AddTo(this);
        GameEvent.Receive(CLUB_TASK_NEW).Subscribe(_ => club_mission_task_amount = 0).AddTo(this);
        GameEvent.Receive(MISSION_UPDATE).Where(_ => SceneTown.owner).Bursts(QuietMilliseconds).Subscribe(CheckTaskUpdate).AddTo(this);
        ChangeState();
    }

    public void ChangeState()
    {
        TownState.Instance.SetValue(CLAN_MISSION_NEW_SCROLL_OBTAIN, Clans.box_storage.NewCount > 0);
        CheckBadge();
    }

    /// <summary>A reward goes before new scrolls.</summary>
    public void CheckBadge()
    {
        SceneTownWidget.Instance.Remove(Object);
        if (!SceneTown.owner || HasCompletedWork()) return;
        bool hasReward = Clans.IsJoinClan() && (Clans.purpose?.reward != null || Services.clans_league.reward != null);
        string? badge = hasReward ? "clan_reward" : Clans.box_storage.NewCount > 0 ? "clan_new_scroll" : null;
        if (badge != null)
            SceneTownWidget.Instance.Add(badge, Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }

    /// <summary>The mission that follows the player's task may have passed a mark.</summary>
    void CheckTaskUpdate(GameEvent[] updates)
    {
        if (User.me.mission.GetClubMission() is not { isFailed: false } mission) return;
        if (!Array.Exists(updates, update => update.id == mission.id)) return;
        if (SyncTimeControl.Instance.epoch_now >= mission.expiry_time || mission.club_id != Clans.GetClanTag()) return;
        float achieved = mission.GetAchieve();
        if (achieved < club_mission_task_amount) return;
        int passed = Array.FindLastIndex(Marks, mark => mark <= achieved);
        if (passed < 0) return;
        club_mission_task_amount = achieved < Done && passed + 1 < Marks.Length ? Marks[passed + 1] : Done;
        if (achieved < Done) Report(Marks[passed]);
    }

    /// <summary>Nobody waits for the answer: the next mark tells more.</summary>
    static void Report(float progress)
    {
        if (!Clans.quest.GetTaskIndex(out int slot, out int task)) return;
        Clans.TaskProgressUpdate(progress);
        GameSparksHelpers.Request("CLAN_TASK_EVENTS").SetEventAttribute("handler", "CLAN_TASK")
            .SetEventAttribute("operator", "update_progress").SetEventAttribute("index", slot)
            .SetEventAttribute("task_index", task)
            .SetEventAttribute("data", new AzureClient.AZRequestData().AddNumber("progress", progress)).Send(_ => { });
    }
}
