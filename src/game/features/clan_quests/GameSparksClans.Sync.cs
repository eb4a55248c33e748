using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;
using static QuestAnswer;

// What goes on by itself while the player plays: scrolls that he wins, how far his task is, and what the back end tells.
public partial class GameSparksClans
{
    const int ReportPause = 500;

    /// <summary>The clan hears of a task's progress when it reaches one of these.</summary>
    static readonly float[] Marks = [.25f, .5f, .75f];

    public readonly ClanTask own_task = new();

    public void ADD_BOX(int id, Action? callback) => ADD_BOX(id, 1, callback);

    /// <summary>Sends scrolls that the player has won to his storage.</summary>
    /// <param name="callback">Runs when the last of them is there.</param>
    public void ADD_BOX(int id, int count, Action? callback)
    {
        Outbox.Parcel? last = null;
        for (int i = 0; i < count; i++) last = User.me.outbox.Add(ScrollRequest(id));
        if (last != null && callback != null) OutboxAnswers.Where(told => told.Parcel == last).Take(1).Subscribe(_ => callback()).AddTo(this);
    }

    public static AzureClient.LogEventRequest ScrollRequest(int id) =>
        BoxRequest("change_count").SetEventAttribute("itemID", id).SetEventAttribute("count", 1).SetEventAttribute("state", 0);

    static Observable<(Outbox.Parcel Parcel, AzureClient.AZData Reply)> OutboxAnswers =>
        GameSparksContents.Instance.outbox.onAnswered.Where(static told => told.Parcel.EventKey == Family);

    void StoreScroll(AzureClient.AZData reply)
    {
        if (reply.GetObject("new_item") is not { } item) return;
        if (reply.GetIntOrDefault("return_code") == Done)
        {
            box_storage.boxs.Add(BOX.From(item));
            box_storage.box_new_count++;
        }
        else
        {
            box_storage.temp_boxs.Add(TEMP_BOX.From(item));
            box_storage.temp_box_new_count++;
        }
        GameEvent.Publish(CLUB_STORAGE_NEW_ITEM, count: 1);
    }

    /// <summary>Wherever the player works on it.</summary>
    void ReportTask() => GameEvent.Receive(MISSION_UPDATE).Bursts(ReportPause).Subscribe(_ => CheckTaskUpdate()).AddTo(this);

    /// <summary>The mission that follows the player's task may have passed a mark. Nobody waits for the answer: the next mark tells more.</summary>
    void CheckTaskUpdate()
    {
        if (!own_task.IsRunning || !quest.GetTaskIndex(out int slot, out int task)) return;
        float achieved = User.me.mission.GetClubMission()!.GetAchieve(), passed = Marks.LastOrDefault(mark => mark <= achieved);
        if (passed <= quest.slots[slot].FindTask(task)!.progress) return;
        TaskProgressUpdate(passed);
        TaskRequest("update_progress", slot, new AzureClient.AZRequestData().AddNumber("progress", passed))
            .SetEventAttribute("task_index", task).Send(_ => { });
    }

    /// <summary>Notes what has been reported of the player's task.</summary>
    public void TaskProgressUpdate(float value)
    {
        foreach (var slot in quest.slots) slot.GetTaskingMe()?.progress = value;
    }

    readonly NextLook _again = new();

    /// <summary>Runs in every frame. When the clan was asked for in vain, nobody else would ask again.</summary>
    public void TaskUpdate()
    {
        if (!SceneTown.done || !IsLoadComplete || !IsWait()) return;
        if (IsTaskCheckable) FailedTaskCheck();
        else if (_again.TakeTurn())
        {
            Look(OwnClanRequest, reply =>
            {
                if (!IsJoinClan() && reply.GetObject("data") == null)
                {
                    // He is in none, as he knows. What else is loaded would keep the service from his clicks.
                    IsTaskCheckable = true;
                    return;
                }
                ReadOwnClan(reply);
                // It may be a clan that he did not know of.
                League.LOAD_CLAN_QUEST_LEAGUE(null);
            });
        }
    }

    public void FailedTaskCheck() => own_task.Compare();
    public void MissingMissionCheck() => own_task.Begin(isNew: false);

    /// <summary>What the back end pushes about the quests.</summary>
    void QuestEventSetting()
    {
        quest_events["CLAN_TASK_FINISH"] = data =>
        {
            box_storage.box_new_count++;
            purpose?.score = data.GetIntOrDefault("score");
            GameEvent.Publish(CLUB_STORAGE_NEW_ITEM, count: 1);
        };
        quest_events["CLAN_TASK_FAILED"] = _ =>
        {
            own_task.Fail();
            GameEvent.Publish(CLUB_TASK_FAILED_NOTICE);
        };
    }
}
