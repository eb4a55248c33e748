using AzureClient;
using Engine;
using TOWN;

public partial class GameSparksClans
{
    public class MEMBER
    {
        public string id = "", name = "", photo_url = "";
        public int level, town_rank, photo, tier = 100, help_count, activity_point;
        public GRADE grade;
        /// <summary>When he was last active, in epoch milliseconds.</summary>
        public long time;
        /// <summary>The ranking that he leads, as a LEADER_BOARD_RANK_TYPE.</summary>
        public int activity_ranker = -1;

        public USER.Info Profile => new()
        {
            player_id = id,
            name = name,
            rank = level,
            town_rank = town_rank,
            photo = photo,
            photo_url = photo_url,
        };

        public void Setting(AZData record)
        {
            id = record.GetString("id") ?? "";
            name = record.GetString("name") ?? "";
            level = record.GetIntOrDefault("level");
            town_rank = record.GetIntOrDefault("town_rank");
            photo = record.GetIntOrDefault("photo");
            photo_url = record.GetString("photo_url") ?? "";
            grade = (GRADE)record.GetIntOrDefault("grade");
            time = record.GetLongOrDefault("time");
            tier = record.GetIntOrDefault("tier", 100);
            help_count = record.GetIntOrDefault("help_count");
            activity_point = record.GetIntOrDefault("activity_point");
            ProfileManager.Renew(id, photo, photo_url);
        }
    }

    public class CLAN_INFO
    {
        public string name = "", desc = "", tag = "";
        public int open, limit_level, language;
        /// <summary>The mark: style, symbol, pattern, and the position of the colour row.</summary>
        public List<int> icon = [];
        /// <summary>Epoch milliseconds: the clan may recommend itself again from then on.</summary>
        public long next_pr_time;
        public List<MEMBER> members = [];

        public bool IsNull => name == "";
        public bool IsFull => members.Count >= TownGlobalSetting.Instance.clan.member_limit;

        public CLAN_INFO() { }
        public CLAN_INFO(AZData? record)
        {
            if (record != null) Setting(record);
        }

        public void Setting(AZData record)
        {
            InfoSetting(record);
            members = [];
            foreach (var member in record.GetGSDataList("members") ?? []) AddMember(member);
            tag = record.GetString("tag") ?? "";
        }

        /// <summary>All but the members and the tag.</summary>
        public void InfoSetting(AZData record)
        {
            name = record.GetString("name") ?? "";
            desc = record.GetString("desc") ?? "";
            open = record.GetIntOrDefault("open_type");
            limit_level = record.GetIntOrDefault("limit_level");
            language = record.GetIntOrDefault("language");
            icon = record.GetIntList("icon") ?? [];
            next_pr_time = record.GetLongOrDefault("next_pr_time");
        }

        public GRADE MyGrade() => GetGrade(Me);
        public GRADE GetGrade(string id) => FindMember(id)?.grade ?? GRADE.NONE;
        public MEMBER? FindMember(string player_id) => members.Find(member => member.id == player_id);
        public bool IsContainMember(string id) => FindMember(id) != null;

        public void AddMember(AZData record)
        {
            var member = new MEMBER();
            member.Setting(record);
            if (!IsContainMember(member.id)) members.Add(member);
        }

        /// <summary>Takes over how a member is now.</summary>
        public void Refresh(AZData record)
        {
            if (FindMember(record.GetString("ID") ?? "") is not { } member || ProfileOf(record.GetObject("info")) is not { } info) return;
            member.name = info.name;
            member.level = info.rank;
            member.town_rank = info.town_rank;
            member.photo = info.photo;
            member.photo_url = info.photo_url;
            member.time = record.GetLongOrDefault("time");
        }

        public void RemoveMember(string id) => members.RemoveAll(member => member.id == id);
        public void ChangeGrade(string id, GRADE grade) => FindMember(id)?.grade = grade;
        public void ChangeHelpCount(string id, int count) => FindMember(id)?.help_count = count;
        public void AddHelpCount(string id, int count) => FindMember(id)?.help_count += count;

        /// <summary>Marks who leads a ranking.</summary>
        public void LeaderRefresh(LEADER_BOARD board)
        {
            foreach (var member in members)
                member.activity_ranker = (int)(board.rankers.Find(ranker => ranker.player_id == member.id)?.type ?? LEADER_BOARD_RANK_TYPE.NONE);
        }
    }

    /// <summary>When things were last done, in epoch milliseconds, and whether they may be done again.</summary>
    public class COOLTIME
    {
        const string RequestKey = "cooltime.request";

        public long leave, request, request_goods, notice;
        /// <summary>The time left until goods may be asked for, as it is shown.</summary>
        public string help_cooltime = "";

        static TownGlobalSetting.CLAN Settings => TownGlobalSetting.Instance.clan;
        static long Now => SyncTimeControl.Instance.epoch_now;

        public COOLTIME() { }

        public COOLTIME(AZData? record)
        {
            leave = record.GetNumberOrDefault("LEAVE");
            notice = record.GetNumberOrDefault("NOTICE");
            request_goods = record.GetNumberOrDefault("REQUEST_GOODS");
            request = Preferences.Long(RequestKey);
        }

        public void NoteRequest()
        {
            request = Now;
            Preferences.Set(RequestKey, request);
        }

        public long GetCooltimEndTime(long from, int minutes) => from + minutes * TimeControl.echoTickPerMinute;

        public bool RejoinAble(bool toast) => IsOver(leave, Settings.rejoin_cooltime, toast, out _);
        public bool JoinRequestAble(bool toast) => IsOver(request, Settings.join_request_cooltime, toast, out _);

        public bool RecipeRequestAble(bool toast)
        {
            bool over = IsOver(request_goods, Settings.recipe_request_cooltime, toast, out string left);
            if (!over) help_cooltime = left;
            return over;
        }

        public bool NoticeAble(bool toast) => IsOver(notice, Settings.notice_cooltime, toast, out _);
        public bool NoticeTimeCheck() => GetNoticeRemainTime() <= 0;
        public long GetNoticeRemainTime() => GetCooltimEndTime(notice, Settings.notice_cooltime) - Now;

        bool IsOver(long from, int minutes, bool toast, out string left)
        {
            long remaining = GetCooltimEndTime(from, minutes) - Now;
            left = remaining <= 0 ? "" : StringUtility.toTime((int)(remaining / TimeControl.echoTickPerSecond));
            if (remaining > 0 && toast) SayWait(left);
            return remaining <= 0;
        }

        public static void SayWait(string left) => Notice(Localization.Format("191 {0} left", left));
    }

    /// <summary>An entry of the clan's chat.</summary>
    public class CLAN_CHAT
    {
        /// <summary>Its key in the chat's store.</summary>
        public string id = "";
        public string user_name = "", user_id = "", clubid = "";
        public GRADE member_status;
        public CHAT_TYPE type;
        public long timestamp;
        /// <summary>What the kind of entry needs.</summary>
        public AZData data = new();

        public bool Mine => user_id == USER.User.me.info.player_id;
    }
}
