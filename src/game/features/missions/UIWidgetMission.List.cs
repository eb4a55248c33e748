using Engine;
using static MissionData.TYPE;

namespace TOWN;

public partial class UIWidgetMission
{
    /// <summary>The column of entries, each named with the id of the mission that a tap opens.</summary>
    [Record]
    public class LIST
    {
        public SceneObject main_item = null!, club_item = null!, bingo_item = null!;
        /// <summary>Stands for all missions that have no entry of their own.</summary>
        public SceneObject item = null!;
        /// <summary>While a story waits on the other map; in the main entry's place while all wait for the player's next level.</summary>
        public SceneObject later = null!;

        [Runtime] public List<SceneObject> list = [];

        public void Build(GameEvent.BEHAVIOUR behaviour, Func<int, int> rankOf)
        {
            if (behaviour != GameEvent.BEHAVIOUR.NONE)
            {
                SelectUpdate(behaviour);
                return;
            }
            list.Clear();
            MAIN_MISSION_ID = -1;
            foreach (var mission in Missions.list)
            {
                if (mission.reward || mission.GetData() is not { } data) continue;
                if (rankOf(mission.id) > UserHelper.GetRank()) continue;
                var entry = EntryFor(data);
                if (entry == main_item) MAIN_MISSION_ID = mission.id;
                entry.Name = $"{mission.id}";
                list.AddOnce(entry);
            }
            foreach (var entry in (SceneObject[])[main_item, item, bingo_item, club_item])
                entry.Active = list.Contains(entry);
            var (level, map) = Chapter.WaitsFor();
            later.Active = map != null || level > 0 && MAIN_MISSION_ID < 0;
            later.GetWidgetHelper().SetText("txt_later",
                map is { } there ? Localization.Format("mission.elsewhere", TownMap.NameOf(there)) : Localization.Format("mission.later", level));
            list.ForEach(FillData);
            MainNameSetting();
            Sort();
        }

        SceneObject EntryFor(MissionData data) => data.type switch
        {
            EVENT when MAIN_MISSION_ID < 0 => main_item,
            CLAN => club_item,
            BINGO => bingo_item,
            _ => item,
        };

        public void MainNameSetting()
        {
            if (MissionHelper.Ordinary() is [var first, ..]) item.Name = $"{first.id}";
        }

        public void Sort()
        {
            list.Sort((a, b) => PlaceOf(a).CompareTo(PlaceOf(b)));
            foreach (var (place, entry) in list.Index()) entry.SiblingIndex = place;
            later.SiblingIndex = 0;
        }

        int PlaceOf(SceneObject entry) => entry == main_item ? 0 : entry == item ? 1 : entry == bingo_item ? 2 : 3;

        /// <summary>Paints the entries that count this kind; false when there is none.</summary>
        public bool SelectUpdate(GameEvent.BEHAVIOUR behaviour)
        {
            bool found = false;
            foreach (var entry in list)
            {
                if (GameDatabaseSearch.Mission(entry.Id()) is not { } data || !Listens(data, behaviour)) continue;
                FillData(entry);
                found = true;
            }
            return found;
        }

        public void SelectUpdate(int id)
        {
            if (MissionHelper.IsBingo(id)) id = BuildingWorkDaily.MissionId;
            if (GameDatabaseSearch.Mission(id) is not { } data) return;
            var entry = list.Find(shown => shown.Id() == id) ?? (data.type is CLAN or BINGO ? null : item);
            if (entry != null) FillData(entry);
            if (entry == item) MainNameSetting();
        }

        public void Refresh() => list.ForEach(FillData);

        void FillData(SceneObject entry)
        {
            var widgets = entry.GetWidgetHelper();
            if (entry == item)
            {
                widgets.SetActive("wdg_clear", Missions.HasNormalClear())
                    .SetText("txt_mission_count", Missions.GetNormalCount())
                    .SetImageVisible("img_new", Missions.HasNormalNew());
                return;
            }
            if (Missions.Find(entry.Id()) is not { } mission || mission.GetData() is not { subjects: [var first, ..] })
                return;
            float gauge = mission.GetAchieve();
            widgets.SetAtlasImage("img_npc", first.icon).SetImageFill("img_gauge", gauge)
                .SetImageVisible("img_icon_on", gauge >= 1).SetImageVisible("img_new", !mission.accept)
                .SetImageVisible("img_fail", entry == club_item && gauge < 1 && mission.IsLost);
            if (entry == bingo_item) FillBingo(widgets, mission, first);
            else
                widgets.SetText("txt_name", first.title).SetText("txt_gauge", MissionHelper.Percent(gauge))
                    .SetActive("wdg_clear", gauge >= 1);
        }

        static void FillBingo(UIWidgetHelper widgets, USER.Mission.ITEM mission, MissionData.SUBJECT blocks) => widgets
            .SetText("txt_gauge", Figures.Progress(mission.values.Get(0), blocks.count))
            .SetActive("wdg_clear", BuildingWorkDaily.ExistCompleteMission())
            .SetActive("wdg_reward_complete", BuildingWorkDaily.ExistCompleteReward());
    }
}
