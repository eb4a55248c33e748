namespace Backend;

/// <summary>Clans and their quests. None can be founded or joined yet.</summary>
static class Clans
{
    const int QuestSlots = 6, Boxes = 8, NoClan = 3;

    /// <summary>The other members of a player's clan.</summary>
    public static List<string> MatesOf(Call call, string player) => [];

    /// <summary>The four numbers of a player's clan mark; null without a clan.</summary>
    public static int[]? IconOf(Call call, string player) => null;

    /// <summary>The caller has filled a box. Gives his count of helps when its owner is of his clan, else null.</summary>
    public static int? CountHelp(Call call, string owner, int activityPoints) => null;

    [Event("CLAN_EVENTS", "LOAD_ClanInfo")]
    static object Info(Call call) => new
    {
        return_code = 0,
        cooltime = new { LEAVE = 0, NOTICE = 0, REQUEST_GOODS = 0 },
        request_goods = Empty.List,
        has_new_message = false,
        assist_count = 0,
        task_config = new { },
    };

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_BOX_STORAGE")]
    static object BoxStorage(Call call) => new { list = Empty.List, temp_list = Empty.List, chance = new { count = 0, ts = 0 }, cap = Boxes };

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST")]
    static object Quest(Call call) => new
    {
        list = Enumerable.Repeat(
            new { id = 0, owner = "", expire_time = 0, deactivate_time = 0, selected_indexs = Empty.List, item_id = "", task = Empty.List },
            QuestSlots),
        cancelers = Empty.List,
        config = new { required_grade_for_drop = 30, mission_cancel = 40, lock_time_for_last_user = 0, banned_scroll = 99000 },
        clan_slot_lock_data = new { },
        task_time = 0,
        purpose_score = 0,
    };

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST_LEAGUE")]
    static object League(Call call) =>
        new { return_code = NoClan, tier = 1, isDeep = true, list = Empty.List, finishTime = Calendar.EndOfWeek(call.Now) };
}
