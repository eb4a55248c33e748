using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;
using static QuestAnswer;

// The player's clan task is worked on as a mission of his own. This keeps the two in step.
public partial class GameSparksClans
{
    const int ReportPause = 500;
    const float Finished = 1;

    /// <summary>The clan hears of a task's progress when it reaches one of these.</summary>
    static readonly float[] Marks = [.25f, .5f, .75f];

    /// <summary>The next progress that will be reported.</summary>
    float club_mission_task_amount;

    static USER.Mission Missions => User.me.mission;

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

    /// <summary>The mission never falls behind what has been reported of it, as from another machine.</summary>
    static void CatchUpWithReport(float progress)
    {
        if (Missions.GetClubMission() is not { } mission || mission.GetData() is not { subjects: [var first, ..] }) return;
        int reported = (int)(progress * first.count);
        if (reported > mission.values.Get(0)) Missions.Value(mission.id, 0, reported);
    }

    /// <summary>Wherever the player works on it.</summary>
    void ReportTask()
    {
        GameEvent.Receive(CLUB_TASK_NEW).Subscribe(_ => club_mission_task_amount = 0).AddTo(this);
        GameEvent.Receive(MISSION_UPDATE).Bursts(ReportPause).Subscribe(CheckTaskUpdate).AddTo(this);
    }

    /// <summary>The mission that follows the player's task may have passed a mark.</summary>
    void CheckTaskUpdate(GameEvent[] updates)
    {
        if (Missions.GetClubMission() is not { isFailed: false } mission) return;
        if (!Array.Exists(updates, update => update.id == mission.id)) return;
        if (Now >= mission.expiry_time || mission.club_id != GetClanTag()) return;
        float achieved = mission.GetAchieve();
        if (achieved < club_mission_task_amount) return;
        int passed = Array.FindLastIndex(Marks, mark => mark <= achieved);
        if (passed < 0) return;
        club_mission_task_amount = achieved < Finished && passed + 1 < Marks.Length ? Marks[passed + 1] : Finished;
        if (achieved < Finished) Report(Marks[passed]);
    }

    /// <summary>Nobody waits for the answer: the next mark tells more.</summary>
    void Report(float progress)
    {
        if (!quest.GetTaskIndex(out int slot, out int task)) return;
        TaskProgressUpdate(progress);
        TaskRequest("update_progress", slot, new AzureClient.AZRequestData().AddNumber("progress", progress))
            .SetEventAttribute("task_index", task).Send(_ => { });
    }

    /// <summary>Notes what has been reported of the player's task.</summary>
    public void TaskProgressUpdate(float value)
    {
        foreach (var slot in quest.slots) slot.GetTaskingMe()?.progress = value;
    }

    public void TaskUpdate()
    {
        if (!SceneTown.done || !IsLoadComplete || !IsWait() || !IsTaskCheckable) return;
        if (Missions.GetClubMission() is not { } mission) return;
        if (mission.club_id != GetClanTag())
        {
            LOAD_CLAN_INFO2(() =>
            {
                if (mission.club_id != GetClanTag()) DropClubMission(keepCount: true);
            });
            return;
        }
        // The board asks again for what is unanswered.
        if (mission.isFailed || IsFinishUnanswered) return;
        bool isOver = Now >= mission.expiry_time;
        if (!isOver && quest.HasTaskingMe()) return;
        EndLostMission();
        if (isOver && SceneTown.owner && UIWidgetMission.Instance != null) UIWidgetMission.Instance.SelectUpdate(mission.id);
    }

    void FailClubMission()
    {
        if (Missions.GetClubMission() is not { } mission) return;
        Missions.SetFail(mission.id);
        GameEvent.Publish(MISSION_UPDATE, count: 1);
    }

    /// <summary>The task has gone with its scroll or with the clan. What the player had finished by then is paid all the same.</summary>
    /// <param name="keepCount">For the case that an unfinished one comes back.</param>
    public void DropClubMission(bool keepCount)
    {
        if (Missions.GetClubMission() is { } mission)
        {
            if (mission.IsComplete()) PayLostTask(mission);
            else if (keepCount) PlayerPrefsEx.SetLong(Rules.task_mission_backup_count_key, mission.values.Get(0));
        }
        ForgetFinish();
        Missions.RemoveClubMission();
        GameEvent.Publish(MISSION_UPDATE, count: 1);
    }

    void PayLostTask(USER.Mission.ITEM mission)
    {
        // Then its reward comes by mail.
        if (HasFinishCounted) return;
        BookTask(mission, this);
        // It may have counted since the board was loaded, and must not come once more.
        if (ClaimUnanswered != "") GameSparksContents.Instance.save.Receipt([ClaimUnanswered]);
        if (mission.GetData() is { rewards: [var reward, ..] } task)
            UIPanelNotification.Instance.RegisterSuccess($"{AssetHelper.GetName(reward.id)} {Figures.Count(reward.count)}", task.title);
    }

    /// <summary>Pays the player for his task.</summary>
    public static void BookTask(USER.Mission.ITEM mission, object payer)
    {
        if (mission.GetData() is not { rewards: [var reward, ..] }) return;
        GameEvent.Publish(CLUB_COIN_OBTAIN, reward.id, reward.count);
        GameEvent.Publish(CLUB_MISSION_TASK_COMPLETE, count: 1);
        LogEvent.GetGameLogItem().AddString("type", "CLUB_COIN_OBTAIN").AddNumber("count", reward.count)
            .AddNumber("total", AssetHelper.GetCount(KZMType.ClubCoin)).AddClass(payer).AddTimeStamp().Send(immediate: false);
    }

    /// <summary>A town has been loaded.</summary>
    public void FailedTaskCheck()
    {
        if (quest.HasTaskingMe()) MissingMissionCheck();
        else if (!IsFinishUnanswered) EndLostMission();
    }

    // When the answer to its finish was lost with the last run, the task has counted, and its reward is in the mailbox.
    void EndLostMission()
    {
        if (HasFinishCounted) DropClubMission(keepCount: false);
        else FailClubMission();
    }

    /// <summary>Gives the player the mission of a task that he holds and has no mission for.</summary>
    public void MissingMissionCheck()
    {
        if (Missions.GetClubMission() != null || quest.slots.Find(slot => slot.IsTaskingMe()) is not { } slot) return;
        var task = slot.GetTaskingMe()!;
        if (GetMissionData(slot.id)?.missions.ElementAtOrDefault(slot.indexs.ElementAtOrDefault(task.index)) is not (> 0 and var id)) return;
        Missions.AddForClub(id, slot.expiry_time);
        int count = GameDatabaseSearch.Mission(id)?.subjects[0].count ?? 0;
        string backup = Rules.task_mission_backup_count_key;
        int value = Preferences.Has(backup) ? (int)PlayerPrefsEx.GetLong(backup) : Math.Min(count, (int)MathF.Ceiling(task.progress * count));
        // It belongs to this task: the next one begins at nothing.
        Preferences.Delete(backup);
        Missions.Value(id, 0, value);
        Missions.Accept(id, true);
        SaveMissions();
    }

    /// <summary>The board and the missions must not be stored at different states.</summary>
    public static void SaveMissions()
    {
        // A stage of the story is stored whole, and the missions with it.
        if (!TOWN.Chapter.tutorial) Archive.Instance.Run = true;
        Archive.Instance.Flush();
        GameEvent.Publish(MISSION_UPDATE, count: 1);
    }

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
            FailClubMission();
            GameEvent.Publish(CLUB_TASK_FAILED_NOTICE);
        };
    }
}
