using Engine;

namespace TOWN;

public partial class UIPopupStoryMissions
{
    [Record]
    public class INFO
    {
        public UIRepeater subject_grid = null!, reward_grid = null!;
        public SceneObject desc_root = null!, reward_root = null!, npc_root = null!;

        Chapter? chapter;

        public void Build(int id)
        {
            if (Find(id) is not { } mission) return;
            if (chapter == null) chapter = World.FindAny<Chapter>();
            // The story goes first: nothing leads the player away while it has a step to play.
            bool has_next = !MissionHelper.IsBingo(id) && chapter != null && chapter.HasNext();

            desc_root.GetWidgetHelper().SetText("txt_title", mission.title).SetText("txt_content", Words(mission));
            Portrait.Show(npc_root, mission.npc);
            subject_grid.Show(mission.subjects.Index(), one => one.Index,
                (row, one) => FillSubject(row, one.Item, ValueOf(mission, one.Index), has_next));
            reward_grid.Show(mission.rewards, reward => reward.id, MissionRewards.Paint);
            reward_root.GetWidgetHelper().SetActive("img_reward_btn", IsComplete(mission));
        }

        // In the giver's own words, where there are any: the thanks once it is done, and not the request again. Of several
        // lines the last asks.
        static string Words(MissionData mission) => MissionHelper.IsBingo(mission.id) ? Localization.Get("bingo.task")
            : (IsComplete(mission) ? Said(mission.end_script, mission).FirstOrDefault() : null)
                ?? Said(mission.@event, mission).LastOrDefault() ?? mission.title;

        static IEnumerable<string> Said(int script, MissionData mission) =>
            MissionScript.Find(script)?.list.Where(line => line.npc == mission.npc).Select(line => ScriptMarkup.Format(line.script)) ?? [];

        static void FillSubject(UIWidgetHelper row, MissionData.SUBJECT subject, int current, bool has_next)
        {
            SubjectRow.Paint(row, subject, current, leads: !has_next);
            bool elsewhere = subject.map != UIWidgetMission.AnyMap && subject.map != SceneTown.map_id;
            row.SetActive("img_icon2", subject.icon2 != "").SetAtlasImage("img_icon2", subject.icon2)
                .SetActive("img_map", elsewhere).SetAtlasImage("img_map", elsewhere ? $"icon_map{subject.map}" : "");
        }
    }

    /// <summary>The other open missions, beside the window.</summary>
    [Record]
    public class NORMAL_LIST
    {
        public SceneObject main = null!;
        public UIRepeater grid = null!;

        [Runtime] public List<SceneObject> list = [];

        public void Build()
        {
            list = grid.Show(MissionHelper.Ordinary(), mission => mission.id, FillData);
            grid.Rewind();
        }

        public void Refresh() => list.ForEach(entry => SelectUpdate(entry.Id()));

        public void SelectUpdate(int _id)
        {
            if (list.Find(entry => entry.Id() == _id) is { } entry && Missions.Find(_id) is { } mission)
                FillData(entry.GetWidgetHelper(), mission);
        }

        public void ItemSelectViewRefresh(int id) =>
            list.ForEach(entry => entry.GetWidgetHelper().SetImageVisible("img_select", entry.Id() == id));

        public float GetCurrentMissionGauge(int id) => MissionHelper.Gauge(id);

        void FillData(UIWidgetHelper entry, USER.Mission.ITEM mission)
        {
            var data = mission.GetData()!;
            float gauge = GetCurrentMissionGauge(mission.id);
            entry.SetAtlasImage("img_npc", data.resource).SetText("txt_gauge", MissionHelper.Percent(gauge))
                .SetImageFill("img_gauge", gauge).SetActive("wdg_clear", gauge >= 1)
                .SetImageVisible("img_icon_on", gauge >= 1).SetImageVisible("img_new", !mission.accept)
                .SetWidgetVisible("wdg_story", data.type == MissionData.TYPE.EVENT);
        }
    }
}

/// <summary>The template of that name: one subject with its progress and its two buttons.</summary>
static class SubjectRow
{
    const int LastBeginnerLevel = 4;

    public static void Paint(UIWidgetHelper row, MissionData.SUBJECT subject, int current, bool leads = true)
    {
        bool open = current < subject.count;
        row.SetText("txt_name", subject.title).SetAtlasImage("img_icon", subject.icon)
            .SetText("txt_count", Figures.Progress(current, subject.count))
            .SetSlider("slider_count", current, subject.count)
            .SetActive("wdg_shortcuts", open && leads && subject.short_cut > 0)
            .SetActive("img_success", open && subject.quick).SetText("txt_cash", subject.cash)
            .SetActive("img_clear", !open);
        row.GetObject("wdg_shortcuts")!.EnableComponent<TweenScale>(UserHelper.GetRank() <= LastBeginnerLevel);
    }
}
