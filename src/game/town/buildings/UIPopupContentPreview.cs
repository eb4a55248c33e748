namespace TOWN;

/// <summary>Tells of a building that the player cannot use yet: what it is for, and what he waits for: a level or the story.</summary>
public class UIPopupContentPreview : UIPopupOfSelection
{
    const int NoLevel = 999;

    int mission;

    public void Open(int id)
    {
        if (GameDatabaseSearch.Building(id) is not BuildingSystemData data
            || GameDatabase.Instance.building_preview.Find(row => row.id == id) is not { } preview)
        {
            OnClose();
            return;
        }
        int level = Math.Max(data.level, GameDatabaseSearch.Building(data.products.FirstOrDefault())?.level ?? 0);
        var host = GameDatabase.Instance.npcs.Find(npc => npc.id == preview.npc);
        mission = preview.mission;
        bool lacksLevel = level < NoLevel && UserHelper.GetRank() < level;
        bool led = USER.User.me.mission.Find(mission) != null;
        bool waits = !lacksLevel && !led && SceneTown.Instance.FindBuilding(id)?.goWork is BuildingWorkRepair { Available: false };
        Widgets.SetText("txt_title", data.name).SetText("txt_desc", preview.script).SetAtlasImage("img_building", preview.resource)
            .SetText("txt_npc", host?.name).SetAtlasImage("img_npc", host == null ? null : $"icon_cha_{host.resource}")
            .SetActive("wdg_level_lock", lacksLevel || waits)
            .SetText("txt_level", waits ? Localization.Get("map.story") : Localization.Format("land.level", level))
            .SetActive("btn_mission", led && UIFeatureButton.Exists("town_story_mission2"));
        Begin();
    }

    public void OnMissionCheck()
    {
        OnClose();
        UIPageManager.Instance.Object.GetBelow<UIPageCenter>()!.OnQuest(mission);
    }
}
