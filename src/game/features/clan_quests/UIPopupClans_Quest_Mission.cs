using System.Collections;
using Engine;
using R3;
using UI;
using USER;
using static GameEvent.BEHAVIOUR;
using static QuestAnswer;

namespace TOWN;

/// <summary>
/// The board of quests: scrolls are hung up, their tasks taken and, once their mission is done, finished here. What needs a
/// grade stands in the other file.
/// </summary>
public partial class UIPopupClans_Quest_Mission : UIPopupClans_Quest.PANEL
{
    public MISSION mission = new();
    public UIQuestTaskDetail detail = null!;
    public UIQuestGiveUp give_up = null!;
    public UIQuestConfig config = null!;
    public SceneObject config_button = null!, config_guide = null!;
    /// <summary>Takes all touches while a reward is shown.</summary>
    public SceneObject block = null!;

    /// <summary>Set by whoever wants the held task to be shown. The page does so anyway.</summary>
    [Runtime] public bool IsAutoSelect;

    static USER.Mission Missions => User.me.mission;
    static long Now => SyncTimeControl.Instance.epoch_now;

    protected override void Awake()
    {
        mission.SlotEnded = SlotEnded;
        GameEvent.onProfileManagerUpdate.Where(_ => Running).Subscribe(_ =>
        {
            mission.SlotRefresh();
            mission.TaskRefresh();
        }).AddTo(this);
    }

    public override void Open()
    {
        base.Open();
        block.Active = false;
        config.Close();
        config_button.Active = config_guide.Active = false;
        Load();
    }

    void Load()
    {
        Root.IsWait = true;
        mission.Clear();
        detail.Open();
        Clans.LOAD_CLAN_QUEST(goal: false, view: true, Loaded, () =>
        {
            mission.Build();
            Root.IsWait = false;
        });
    }

    void Loaded()
    {
        TellLostTask();
        Clans.own_task.Settle();
        mission.Build();
        detail.TaskCountRefresh();
        if (Clans.IsTakeTaskable()) SelectFirstFree();
        else SelectMine();
        ClaimUnanswered();
        IsAutoSelect = false;
        Root.bottom.PurposeRefresh();
        Root.IsWait = false;
        ShowRights();
    }

    /// <summary>The buttons for which it takes a grade. The player's own and the one that is asked for can change while he looks.</summary>
    void ShowRights()
    {
        config_button.Active = Clans.IsJoinClan() && Clans.clan_info.MyGrade() == GameSparksClans.GRADE.MASTER;
        Root.bottom.BoxGiveUpActiveSetting(mission.select_slot != null);
    }

    /// <summary>Members take tasks and hang up scrolls while the player looks.</summary>
    protected override void Update()
    {
        if (!Clans.IsJoinClan() || IsDeciding || !others.TakeTurn(Clans)) return;
        Clans.RENEW_CLAN_QUEST(read =>
        {
            if (!IsOpen || IsDeciding) return;
            string scroll = mission.select_slot?.unique_code ?? "";
            read();
            Renew(scroll);
        });
    }

    /// <summary>What the player is being asked, or shown, is about the board as it was.</summary>
    bool IsDeciding => Root.IsWait || block.Active || give_up.IsOpen || config.IsOpen || Root.box_question.IsOpen || Root.upgrade.IsOpen;

    /// <param name="scroll">The selected one, which may have gone.</param>
    void Renew(string scroll)
    {
        Root.bottom.PurposeRefresh();
        if (mission.select_slot is not { } slot) mission.SlotRefresh();
        else if (slot.IsEmpty() || slot.unique_code != scroll) ClearSelection();
        else
        {
            mission.SlotRefresh();
            mission.TaskRefresh();
            if (detail.index >= 0) detail.Select(slot, mission.select_slot_index, detail.index, animate: false);
        }
        ShowRights();
        ClaimUnanswered();
    }

    /// <summary>Says why the player's task is gone: somebody has taken its scroll away, or its time is over.</summary>
    static void TellLostTask()
    {
        if (Clans.task_failed_log is { } lost)
            UIToast.Message(lost.type == GameSparksClans.TASK_FALE_STATE.OUT_OWNER
                ? Localization.Format("1010 {0} left the clan.", lost.name_owner) : Localization.Format("1124 {0} removed a scroll.", lost.name));
        else if (Missions.GetClubMission() is { } held && Now >= held.expiry_time && !held.IsComplete())
            UIToast.Message(Localization.Get("1140 Your clan task has expired."));
    }

    public override void Close()
    {
        StopRoutines();
        block.Active = false;
        if (give_up.IsOpen) give_up.Close();
        config.Close();
        OnCloseConfigGuide();
        Root.bottom.BoxGiveUpActiveSetting(false);
        base.Close();
    }

    public override bool Esc()
    {
        if (!Clans.IsWait() || block.Active) return false;
        if (!give_up.IsOpen && !config.IsOpen) return true;
        if (give_up.IsOpen) give_up.Close();
        else if (config_guide.Active) OnCloseConfigGuide();
        else config.Close();
        return false;
    }

    /// <summary>The player's task has been lost while he looks: he hears why.</summary>
    public void AllRefresh()
    {
        if (give_up.IsOpen) give_up.Close();
        if (!IsDeciding && Clans.IsWait()) Load();
    }

    void ClearSelection()
    {
        mission.Unselect();
        Root.bottom.BoxGiveUpActiveSetting(false);
        detail.SetEmpty();
    }

    void SlotEnded(bool wasSelected)
    {
        if (!wasSelected) return;
        ClearSelection();
        if (give_up.IsOpen) give_up.Close();
        if (Root.box_question.IsOpen) Root.box_question.Close();
    }

    void SelectFirstFree()
    {
        foreach (var (index, slot) in Clans.quest.slots.Index())
        {
            if (slot.IsEmpty()) continue;
            int task = slot.indexs.Index().ToList().FindIndex(one => slot.FindTask(one.Index) is null or { IsFree: true }
                && Clans.MissionOf(slot, one.Index) is { } data && data.requireRank <= UserHelper.GetRank());
            if (task < 0) continue;
            SelectSlot(index, task);
            return;
        }
    }

    void SelectMine()
    {
        if (Clans.GetTaskingSlotIndex() is [var slot, var task, ..]) SelectSlot(slot, task);
    }

    public void OnSelectSlot(SceneObject slot)
    {
        int index = StringUtility.GetIndex(slot.Name);
        if (index != mission.select_slot_index) SelectSlot(index);
    }

    /// <summary>The storage has hung a scroll up here.</summary>
    public void AutoSelectSlot(int index) => SelectSlot(index);
    public void SlotRefresh() => mission.SlotRefresh();

    void SelectSlot(int index, int task = 0)
    {
        if (Clans.quest.slots.ElementAtOrDefault(index) is not { } slot) return;
        if (slot.IsEmpty() && Now < Clans.GetPrivateLockTime(index)) UIToast.Message(Localization.Get("quest.reserved"));
        else if (slot.IsLock()) OfferUnlock(index);
        else if (slot.IsEmpty()) Root.storage.OpenFor(index);
        else
        {
            mission.SelectSlot(index);
            Root.bottom.BoxGiveUpActiveSetting(true);
            detail.Open();
            SelectTask(task, checkComplete: true);
        }
    }

    public void OnSelectTask(SceneObject row)
    {
        int task = mission.TaskOf(row);
        // One that is done, but has not been paid for want of an answer, is asked for again.
        if (task != mission.select_task || IsCompleteMission()) SelectTask(task, checkComplete: true);
    }

    void SelectTask(int task, bool checkComplete)
    {
        if (mission.select_slot is not { } slot) return;
        mission.SelectTask(task);
        detail.Select(slot, mission.select_slot_index, task, animate: true);
        if (checkComplete && slot.FindTask(task) is { IsMine: true, is_complete: false }) CheckTaskingComplete();
    }

    public static bool IsCompleteMission() => Missions.GetClubMission()?.IsComplete() == true;

    void CheckTaskingComplete()
    {
        if (!IsCompleteMission() || Missions.GetClubMission() is not { isFailed: false } held || held.GetData() is not { rewards: [var reward, ..] }) return;
        int scroll = mission.select_slot!.id, place = mission.select_slot_index;
        block.Active = true;
        Clans.TASK_SUCCESS(held.id, code =>
        {
            if (code == Done)
            {
                StopRoutines();
                StartRoutine(ShowReward(reward.count, scroll, place));
                return;
            }
            block.Active = false;
            if (code != Changed) return;
            mission.SlotRefresh();
            ClearSelection();
            ShowCoins(reward.count);
        }, () => block.Active = false);
    }

    static UIPopupReward ShowCoins(int coins) =>
        UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).Add(KZMType.ClubCoin, coins).Open(true);

    /// <summary>Where the board shows the task as done already, but the player has not been paid.</summary>
    static void ClaimUnanswered()
    {
        if (!Clans.IsTakeTaskable() || Clans.own_task.Unanswered == null) return;
        if (Missions.GetClubMission() is not { } held || held.GetData() is not { rewards: [var reward, ..] }) return;
        Clans.TASK_SUCCESS(held.id, code =>
        {
            if (code is not (Done or Changed)) return;
            ShowCoins(reward.count);
            // It may have been the scroll's last. An open storage looks for itself: what the player has chosen there must not be exchanged.
            if (Root.storage.IsOpen) GameEvent.Publish(CLUB_STORAGE_NEW_ITEM, count: 1);
            else Clans.LOAD_CLAN_BOX_STORAGE(load_quest: false, view: false, static () => GameEvent.Publish(CLUB_STORAGE_NEW_ITEM, count: 1));
        });
    }

    /// <summary>The coins are booked already. If the scroll is complete, its reward waits in the storage.</summary>
    IEnumerator ShowReward(int coins, int scroll, int place)
    {
        var shown = ShowCoins(coins);
        mission.SlotRefresh();
        mission.TaskRefresh();
        while (shown.Object.Active) yield return null;
        if (mission.select_slot is { } slot && !slot.IsEmpty())
        {
            block.Active = false;
            SelectTask(mission.select_task, checkComplete: false);
            yield break;
        }
        string open = GameSparksClans.ScrollIcon(scroll, open: true);
        int score = GameDatabase.Instance.club_scrolls.Find(row => row.id == scroll)?.score ?? 0;
        Root.upgrade.RewardSetting().Build(GameSparksClans.ScrollIcon(scroll, open: false), open);
        Clans.box_storage.box_new_count++;
        GameEvent.Publish(CLUB_STORAGE_NEW_ITEM, count: 1);
        if (Clans.IsJoinClan() && Clans.purpose is { IsPlay: true, IsNeedReload: false } goal) goal.score += score;
        ClearSelection();
        detail.Open();
        block.Active = false;
        while (Root.upgrade.IsOpen) yield return null;
        FlyReward(open, score, mission.slots[place]);
    }

    /// <param name="slot">Where the scroll hung.</param>
    static void FlyReward(string picture, int score, SceneObject slot)
    {
        var from = UITools.GetPosition(slot);
        BaseObjectMovement.Create("ui_obtain_object", picture, 0, from, Space.Self, UITools.GetPosition(Root.storage_widget), Space.Self,
            () => GameEvent.Publish(STORAGE_UPDATE));
        if (!Clans.IsJoinClan()) return;
        BaseObjectMovement.Create("ui_club_mission_point", "", score, from, Space.Self, UITools.GetPosition(Root.bottom.purpose_score), Space.Self,
            () => Root.bottom.PurposeRefresh());
    }

    public void OnTakeTask(SceneObject button)
    {
        if (!Clans.IsTakeTaskable())
        {
            SelectMine();
            mission.RowOf(mission.select_task)?.PunchScale(new(.3f), .25f);
            return;
        }
        int task = detail.index;
        if (mission.select_slot is not { } slot || task < 0 || task >= slot.indexs.Count) return;
        if (slot.FindTask(task) is { IsLocked: true } locked)
        {
            UIToast.Message(Localization.Format("191 {0} left", StringUtility.toTime((int)((locked.deactivate_time - Now) / 1000))));
            return;
        }
        int place = mission.select_slot_index;
        if (Clans.GetTaskCount() > 0) Take(place, slot.unique_code, task, price: 0, button);
        else UIPopupBuyProduct.CheckNonCurrencyUpdate([new(KZMType.ClubMissionPoint, 1)],
            () => Take(place, slot.unique_code, task, Clans.GetTaskCount() > 0 ? 0 : AssetHelper.GetCash((int)KZMType.ClubMissionPoint), button));
    }

    void Take(int place, string scroll, int task, int price, SceneObject button)
    {
        // The board may have been renewed while he was asked.
        if (Clans.quest.slots.ElementAtOrDefault(place) is not { } slot || slot.IsEmpty() || slot.unique_code != scroll)
        {
            UIToast.Message(Localization.Get("1214 This has changed. Please..."));
            return;
        }
        Clans.TAKE_TASK(place, task, price > 0, (code, _) =>
        {
            if (code == Done)
            {
                ShowTaken(task, button);
                mission.SlotRefresh();
                mission.TaskRefresh();
                SelectTask(task, checkComplete: false);
                detail.TaskCountRefresh();
                if (price > 0) Cash.Spend(price, "클럽미션 기회 구매", this);
            }
            else if (code == Changed)
            {
                mission.SlotRefresh();
                if (slot.unique_code == scroll && !slot.IsEmpty())
                {
                    mission.TaskRefresh();
                    SelectTask(task, checkComplete: false);
                }
                else ClearSelection();
            }
            mission.TaskStartMessageSetting();
        });
    }

    void ShowTaken(int task, SceneObject button)
    {
        UIToast.Message("-1", button);
        if (mission.RowOf(task) is not { } row) return;
        BaseObjectMovement.Create("ui_club_mission_use", "", 0, UITools.GetPosition(button), Space.Self, UITools.GetPosition(row), Space.Self);
    }

    public void OnLevelLack() => UIToast.Message(Localization.Get("286 Your level or rank is too low."));
    public void OnTaskCountTooltip(SceneObject target) => UIPopupClans_Quest_Bottom.Explain("1213 Tasks you can take", target);

    /// <summary>Leads to where the player's task is done.</summary>
    public void OnShortcuts()
    {
        if (Missions.GetClubMission()?.GetData() is not { subjects: [var subject, ..] }) return;
        Root.Close();
        SceneTown.BuildingLandUnselect();
        if (subject.map != UIWidgetMission.AnyMap && subject.map != SceneTown.map_id) UIWidgetMission.MoveFor(subject, subject.map);
        else Broker.Publish(subject);
    }
}
