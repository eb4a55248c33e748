using Engine;

namespace TOWN;

// What the page shows of the board: the places, and the tasks of the selected one.
public partial class UIPopupClans_Quest_Mission
{
    [Record]
    public class MISSION
    {
        const int Nothing = -1;

        // The grounds of a task, by who has it.
        const int FreeColor = 0, LockedColor = 1, MineColor = 2, OtherColor = 3;

        public SceneObject[] slots = [];
        public SceneObject task_main = null!, task_empty = null!, task_list = null!, task_start_message_label = null!;
        public Color[] colors = [];

        [Runtime] public int select_slot_index = Nothing, select_task = Nothing;
        /// <summary>A place's time is up; it says whether that place was selected.</summary>
        internal Action<bool> SlotEnded = static _ => { };

        static GameSparksClans.QUEST Quest => Clans.quest;

        public GameSparksClans.QUEST_SLOT? select_slot => Quest.slots.ElementAtOrDefault(select_slot_index);

        public void Clear()
        {
            (select_slot_index, select_task) = (Nothing, Nothing);
            task_main.Active = task_empty.Active = false;
        }

        public void Build()
        {
            Clear();
            SlotRefresh();
            TaskRefresh();
        }

        public void Unselect()
        {
            (select_slot_index, select_task) = (Nothing, Nothing);
            SlotRefresh();
            TaskRefresh();
        }

        public void SlotRefresh()
        {
            foreach (var (index, (place, slot)) in slots.Zip(Quest.slots).Index()) PaintSlot(place.GetWidgetHelper(), slot, index);
            bool isBare = Quest.slots.TrueForAll(slot => slot.IsEmpty());
            task_empty.GetWidgetHelper().SetText("txt_no_tasks", Localization.Get(isBare ? "quest.no_scroll" : "quest.choose_scroll"));
        }

        void PaintSlot(UIWidgetHelper place, GameSparksClans.QUEST_SLOT slot, int index)
        {
            bool isEmpty = slot.IsEmpty();
            long rest = isEmpty ? Math.Max(slot.deactivate_time, Clans.GetPrivateLockTime(index)) : slot.deactivate_time;
            bool isLocked = Now < rest;
            place.SetActive("wdg_lock", isLocked).SetActive("wdg_base", isEmpty && !isLocked).SetActive("wdg_request", !isEmpty && !isLocked);
            if (isLocked) place.SetCountdown("txt_lock_time", Deadline.EpochMilliseconds(rest, null), SlotRefresh);
            else if (!isEmpty) PaintScroll(place, slot, index);
        }

        void PaintScroll(UIWidgetHelper place, GameSparksClans.QUEST_SLOT slot, int index)
        {
            var owner = Clans.clan_info.FindMember(slot.owner);
            place.SetAtlasImage("img_icon", GameSparksClans.ScrollIcon(slot.id, open: false))
                .SetActive("img_score", Clans.IsJoinClan()).SetText("txt_value", Figures.Number(slot.GetData()?.score ?? 0))
                .SetActive("img_me", slot.IsTaskingMe()).SetImageVisible("img_select", index == select_slot_index)
                .SetTexture("tex_profile", FaceOf(slot.owner, owner?.photo ?? 0, owner?.photo_url ?? ""))
                .SetCountdown("txt_expiry_time", Deadline.EpochMilliseconds(slot.expiry_time, null), () => End(slot, index));
        }

        // As the back end does it: a scroll that was not finished in time leaves its place to rest.
        void End(GameSparksClans.QUEST_SLOT slot, int index)
        {
            if (Now < slot.expiry_time) return;
            long rest = slot.expiry_time + TownGlobalSetting.Instance.clan.mission_give_up_cooltime * TimeControl.echoTickPerMinute;
            slot.Init();
            slot.deactivate_time = rest;
            SlotRefresh();
            SlotEnded(index == select_slot_index);
        }

        internal static Texture? FaceOf(string player, int photo, string url) => player == GameSparksHelpers.GetPlayerID()
            ? UserHelper.GetPhoto() : ProfileManager.Instance.Get(player, photo, url);

        internal static string NameOf(string player) => player == GameSparksHelpers.GetPlayerID()
            ? UserHelper.GetName() : Clans.clan_info.FindMember(player)?.name ?? "";

        public void SelectSlot(int index)
        {
            (select_slot_index, select_task) = (index, Nothing);
            SlotRefresh();
            TaskRefresh();
        }

        public void SelectTask(int task)
        {
            select_task = task;
            TaskRefresh();
        }

        public int TaskOf(SceneObject row) => task_list.Children.ToList().IndexOf(row);
        public SceneObject? RowOf(int task) => task_list.Children.ElementAtOrDefault(task);

        public void TaskRefresh()
        {
            bool isShown = select_slot is { } selected && !selected.IsEmpty();
            task_main.Active = isShown;
            task_empty.Active = !isShown;
            TaskStartMessageSetting();
            if (!isShown) return;
            var slot = select_slot!;
            task_main.GetWidgetHelper().SetAtlasImage("img_scroll", GameSparksClans.ScrollIcon(slot.id, open: false))
                .SetText("txt_scroll", Clans.GetScrollName(slot.id)).SetText("txt_owner", NameOf(slot.owner));
            task_list.Get<UIRepeater>()!.Show(Enumerable.Range(0, slot.indexs.Count), (row, task) => PaintTask(row, slot, task));
        }

        void PaintTask(UIWidgetHelper row, GameSparksClans.QUEST_SLOT slot, int index)
        {
            var data = Clans.MissionOf(slot, index);
            row.SetActive("wdg_normal", data != null).SetActive("wdg_error", data == null)
                .SetImageVisible("img_select", index == select_task);
            if (data is not { subjects: [var subject, ..] }) return;
            var task = slot.FindTask(index);
            bool isLocked = task is { IsLocked: true }, isDone = task is { is_complete: true };
            bool isHeld = task != null && task.token != "" && !isLocked;
            bool isMine = isHeld && task!.IsMine;
            row.SetAtlasImage("img_icon", subject.icon).SetImageGray("img_icon", isLocked).SetText("txt_index", index + 1)
                .SetImageColor("img_board", colors[isLocked ? LockedColor : isMine ? MineColor : isHeld ? OtherColor : FreeColor])
                .SetActive("img_my", isMine && !isDone).SetActive("img_complete", isDone)
                .SetActive("txt_count", !isHeld).SetActive("wdg_ongoing", isHeld && !isDone)
                .SetActive("img_profile_back", isHeld);
            if (isLocked) row.SetCountdown("txt_count", Deadline.EpochMilliseconds(task!.deactivate_time, null), TaskRefresh);
            else row.SetText("txt_count", Figures.Count(subject.count));
            if (isHeld) row.SetTexture("tex_profile", FaceOf(task!.token, task.photo, task.photo_url));
        }

        /// <summary>The hint for a player who has no task yet.</summary>
        public void TaskStartMessageSetting() => task_start_message_label.Active = select_slot_index >= 0 && !Clans.IsTasking();
    }
}
