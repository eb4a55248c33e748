namespace Backend;

/// <summary>The quests of a clan, or of a player alone. None can be begun yet.</summary>
static class ClanQuests
{
    const int QuestSlots = 6, Boxes = 8;

    /// <summary>What a clan's masters have settled about its quests.</summary>
    public static object ConfigOf(Call call, string? clan) =>
        new { required_grade_for_drop = 30, mission_cancel = 40, lock_time_for_last_user = 0, banned_scroll = 99000 };

    /// <summary>Before a member leaves or is removed: what he was working on becomes free.</summary>
    public static void Release(Call call, Clans.Member member) { }

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_BOX_STORAGE")]
    static object BoxStorage(Call call) => new { list = Empty.List, temp_list = Empty.List, chance = new { count = 0, ts = 0 }, cap = Boxes };

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST")]
    static object Load(Call call) => new
    {
        list = Enumerable.Repeat(
            new { id = 0, owner = "", expire_time = 0, deactivate_time = 0, selected_indexs = Empty.List, item_id = "", task = Empty.List },
            QuestSlots),
        cancelers = Empty.List,
        config = ConfigOf(call, Clans.Find(call, call.Me)?.Clan),
        clan_slot_lock_data = new { },
        task_time = 0,
        purpose_score = 0,
    };

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST_GOAL")]
    static object Goal(Call call) => new { data = new { score = 0, isPlay = true, time = Calendar.EndOfWeek(call.Now) } };
}
