using Engine;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>
/// The one task that the player does for his clan. The board says whether he holds it, a mission of his own how far he is, and nobody else
/// begins or ends that mission: requests and windows tell here what has happened, and ask how it stands.
/// </summary>
public class ClanTask
{
    /// <summary>Holds the claim of the finish that was sent until its answer has come, also across a restart.</summary>
    const string FinishSent = "quest_finish_sent";

    static GameSparksClans Clans => GameSparksContents.Instance.clans;
    static USER.Mission Missions => User.me.mission;
    static string KeptCount => TownGlobalSetting.Instance.clan.task_mission_backup_count_key;

    static USER.Mission.ITEM? Mission => Missions.GetClubMission();
    static string Claim => Preferences.Text(FinishSent);

    /// <summary>The finish has counted although its answer was lost: the board names it as the player's last. Its reward comes by mail.</summary>
    static bool HasCounted => Claim != "" && Claim == Clans.quest.finished;

    /// <summary>
    /// What was sent as finished in this run, and not answered. The board may no longer show it as held; the back end answers a repeated
    /// request as it did the first.
    /// </summary>
    public (int Index, GameSparksClans.QUEST_SLOT Slot, GameSparksClans.TASK Task)? Unanswered { get; private set; }

    /// <summary>He is working on it. It ends when he joins a clan or leaves it.</summary>
    public bool IsRunning => Mission is { IsLost: false } mission && !mission.IsComplete();

    /// <summary>Before he takes another. What was done of an earlier one does not count for that, also if the game ends right then.</summary>
    public void MakeRoom()
    {
        Lose();
        Preferences.Delete(KeptCount);
        // Another machine may have ended the mission for which it was sent.
        Preferences.Delete(FinishSent);
        Preferences.Flush();
    }

    /// <summary>Gives the player the mission of the task that he holds, if he has none.</summary>
    /// <param name="isNew">He has just taken it.</param>
    public void Begin(bool isNew)
    {
        if (Mission != null || Clans.MyTask() is not var (_, slot, task)) return;
        if (Clans.MissionOf(slot, task.index) is not { subjects: [var subject, ..] } data) return;
        Missions.AddForClub(data.id, slot.expiry_time);
        Missions.Value(data.id, 0, Preferences.Has(KeptCount) ? (int)PlayerPrefsEx.GetLong(KeptCount)
            : Math.Min(subject.count, (int)MathF.Ceiling(task.progress * subject.count)));
        Preferences.Delete(KeptCount);
        Missions.Accept(data.id, !isNew);
        if (isNew) GameEvent.Publish(CLUB_TASK_NEW, data.id, 1);
        Save();
    }

    /// <summary>The mission never falls behind what has been reported of it, as from another machine.</summary>
    public static void CatchUp(float progress)
    {
        if (Mission is not { } mission || mission.GetData() is not { subjects: [var first, ..] }) return;
        int reported = (int)(progress * first.count);
        if (reported > mission.values.Get(0)) Missions.Value(mission.id, 0, reported);
    }

    /// <summary>Brings the mission in line with the board and the clan, as they are known by now.</summary>
    public void Compare()
    {
        if (Mission is not { } mission) return;
        if (mission.club_id != Clans.GetClanTag())
        {
            Clans.LOAD_CLAN_INFO2(() =>
            {
                if (Mission?.club_id != Clans.GetClanTag()) Lose();
            });
        }
        // What is unanswered is asked again when he looks at the board.
        else if (!mission.isFailed && Unanswered == null && (mission.IsLost || !Clans.IsTasking())) Fail();
    }

    /// <summary>He holds it no longer. The mission stays until he looks at the board, and reads why.</summary>
    public void Fail()
    {
        if (Mission is not { } mission) return;
        if (HasCounted) End();
        else
        {
            Missions.SetFail(mission.id);
            GameEvent.Publish(MISSION_UPDATE, count: 1);
        }
    }

    /// <summary>The player looks at the board, and has read what there was to say.</summary>
    public void Settle()
    {
        if (Clans.task_failed_log != null || Unanswered == null && Mission is { IsLost: true }) Lose();
        Clans.ClearTaskFailedLog();
        Begin(isNew: false);
    }

    /// <summary>The task has gone with its scroll or with the clan. What the player had finished by then is paid all the same.</summary>
    public void Lose()
    {
        if (Mission is not { } mission) return;
        if (!mission.IsComplete())
        {
            // It may come back.
            PlayerPrefsEx.SetLong(KeptCount, mission.values.Get(0));
            End();
        }
        else if (HasCounted) End();
        else
        {
            Pay();
            if (mission.GetData() is not { rewards: [var reward, ..] } task) return;
            UI.EarnManager.RaiseCounter(KZMType.ClubCoin, reward.count);      // no coins fly there
            UIPanelNotification.Instance.RegisterSuccess($"{AssetHelper.GetName(reward.id)} {Figures.Count(reward.count)}", task.title);
        }
    }

    /// <summary>The back end is about to hear that it is done.</summary>
    public void Send(int index, GameSparksClans.QUEST_SLOT slot, GameSparksClans.TASK task)
    {
        Unanswered = (index, slot, task);
        Preferences.Set(FinishSent, $"quest {slot.unique_code} task {task.index}");
        Preferences.Flush();
    }

    /// <summary>The record has been loaded anew: if the finish has counted, its reward is in the mailbox, and must not be asked for again.</summary>
    public void StopAsking() => Unanswered = null;

    /// <summary>The player has done it and is paid, also when the scroll has just gone.</summary>
    public void Pay()
    {
        if (Mission?.GetData() is not { rewards: [var reward, ..] }) return;
        GameEvent.Publish(CLUB_COIN_OBTAIN, reward.id, reward.count);
        GameEvent.Publish(CLUB_MISSION_TASK_COMPLETE, count: 1);
        LogEvent.GetGameLogItem().AddString("type", "CLUB_COIN_OBTAIN").AddNumber("count", reward.count)
            .AddNumber("total", AssetHelper.GetCount(KZMType.ClubCoin))
            .AddString("class", typeof(UIPopupClans_Quest_Mission).FullName).AddTimeStamp().Send(immediate: false);
        // Whatever of it has counted must not come once more.
        if (Claim != "") GameSparksContents.Instance.save.Receipt([Claim]);
        End();
    }

    public void End()
    {
        Missions.RemoveClubMission();
        Unanswered = null;
        Preferences.Delete(FinishSent);
        Save();
    }

    /// <summary>The board and the missions must not be stored at different states.</summary>
    static void Save()
    {
        Archive.Instance.Flush();
        GameEvent.Publish(MISSION_UPDATE, count: 1);
    }
}
