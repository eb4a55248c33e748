using TOWN;
using USER;

namespace Sunmere;

static class MissionSamples
{
    const int Orders = 160011, Parcel = 160014, Products = 163065;

    static UIPopupRoot Popups => UIPopupRoot.Instance;

    static void Hold(int id, int value)
    {
        User.me.mission.Add(id);
        User.me.mission.Value(id, 0, value);
    }

    static void Begin()
    {
        User.me.info.Rank = 8;
        User.me.info.TownRank = 4;
        User.me.info.TownExp = GameDatabase.Instance.deco_scores[3].exp + 200;
        Hold(Orders, 4);
        Hold(Parcel, 2);
        Hold(Products, 1);
        User.me.daily_mission.Initialize();
        User.me.daily_mission.values = [12, 15, 3, 1, 0];
        User.me.daily_mission.SetReward(1);
        if (User.me.achievement.data.Count > 0) return;
        foreach (var (id, value) in ((int, int)[])[(90101, 62), (90200, 8), (90302, 140), (90400, 3), (91400, 5200)])
            User.me.achievement.data.Add(new() { id = id, value = value });
    }

    static void Open(string popup, params object?[] arguments)
    {
        Begin();
        Popups.Open(popup, arguments);
    }

    [Sample("town_story_mission2")] static void Mission() => Open(UIPopupStoryMissions.Popup, Orders);
    [Sample("town_story_mission2:done")] static void MissionDone() => Open(UIPopupStoryMissions.Popup, Parcel);
    [Sample("event")] static void Dialogue() => Open("event", 1600021);
    [Sample("event2")] static void Remark() => Open("event2", 1600021);
    [Sample("town_mission_list")] static void Goals() => Open("town_mission_list");
    [Sample("town_rankup")] static void Level() => Open("town_rankup", 8);
    [Sample("town_mission")] static void Detail() => Open("town_mission", Orders);
    [Sample("town_mission_daily")] static void DailyDetail() => Open("town_mission_daily", Parcel);
    [Sample("town_mission_reward")] static void Reward() => Open("town_mission_reward", Parcel);
    [Sample("town_mission_board")] static void Board() => Open("town_mission_board");
    [Sample("town_quest")] static void Quests() => Open("town_quest");
    [Sample("town_resort_achievements")] static void Phases() => Open("town_resort_achievements");
    [Sample("town_story_sets")] static void Set() => Open("town_story_sets");
    [Sample("town_rank_ladder")] static void Ladder() => Open("town_rank_ladder");
    [Sample("town_styleup")] static void Rank() => Open("town_styleup");
    [Sample("town_styleup_reward")] static void RankGains() => Open("town_styleup_reward");
    [Sample("town_rankup_first")] static void FirstLevel() => Open("town_rankup_first", 8);
    [Sample("town_daily_bonus")] static void Bonus() => Open("town_daily_bonus");

    [Sample("town_story_sets2")]
    static void Sets()
    {
        Open("town_story_sets2");
        UIPopupStoryMission2.auto_current_select = false;
    }

    [Sample("town_mission_list:achievements")]
    static void Achievements()
    {
        Goals();
        Popups.Find("town_mission_list")!.Get<UIPopupMissionList>()!.ShortcutsTab(3);
    }

    [Sample("town_play_time_reward")]
    static void PlayTime()
    {
        TOWN.PlayTimeReward.Setting();
        User.me.play_time.value += 18;
        User.me.play_time_reward.SetReward(0);
        Open("town_play_time_reward");
    }

    [Sample("town_resort_style_reward")]
    static void Brings() =>
        Open("town_resort_style_reward", GameDatabase.Instance.deco_scores[1], GameDatabase.Instance.deco_scores[2]);
}
