using AzureClient;
using Engine;
using TOWN;
using static QuestAnswer;

// The board of quests: what hangs on it, and who works on which task.
public partial class GameSparksClans
{
    const string Family = "CLAN_TASK_EVENTS", Task = "CLAN_TASK", HasChanged = "1214 This has changed. Please...";
    const int ClubMissionPost = 2;

    /// <summary>From how many of a quest's missions a slot draws; 0 is all.</summary>
    public static int mission_count;

    [Runtime] public QUEST quest = new();
    [Runtime] public QUEST_CONFIG config = new();
    /// <summary>When the player's last scroll ended at each place of the board.</summary>
    [Runtime] public AZData slot_lock_data = new();
    /// <summary>What runs when a message of the quests arrives, by its code.</summary>
    public readonly Dictionary<string, Action<AZData>> quest_events = [];

    static GameSparksClansLeague League => GameSparksContents.Instance.clans_league;
    static TownGlobalSetting.CLAN Rules => TownGlobalSetting.Instance.clan;
    static long Now => SyncTimeControl.Instance.epoch_now;

    public class QUEST
    {
        public List<QUEST_SLOT> slots = [];
        /// <summary>Members who have lost a task.</summary>
        public List<CANCELLER> cancellers = [];
        /// <summary>Epoch seconds at which all free takes are back.</summary>
        public long task_time;
        /// <summary>The claim of the task that the player finished last.</summary>
        public string finished = "";

        public int GetIndex(QUEST_SLOT slot) => slots.IndexOf(slot);
        public bool HasTaskingMe() => slots.Exists(slot => slot.IsTaskingMe());
        public CANCELLER? GetCanceller(int slot, int index) => cancellers.Find(lost => lost.slot == slot && lost.index == index);

        public bool GetTaskIndex(out int slot, out int task)
        {
            slot = slots.FindIndex(one => one.IsTaskingMe());
            task = slot < 0 ? -1 : slots[slot].GetTaskingMe()!.index;
            return slot >= 0;
        }
    }

    public class QUEST_SLOT
    {
        /// <summary>Names the scroll that hangs here, whatever its kind.</summary>
        public string unique_code = "";
        /// <summary>The kind of scroll; below 1 the slot is empty.</summary>
        public int id;
        public string owner = "";
        public long expiry_time, deactivate_time;
        /// <summary>Which missions of the scroll's list are its tasks.</summary>
        public List<int> indexs = [];
        /// <summary>Those that somebody holds or has held.</summary>
        public List<TASK> tasks = [];

        public QUEST_SLOT() { }
        public QUEST_SLOT(AZData record) => Change(record);

        public void Change(AZData record)
        {
            id = record.GetIntOrDefault("id");
            owner = record.GetString("owner") ?? "";
            expiry_time = record.GetLongOrDefault("expire_time");
            deactivate_time = record.GetLongOrDefault("deactivate_time");
            indexs = record.GetIntList("selected_indexs") ?? [];
            unique_code = record.GetString("item_id") ?? "";
            tasks = [.. (record.GetGSDataList("task") ?? []).Select(task => new TASK(task))];
        }

        public void Init() => (id, owner, expiry_time, deactivate_time, indexs, tasks) = (0, "", 0, 0, [], []);

        public bool IsEmpty() => id < 1;
        public bool IsLock() => Now < deactivate_time;
        public bool IsTaskingMe() => GetTaskingMe() != null;
        public TASK? GetTaskingMe() => tasks.Find(task => task.IsMine && !task.is_complete);
        public TASK? FindTask(int index) => tasks.Find(task => task.index == index);
        public ClubScrollData? GetData() => ScrollOf(id);
    }

    public class TASK
    {
        public int index;
        /// <summary>The player who holds it; empty when nobody does.</summary>
        public string token = "";
        public bool is_complete;
        /// <summary>Nobody can take it before this time.</summary>
        public long deactivate_time;
        public int photo;
        public string photo_url = "", name = "";
        public float progress;

        public bool IsMine => token != "" && token == Me;
        public bool IsLocked => Now < deactivate_time;
        public bool IsFree => !is_complete && token == "" && !IsLocked;

        public TASK() { }

        public TASK(AZData record)
        {
            index = record.GetIntOrDefault("index");
            token = record.GetString("player_id") ?? "";
            is_complete = record.GetBooleanOrDefault("complete");
            deactivate_time = record.GetLongOrDefault("deactivate_time");
            photo = record.GetIntOrDefault("photo");
            photo_url = record.GetString("photo_url") ?? "";
            name = record.GetString("name") ?? "";
            progress = record.GetFloatOrDefault("progress");
            if (IsMine && !is_complete) ClanTask.CatchUp(progress);
        }
    }

    public class CANCELLER
    {
        public string token = "", photo_url = "", name = "";
        public int slot = -1, index = -1, photo;
    }

    /// <summary>What the clan's master has settled about its quests.</summary>
    public class QUEST_CONFIG
    {
        public GRADE grade_for_drop = GRADE.SEMI_MASTER;
        public int mission_cancel, lock_time_for_last_user, banned_scolls = LowestScroll;

        const int LowestScroll = 99000;

        public void SetData(AZData? record)
        {
            if (record == null) return;
            grade_for_drop = (GRADE)record.GetIntOrDefault("required_grade_for_drop", (int)GRADE.SEMI_MASTER);
            mission_cancel = record.GetIntOrDefault("mission_cancel", (int)GRADE.MASTER);
            lock_time_for_last_user = record.GetIntOrDefault("lock_time_for_last_user");
            banned_scolls = record.GetIntOrDefault("banned_scroll", LowestScroll);
        }

        /// <summary>The key of the text for a grade or a kind of scroll.</summary>
        public static string GetLocalization(int value) => value switch
        {
            (int)GRADE.NORMAL or LowestScroll => "28 All",
            (int)GRADE.GREAT => "1343 Elder+",
            (int)GRADE.SEMI_MASTER => "1342 Vice master+",
            (int)GRADE.MASTER => "1341 Master",
            LowestScroll + 1 => "1347 Shell or better",
            LowestScroll + 2 => "1346 Palm or better",
            LowestScroll + 3 => "1345 Coral or better",
            LowestScroll + 4 => "1344 Sun only",
            _ => "",
        };
    }

    static ClubScrollData? ScrollOf(int id) => GameDatabase.Instance.club_scrolls.Find(scroll => scroll.id == id);

    static LogEventRequest QuestRequest(string handler) =>
        GameSparksHelpers.Request(Family).SetEventAttribute("handler", handler);

    static LogEventRequest TaskRequest(string @operator, int index, AZData? data = null)
    {
        var request = QuestRequest(Task).SetEventAttribute("operator", @operator).SetEventAttribute("index", index);
        return data == null ? request : request.SetEventAttribute("data", data);
    }

    /// <summary>For what is loaded. It waits its turn.</summary>
    /// <param name="view">A player waits for it.</param>
    void LoadQuests(LogEventRequest request, bool view, Action<AZData> answered, Action? failed = null) =>
        Fetch(request, answered, view ? AfterASecond : null, reply =>
        {
            if (view) Apologise(reply);
            failed?.Invoke();
        });

    /// <param name="goal">Loads the clan's goal afterwards.</param>
    /// <param name="view">For a player who looks at the board: he is told of what he has lost.</param>
    /// <param name="failed">The board stays as it was last known.</param>
    public void LOAD_CLAN_QUEST(bool goal, bool view, Action? callback = null, Action? failed = null) =>
        LoadQuests(BoardRequest(view), view, reply =>
        {
            ReadBoard(reply);
            if (view && reply.GetObject("failed_item") is { } lost) task_failed_log = new(lost);
            if (goal && IsJoinClan())
            {
                LOAD_CLAN_PURPOSE(callback);
                return;
            }
            IsLoadComplete = true;
            callback?.Invoke();
        }, failed);

    /// <summary>How the board is by now, while the player looks at it.</summary>
    /// <param name="answered">Hears how to take it over, if it still suits.</param>
    public void RENEW_CLAN_QUEST(Action<Action> answered) =>
        Look(BoardRequest(view: false), reply => answered(() => ReadBoard(reply)));

    static LogEventRequest BoardRequest(bool view) => QuestRequest("LOAD_CLAN_QUEST").SetEventAttribute("VIEW", view ? 1 : 0);

    void ReadBoard(AZData reply)
    {
        quest = new() { task_time = reply.GetLongOrDefault("task_time"), finished = reply.GetString("finished") ?? "" };
        quest.slots.AddRange((reply.GetGSDataList("list") ?? []).Select(slot => new QUEST_SLOT(slot)));
        quest.cancellers.AddRange((reply.GetGSDataList("cancelers") ?? []).Select(lost => new CANCELLER
        {
            token = lost.GetString("player_id") ?? "",
            slot = lost.GetIntOrDefault("slot", -1),
            index = lost.GetIntOrDefault("index", -1),
            photo = lost.GetIntOrDefault("photo"),
            photo_url = lost.GetString("photo_url") ?? "",
            name = lost.GetString("name") ?? "",
        }));
        config = new();
        config.SetData(reply.GetObject("config"));
        slot_lock_data = reply.GetObject("clan_slot_lock_data") ?? new();
        purpose?.score = reply.GetIntOrDefault("purpose_score");
    }

    public bool UpdateConfig(AZData record)
    {
        if (record.GetObject("clan_config") is not { } changed) return false;
        config = new();
        config.SetData(changed);
        return true;
    }

    /// <summary>Until when the player has to leave an emptied slot to others, in epoch milliseconds.</summary>
    public long GetPrivateLockTime(int index) =>
        slot_lock_data.GetLongOrDefault($"{index}") + config.lock_time_for_last_user * TimeControl.echoTickPerSecond;

    /// <summary>The missions that a scroll offers at the player's level.</summary>
    public ClubScrollMissionData? GetMissionData(int scroll_id) => ScrollOf(scroll_id) is not { } scroll ? null
        : GameDatabase.Instance.club_scroll_missions.FindLast(row => row.id == scroll.mission_group && row.level <= UserHelper.GetRank());

    /// <summary>The mission behind a task; null when the player's tables do not have it. His own stays as he took it, whatever level he reaches.</summary>
    public MissionData? MissionOf(QUEST_SLOT slot, int task) =>
        slot.FindTask(task) is { IsMine: true, is_complete: false } && USER.User.me.mission.GetClubMission()?.GetData() is { } own ? own
        : GetMissionData(slot.id)?.missions is { } missions
        && slot.indexs.Get(task, int.MaxValue) is var at && at < missions.Count ? GameDatabaseSearch.Mission(missions[at]) : null;

    /// <summary>Positions in a scroll's list of missions, drawn for its tasks; null when too few fit the player's level.</summary>
    static List<int>? DrawTasks(ClubScrollData scroll, ClubScrollMissionData group)
    {
        int count = mission_count > 0 ? Math.Min(mission_count, group.missions.Count) : group.missions.Count;
        var fitting = Enumerable.Range(0, count).Where(at => at is not (28 or 40 or 52)
            && GameDatabaseSearch.Mission(group.missions[at]) is { } mission && mission.requireRank <= UserHelper.GetRank()).ToList();
        if (fitting.Count < scroll.mission_count) return null;
        List<int> chosen = [];
        while (chosen.Count < scroll.mission_count)
        {
            int drawn = Dice.Range(0, fitting.Count);
            chosen.Add(fitting[drawn]);
            fitting.RemoveAt(drawn);
        }
        return chosen;
    }

    /// <summary>Hangs up a scroll of the player's storage.</summary>
    /// <param name="index">The slot; -1 for any that is free.</param>
    /// <param name="action">Gets the code and the slot; that is -1 when none was filled.</param>
    public void SET_CLAN_QUEST_SLOT(int index, int id, Action<int, int> action, Action failed)
    {
        if (ScrollOf(id) is not { } scroll || GetMissionData(id) is not { } group || DrawTasks(scroll, group) is not { } tasks)
        {
            Say("286 Your level or rank is too low.");
            return;
        }
        var empty = quest.slots.Index().Where(slot => slot.Item.IsEmpty()).Select(slot => slot.Index).ToList();
        var data = new AZRequestData().AddNumber("score", scroll.score).AddNumberList("empty_indexs", empty);
        var request = TaskRequest("add", index, data).SetEventAttribute("life_time", scroll.end_minute).SetEventAttribute("box_id", id)
            .SetEventAttribute("selected_indexs", tasks.ConvertAll(at => (long)at));
        Ask(request, reply =>
        {
            UpdateConfig(reply);
            int code = reply.GetIntOrDefault("return_code", -1), filled = -1;
            if (code == Forbidden) Say("1352 This scroll is not allowed.");
            else if (code == Changed) Refuse(reply, index);
            else if (code == Done)
            {
                filled = reply.GetIntOrDefault("index", -1);
                if (filled >= 0) Fill(filled, index, id, tasks, reply);
                else
                {
                    Say(HasChanged);
                    foreach (var (at, item) in empty.Zip(reply.GetGSDataList("items") ?? [])) quest.slots[at].Change(item);
                }
            }
            action(code, filled);
        }, failed);
    }

    void Fill(int filled, int requested, int id, List<int> tasks, AZData reply)
    {
        var slot = quest.slots[filled];
        slot.Init();
        (slot.id, slot.owner, slot.indexs) = (id, Me, tasks);
        slot.expiry_time = reply.GetLongOrDefault("expired_time");
        slot.unique_code = reply.GetString("item_id") ?? "";
        if (requested >= 0 && requested != filled && reply.GetObject("item") is { } item) quest.slots[requested].Change(item);
        TellClan(ScrollAdded, id);
    }

    /// <summary>Somebody was faster: shows the slot as it is now.</summary>
    void Refuse(AZData reply, int index)
    {
        Say(HasChanged);
        if (index >= 0 && reply.GetObject("item") is { } item) quest.slots[index].Change(item);
    }

    /// <summary>The chat's notices about scrolls, each with the number of its text.</summary>
    public const int ScrollRemoved = 1124, ScrollAdded = 1133, ScrollOpened = 1134;

    /// <summary>Writes into the clan's chat what has become of a scroll.</summary>
    public void TellClan(int notice, int scroll_id)
    {
        if (!IsJoinClan()) return;
        Chat.SendClubMissionMessage(
            UserHelper.GetName(), Me, GetClanTag(), (int)clan_info.MyGrade(), $"{notice}", scroll_id, ClubMissionPost);
    }

    public void REMOVE_CLAN_QUEST_SLOT(int index, Action<int> action)
    {
        var slot = quest.slots[index];
        var request = TaskRequest("remove", index, Naming(slot)).SetEventAttribute("life_time", Rules.mission_give_up_cooltime);
        Ask(request, reply =>
        {
            UpdateConfig(reply);
            int code = reply.GetIntOrDefault("return_code", -1);
            if (code == Forbidden) Say("1351 You may not do that.");
            else if (code == Changed) Refuse(reply, index);
            else if (code == Done)
            {
                slot.Init();
                slot.deactivate_time = reply.GetLongOrDefault("time");
            }
            // It may have been on this scroll.
            if (!IsTasking()) own_task.Lose();
            action(code);
        });
    }

    static AZRequestData Naming(QUEST_SLOT slot) => new AZRequestData().AddString("item_id", slot.unique_code);

    /// <summary>Ends the rest of a slot early. The caller takes the cash once this has worked.</summary>
    public void UNLOCK_CLAN_QUEST_SLOT(int index, Action<int> action) =>
        Ask(TaskRequest("unlock_slot", index).Pays(KZMType.BlueStone, Rules.deactivate_slot_unlock_cost), reply =>
        {
            int code = reply.GetIntOrDefault("return_code", -1);
            if (code == Changed) Refuse(reply, index);
            else if (code == Done) quest.slots[index].deactivate_time = 0;
            action(code);
        });

    public void CLAN_TASK_CONFIG_UPDATE(AZData record, Action<bool> action) =>
        Ask(QuestRequest("CLAN_TASK_CONFIG_UPDATE").SetEventAttribute("config_data", record), reply =>
        {
            bool result = reply.GetBooleanOrDefault("result");
            if (result) TellNewConfig();
            action(result);
        }, () => action(false));

    void TellNewConfig()
    {
        if (!IsJoinClan()) return;
        var data = new AZRequestData().AddNumber("message_id", 1008).AddString("name", UserHelper.GetName());
        Chat.SendMessage(UserHelper.GetName(), Me, GetClanTag(), (int)clan_info.MyGrade(), (int)CHAT_TYPE.NOTICE, data);
    }

    /// <summary>Without a clan the player is his own master.</summary>
    GRADE MyGradeHere => IsJoinClan() ? clan_info.MyGrade() : GRADE.MASTER;

    public bool SlotRemoveAble() => MyGradeHere >= config.grade_for_drop;
    public bool ClanMissionRemovable(int grade) => grade >= config.mission_cancel;
    public bool ClanMissionRemovable(GRADE grade) => ClanMissionRemovable((int)grade);
}
