using AzureClient;
using static QuestAnswer;

// Taking, giving up and finishing a task.
public partial class GameSparksClans
{
    /// <summary>How many tasks the player may take now without paying. One comes back in every interval.</summary>
    public int GetTaskCount()
    {
        int free = League.GetFreeTaskCount();
        long wait = quest.task_time - SyncTimeControl.Instance.EpochSeconds;
        if (quest.task_time <= 0 || wait <= 0) return free;
        return free - (int)Math.Ceiling(wait / (League.GetTaskCountIntervalTime() * 60.0));
    }

    public bool IsTasking() => quest.HasTaskingMe();
    public bool IsTakeTaskable() => !IsTasking();

    /// <summary>Slot and task of the player's unfinished task in each slot, one after the other.</summary>
    public List<int> GetTaskingSlotIndex() => [.. quest.slots.Index().Where(slot => slot.Item.IsTaskingMe())
        .SelectMany(slot => new[] { slot.Index, slot.Item.GetTaskingMe()!.index })];

    public void TAKE_TASK(int index, int task_index, bool paid, Action<int, int> action)
    {
        var slot = quest.slots[index];
        own_task.MakeRoom();
        var data = Naming(slot).AddBoolean("is_use_cash", paid).AddNumber("task_time", League.GetTaskCountIntervalTime());
        var request = TaskRequest("take", index, data).SetEventAttribute("task_index", task_index);
        if (paid) request.Pays(KZMType.BlueStone, AssetHelper.GetCash((int)KZMType.ClubMissionPoint));
        Ask(request, reply =>
        {
            int code = reply.GetIntOrDefault("return_code", -1);
            if (code == Changed)
            {
                Refuse(reply, index);
                if (reply.GetObject("item") == null) slot.Init();
            }
            else if (code == Done)
            {
                Hold(slot, task_index);
                if (!paid)
                {
                    box_storage.task_count++;
                    quest.task_time = reply.GetLongOrDefault("task_time", quest.task_time);
                }
            }
            // After a refusal it may be his own already: the first answer was lost.
            own_task.Begin(isNew: code == Done);
            action(code, -1);
        });
    }

    static void Hold(QUEST_SLOT slot, int index)
    {
        var task = slot.FindTask(index);
        if (task == null) slot.tasks.Add(task = new() { index = index });
        task.token = Me;
        task.deactivate_time = 0;
        task.progress = 0;
    }

    /// <summary>The player's task as the requests about it name it: where there are several, the last.</summary>
    public (int Index, QUEST_SLOT Slot, TASK Task)? MyTask()
    {
        int index = quest.slots.FindLastIndex(slot => !slot.IsEmpty() && slot.IsTaskingMe());
        return index < 0 ? null : (index, quest.slots[index], quest.slots[index].GetTaskingMe()!);
    }

    static LogEventRequest CancelRequest(int index, TASK task, AZData data) => TaskRequest("cancel", index, data)
        .SetEventAttribute("task_index", task.index).SetEventAttribute("life_time", Rules.task_give_up_cooltime);

    public void TASK_GIVE_UP(int mission_id, Action<int> action)
    {
        if (MyTask() is not var (index, slot, task)) return;
        Ask(CancelRequest(index, task, Naming(slot).AddNumber("log_id", mission_id)), reply =>
        {
            int code = reply.GetIntOrDefault("return_code", -1);
            if (code == Changed) Refuse(reply, index);
            else if (code == Done) Free(index, task, reply);
            if (code is Done or Changed) own_task.End();
            action(code);
        }, () => action(-1));
    }

    void Free(int slot, TASK task, AZData reply)
    {
        var (photo, name) = task.IsMine ? (USER.User.me.info.photo, UserHelper.GetName()) : (task.photo, task.name);
        quest.cancellers.RemoveAll(lost => lost.slot == slot && lost.index == task.index);
        quest.cancellers.Add(new()
        {
            token = task.token,
            slot = slot,
            index = task.index,
            photo = photo,
            photo_url = task.photo_url,
            name = name,
        });
        task.token = "";
        task.deactivate_time = reply.GetLongOrDefault("time", long.MaxValue);
    }

    /// <summary>Takes a task from another member.</summary>
    public void TASK_OTHER_GIVE_UP(QUEST_SLOT slot, int task_index, Action<int> action)
    {
        int index = quest.GetIndex(slot);
        if (index < 0 || slot.IsEmpty() || slot.FindTask(task_index) is not { } task)
        {
            Say(HasChanged);
            action(-1);
            return;
        }
        Ask(CancelRequest(index, task, Naming(slot)), reply =>
        {
            int code = reply.GetIntOrDefault("return_code", -1);
            if (code != Done) Refuse(reply, index);
            else if (code == Done) Free(index, task, reply);
            action(code);
        });
    }

    /// <param name="action">The player has been paid if the code is <see cref="Done"/> or <see cref="Changed"/>.</param>
    /// <param name="failed">No answer has come.</param>
    public void TASK_SUCCESS(int mission_id, Action<int> action, Action? failed = null)
    {
        if ((MyTask() ?? own_task.Unanswered) is not var (index, slot, task)) return;
        own_task.Send(index, slot, task);
        var data = Naming(slot).AddNumber("log_id", mission_id).AddNumber("score", slot.GetData()?.score ?? 0)
            .AddNumber("activity_point", GameDatabaseSearch.Mission(mission_id)?.club_activity_point ?? 0);
        Ask(TaskRequest("finish", index, data).SetEventAttribute("task_index", task.index), reply =>
        {
            UpdateConfig(reply);
            int code = reply.GetIntOrDefault("return_code", -1);
            if (code is Done or Changed) own_task.Pay();
            if (code == Changed) Refuse(reply, index);
            else if (code == Done) task.is_complete = true;
            if (code == Done && reply.GetBooleanOrDefault("complete"))
            {
                TellClan(ScrollOpened, slot.id);
                if (reply.ContainsKey("clan_slot_lock_data")) slot_lock_data = reply.GetObject("clan_slot_lock_data") ?? new();
                slot.Init();
            }
            action(code);
        }, failed);
    }
}
