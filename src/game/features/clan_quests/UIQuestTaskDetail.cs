using Engine;
using USER;

namespace TOWN;

/// <summary>The selected task: how far it is, who works on it, and what the player can do about it.</summary>
public class UIQuestTaskDetail : Component
{
    // The grounds of the board.
    const int Free = 0, Locked = 1, Others = 2, Mine = 3;

    public SceneObject task = null!, reset_timer = null!;
    public Label task_count = null!;
    public Color[] board_colors = [];

    /// <summary>The position of the shown task; -1 for none.</summary>
    [Runtime] public int index = -1;

    GameSparksClans.QUEST_SLOT? _slot;
    int _place;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;
    static GameSparksClansLeague League => GameSparksContents.Instance.clans_league;
    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    public void Open()
    {
        SetEmpty();
        TaskCountRefresh();
    }

    public void SetEmpty()
    {
        index = -1;
        _slot = null;
        Widgets.SetActive("wdg_unselect", true).SetActive("wdg_shown", false);
    }

    /// <summary>The free takes that are left, and when the next comes back.</summary>
    public void TaskCountRefresh()
    {
        int free = League.GetFreeTaskCount(), count = Clans.GetTaskCount();
        task_count.Text = $"{(count < 1 ? "[E23B35]" : "")}{Math.Max(0, count)}{(count < 1 ? "[-]" : "")}/{free}";
        reset_timer.Active = count < free;
        if (count >= free) return;
        long interval = League.GetTaskCountIntervalTime() * 60, wait = Clans.quest.task_time - SyncTimeControl.Instance.EpochSeconds;
        long next = interval > 0 && wait % interval is > 0 and var part ? part : interval;
        reset_timer.GetWidgetHelper().SetCountdown("txt_reset",
            Deadline.EpochSeconds(SyncTimeControl.Instance.EpochSeconds + next, TimeSpan.FromSeconds(interval)), () =>
            {
                TaskCountRefresh();
                Repaint();
            });
    }

    void Repaint()
    {
        if (_slot != null && index >= 0) Select(_slot, _place, index, animate: false);
    }

    public void Select(GameSparksClans.QUEST_SLOT slot, int place, int task_index, bool animate)
    {
        _slot = slot;
        _place = place;
        index = task_index;
        Widgets.SetActive("wdg_unselect", false).SetActive("wdg_shown", true);
        if (animate) task.Get<TweenScale>()!.PlayFromStart();
        var data = Clans.MissionOf(slot, task_index);
        Widgets.SetActive("wdg_normal", data != null).SetActive("wdg_error", data == null).SetActive("wdg_task_buttons", data != null);
        if (data == null) return;
        var held = slot.FindTask(task_index);
        Paint(data, held);
        PaintGauge(data, held);
        PaintButtons(data, held);
        PaintMember(held);
    }

    static bool IsUnheld(GameSparksClans.TASK? held) => held == null || held.token == "";

    void Paint(MissionData data, GameSparksClans.TASK? held)
    {
        var subject = data.subjects[0];
        int ground = held is { IsLocked: true } ? Locked : IsUnheld(held) ? Free : held!.IsMine ? Mine : Others;
        Widgets.SetImageColor("img_task", board_colors[ground]).SetAtlasImage("img_mission_icon", subject.icon)
            .SetText("txt_mission_desc", subject.title).SetText("txt_complete", Figures.Count(subject.count))
            .SetText("txt_reward_count", Figures.Number(data.rewards.FirstOrDefault()?.count ?? 0))
            .SetActive("img_complete", held is { is_complete: true }).SetActive("img_take_me", held is { IsMine: true, is_complete: false });
    }

    void PaintGauge(MissionData data, GameSparksClans.TASK? held)
    {
        bool isLocked = held is { IsLocked: true };
        Widgets.SetActive("img_gauge_back", !isLocked).SetActive("img_lock_time_back", isLocked);
        if (isLocked)
        {
            Widgets.SetCountdown("txt_lock_time", Deadline.EpochMilliseconds(held!.deactivate_time, null), Repaint);
            return;
        }
        var (fill, text) = GaugeOf(data.subjects[0].count, held);
        Widgets.SetImageFill("img_gauge_front", fill).SetText("txt_gauge_value", text);
    }

    static (float Fill, string Text) GaugeOf(int count, GameSparksClans.TASK? held)
    {
        if (held is { is_complete: true }) return (1, Localization.Get("156 Done"));
        if (IsUnheld(held)) return (0, $"0/{count:N0}");
        if (!held!.IsMine) return (held.progress, Localization.Get("1127 In progress"));
        var own = User.me.mission.GetClubMission();
        int target = own?.GetData()?.subjects[0].count ?? count, value = Math.Min(own?.values.Get(0) ?? 0, target);
        return (value / (float)target, $"{value:N0}/{target:N0}");
    }

    void PaintButtons(MissionData data, GameSparksClans.TASK? held)
    {
        bool isLow = UserHelper.GetRank() < data.requireRank, isDone = held is { is_complete: true };
        bool canTake = Clans.IsTakeTaskable(), hasTakes = Clans.GetTaskCount() > 0;
        bool isFree = !isDone && IsUnheld(held), isOpen = isFree && held is not { IsLocked: true } && !isLow && canTake;
        bool isMine = held is { IsMine: true } && !isDone;
        bool isOthers = !isDone && !isFree && !isMine;
        Widgets.SetActive("img_button_start", isOpen && hasTakes).SetActive("img_button_start_with_cash", isOpen && !hasTakes)
            .SetPrice("img_button_start_with_cash", KZMType.BlueStone, AssetHelper.GetCash((int)KZMType.ClubMissionPoint))
            .SetActive("img_button_level_lack", isLow && isFree)
            .SetActive("img_level_lack", isLow && isFree).SetText("txt_level_lack", data.requireRank)
            .SetActive("img_button_already_tasking", !canTake && isFree && !isLow)
            .SetActive("img_button_shortcut", isMine).SetActive("img_button_give_up", isMine)
            .SetActive("img_button_other_give_up", isOthers && Clans.IsJoinClan() && Clans.ClanMissionRemovable(Clans.clan_info.MyGrade()));
    }

    /// <summary>Who works on the task or, while it is locked, who has lost it.</summary>
    void PaintMember(GameSparksClans.TASK? held)
    {
        var (player, name, photo, url) = held switch
        {
            { IsLocked: true } when Clans.quest.GetCanceller(_place, index) is { } lost => (lost.token, lost.name, lost.photo, lost.photo_url),
            { IsLocked: false, token: not "", IsMine: false } => (held.token, held.name, held.photo, held.photo_url),
            _ => ("", "", 0, ""),
        };
        Widgets.SetActive("img_profile", player != "");
        if (player == "") return;
        var member = Clans.clan_info.FindMember(player);
        bool isMe = player == GameSparksHelpers.GetPlayerID();
        // Who works on a task may have joined since the members were last read.
        string grade = member != null ? Clans.GetGradeName(member.grade)
            : isMe || held is { IsLocked: false } ? "" : Localization.Get("quest.left_clan");
        Widgets.SetTexture("tex_profile", UIPopupClans_Quest_Mission.MISSION.FaceOf(player, member?.photo ?? photo, member?.photo_url ?? url))
            .SetText("txt_user_name", isMe ? UserHelper.GetName() : member?.name ?? name).SetText("txt_user_grade", grade);
    }
}
