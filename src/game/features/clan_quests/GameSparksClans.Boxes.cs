using AzureClient;
using Engine;
using static QuestAnswer;

// The player's storage of scrolls, and the shelf for those that find no room in it.
public partial class GameSparksClans
{
    [Runtime] public BOX_STORAGE box_storage = new();

    public enum BOX_STATE { WAIT, USING, REWARD }

    public class BOX_BASE
    {
        /// <summary>The kind of scroll.</summary>
        public int id;
        public BOX_STATE state;
        public bool is_new;
        /// <summary>Who has worked on the scroll, and what the back end calls it: known once its reward waits.</summary>
        public List<BOX_MEMBER> members = [];
        public string unique_code = "";

        public string Icon => ScrollIcon(id, state == BOX_STATE.REWARD);

        protected T Read<T>(AZData record) where T : BOX_BASE
        {
            id = record.GetIntOrDefault("id");
            state = (BOX_STATE)record.GetIntOrDefault("state");
            is_new = record.GetBooleanOrDefault("is_new");
            if (state != BOX_STATE.REWARD) return (T)this;
            unique_code = record.GetString("box_id") ?? "";
            members = [.. (record.GetGSDataList("members") ?? []).Select(member => new BOX_MEMBER
            {
                id = member.GetString("id") ?? "",
                name = member.GetString("name") ?? "",
                photo = member.GetIntOrDefault("photo"),
                photo_url = member.GetString("photo_url") ?? "",
                count = member.GetIntOrDefault("count"),
                is_use_member = member.GetBooleanOrDefault("is_use_member"),
            })];
            return (T)this;
        }

        /// <summary>Takes over what a box from the shelf is.</summary>
        public void Become(BOX_BASE other)
        {
            id = other.id;
            state = other.state;
            is_new = false;
            (members, unique_code) = state == BOX_STATE.REWARD ? (other.members, other.unique_code) : ([], "");
        }
    }

    public class BOX : BOX_BASE
    {
        public static BOX From(AZData record) => new BOX().Read<BOX>(record);
    }

    public class TEMP_BOX : BOX_BASE
    {
        /// <summary>The end of its wait, in epoch milliseconds.</summary>
        public long time;
        public bool isChecked;

        public static TEMP_BOX From(AZData record)
        {
            var box = new TEMP_BOX().Read<TEMP_BOX>(record);
            box.time = record.GetLongOrDefault("expired_time");
            box.isChecked = record.GetBooleanOrDefault("isChecked");
            return box;
        }
    }

    public class BOX_MEMBER
    {
        public string id = "", name = "", photo_url = "";
        public int photo, count;
        /// <summary>The scroll was his.</summary>
        public bool is_use_member;
    }

    public class BOX_STORAGE
    {
        public List<BOX> boxs = [];
        public List<TEMP_BOX> temp_boxs = [];
        public int box_new_count, temp_box_new_count, capacity, task_count;
        public long task_count_refresh_time;

        public int NewCount => box_new_count + temp_box_new_count;

        public BOX_STORAGE() { }

        public BOX_STORAGE(AZData record)
        {
            boxs = [.. (record.GetGSDataList("list") ?? []).Select(BOX.From)];
            temp_boxs = [.. (record.GetGSDataList("temp_list") ?? []).Select(TEMP_BOX.From)];
            box_new_count = boxs.Count(box => box.is_new);
            temp_box_new_count = temp_boxs.Count(box => !box.isChecked);
            var chance = record.GetObject("chance");
            task_count = chance.GetIntOrDefault("count");
            task_count_refresh_time = chance.GetLongOrDefault("ts");
            capacity = record.GetIntOrDefault("cap", Rules.box_storage_start_count);
        }

        public void NewClear()
        {
            boxs.ForEach(box => box.is_new = false);
            temp_boxs.ForEach(box => box.isChecked = true);
            box_new_count = 0;
            temp_box_new_count = 0;
        }

        /// <summary>In cash, for one more place.</summary>
        public int GetAddCapacityCost() => Math.Min(Rules.box_storage_max_cost,
            Rules.box_storage_cost + Rules.box_storage_cost_gap * (capacity - Rules.box_storage_start_count));
    }

    public static string ScrollIcon(int id, bool open) => ScrollOf(id) is { } scroll ? scroll.resource + (open ? "_open" : "") : "";
    public string GetScrollName(int id) => ScrollOf(id)?.name ?? $"{id}";
    public bool GetUpgradeAble(int id) => ScrollOf(id)?.upgrade_id > 0;

    public ClubScrollRewardData? GetMissionRewardData(int id) =>
        GameDatabase.Instance.club_scroll_rewards.FindLast(row => row.id == id && row.rank <= UserHelper.GetRank());

    static LogEventRequest BoxRequest(string @operator) => QuestRequest("CLAN_TASK_USER").SetEventAttribute("operator", @operator);

    /// <param name="load_quest">Loads the board afterwards, and the clan's goal.</param>
    /// <param name="view">For a player who looks at his storage: nothing in it is new from then on.</param>
    public void LOAD_CLAN_BOX_STORAGE(bool load_quest, bool view, Action? callback = null)
    {
        LoadQuests(StorageRequest(view), view, reply =>
        {
            box_storage = new(reply);
            if (load_quest) LOAD_CLAN_QUEST(true, false, callback);
            else callback?.Invoke();
        });
    }

    /// <summary>How the storage is by now, while the player looks at it. Should he leave before the answer, its news stays marked.</summary>
    /// <param name="answered">Hears how to take it over, if it still suits.</param>
    public void RENEW_CLAN_BOX_STORAGE(Action<Action> answered) =>
        Look(StorageRequest(view: false), reply => answered(() => box_storage = new(reply)));

    public void NoteStorageSeen() => Look(StorageRequest(view: true), static _ => { });

    static LogEventRequest StorageRequest(bool view) => QuestRequest("LOAD_CLAN_BOX_STORAGE")
        .SetEventAttribute("VIEW", view ? 1 : 0).SetEventAttribute("LIFE_TIME", Rules.temp_box_check_delete_time);

    /// <param name="failed">It may have been done all the same: the storage is to be looked at.</param>
    public void DELETE_BOX(int index, int id, Action callback, Action failed) =>
        Ask(BoxRequest("change_count").SetEventAttribute("itemID", id).SetEventAttribute("count", -1), _ =>
        {
            box_storage.boxs.RemoveAt(index);
            callback();
        }, failed);

    public void UPGRADE_BOX(int index, int id, int to, Action callback, Action failed)
    {
        var request = BoxRequest("change_type").SetEventAttribute("itemID", id).SetEventAttribute("count", 1)
            .SetEventAttribute("itemID_to", to);
        Ask(request.Pays(KZMType.BlueStone, ScrollOf(id)!.upgrade_cost), _ =>
        {
            box_storage.boxs[index].id = to;
            callback();
        }, failed);
    }

    /// <param name="rewards">What has been drawn for the box: it is owed to the player until he has booked it.</param>
    public void REWARD_BOX(string unique_code, List<Item> rewards, Action callback)
    {
        var data = new AZRequestData().AddString("box_id", unique_code).AddObjectList("rewards", Listed(rewards));
        Ask(BoxRequest("receive_reward").SetEventAttribute("data", data), reply =>
        {
            if (reply.GetIntOrDefault("success") < 1)
            {
                Say(HasChanged);
                return;
            }
            callback();
            GameSparksContents.Instance.save.Receipt([$"scroll {unique_code}"]);
        });
    }

    static List<AZData> Listed(List<Item> rewards) =>
        rewards.ConvertAll(item => (AZData)new AZRequestData().AddNumber("id", item.id).AddNumber("count", item.count));

    public void ADD_STORAGE_CAPACITY(Action callback)
    {
        var request = BoxRequest("add_cap").SetEventAttribute("data", new AZRequestData().AddNumber("max", Rules.box_storage_max_count));
        Ask(request.Pays(KZMType.BlueStone, box_storage.GetAddCapacityCost()), reply =>
        {
            if (reply.GetIntOrDefault("return_code", -1) != Done) return;
            box_storage.capacity++;
            callback();
        });
    }

    /// <summary>Moves a box from the shelf into the storage.</summary>
    /// <param name="target">The kind of scroll that makes way for it; -1 for an empty place.</param>
    public void RECEIVE_TEMP_ITEM(int index, int target, Action<int> action)
    {
        var request = BoxRequest("receive_temp_item").SetEventAttribute("itemID", index).SetEventAttribute("itemID_to", target)
            .SetEventAttribute("expired_time", box_storage.temp_boxs[index].time);
        Ask(request, reply =>
        {
            int code = reply.GetIntOrDefault("return_code", -1);
            if (code == -1) Say(HasChanged);
            action(code);
        }, () => action(-1));
    }
}
