using System.Collections;
using System.Numerics;
using Engine;
using static TOWN.BuildingWorkUpgradableBuilding2;

namespace TOWN;

// The pages of the island's popup.
public partial class UIPopupUpgradableBuilding2
{
    const int LastStage = 60;

    static string BackOf(Item reward) => IDHelper.GetType(reward.id) == (int)KZMType.Shard ? "icon_puzzle_back" : "button_2";

    /// <summary>The board of stages, which runs from left to right and ends in the draw without end.</summary>
    [Record]
    public class NEW_MISSION
    {
        const float Ready = 1.2f;

        public UIReuseGrid reuse_grid = null!;
        public SceneObject buy_pass_button = null!;

        internal UIPopupUpgradableBuilding2 popup = null!;
        internal STATE shown;
        BuildingWorkUpgradableBuilding2 work = null!;
        List<EventUpgradableBuildingData> datas = [];

        UIWidgetHelper Widgets => popup.Widgets;

        public void Build(BuildingWorkUpgradableBuilding2 island)
        {
            work = island;
            shown = island.state;
            reuse_grid.update_item = UpdateItem;
            MaterialSetting();
            Widgets.SetButtonEnable("btn_pass", !work.HasPass)
                .SetText("txt_pass", Localization.Get(work.HasPass ? "228 Purchased" : "1610 Get the pass"));
            datas = IslandStages.Of(work.Data!.event_id);
            reuse_grid.ClearItem();
            for (int i = 0; i <= datas.Count; i++) reuse_grid.AddItem(new ReuseGridData());
            reuse_grid.UpdateAllCellData();
            reuse_grid.SetCenterPosition(GetCurrentIndex());
        }

        /// <summary>What the next reward takes, beside what the player has.</summary>
        public void MaterialSetting()
        {
            bool end = work.state == STATE.END;
            var stage = work.Data!;
            Widgets.SetActive("img_infinite", end).SetText("txt_current", end ? "" : $"{stage.Number}")
                .SetAtlasImage("img_current_grade", GetIconName(end ? 10 : stage.Number));
            var needs = end ? stage.Bundle : stage.materials;
            for (int i = 0; i < popup.materials.Length; i++)
            {
                Widgets.SetActive($"wdg_need_{i}", i < needs.Count);
                if (i < needs.Count)
                    Widgets.SetAtlasImage($"img_need_{i}", AssetHelper.GetResource(needs[i].id)).SetText($"txt_need_{i}",
                        StringUtility.toPossibleCount3(AssetHelper.GetCount(needs[i].id), needs[i].count, need_interval: true));
            }
            bool runs = work.state == STATE.UPGRADE;
            Widgets.SetText("txt_next", Localization.Get(needs.Count > 0 ? "island.next" : runs ? "island.change.runs"
                : work.state == STATE.UPGRADE_COMPLETE ? "island.change.done" : "island.change.due")).SetActive("wdg_change", runs);
            if (runs) Widgets.SetCountdown("txt_change", Deadline.ServerTicks(work.upgrade_time, null));
        }

        public int GetCurrentIndex() => datas.FindIndex(row => row.id == work.data_id);
        public SceneObject? CellAt(int index) => reuse_grid.GetCellObject(index);

        void UpdateItem(SceneObject cell, IReuseCellData entry)
        {
            bool infinite = entry.Index >= datas.Count;
            cell.GetWidgetHelper().SetActive("wdg_normal", !infinite).SetActive("wdg_infinite", infinite);
            if (infinite) PaintInfinite(cell);
            else if (entry.Index >= 0) Paint(cell, datas[entry.Index]);
        }

        float Progress => work.Data!.materials is var needs && needs.Sum(need => need.count) is > 0 and var all
            ? needs.Sum(need => Math.Min(need.count, AssetHelper.GetCount(need.id))) / (float)all : 1;

        void Paint(SceneObject cell, EventUpgradableBuildingData row)
        {
            bool end = work.state == STATE.END, done = end || row.id < work.data_id, current = !end && row.id == work.data_id;
            bool future = !done && !current, pass = work.HasPass, full = current && Progress >= 1;
            var reward = row.Prize;
            cell.Name = $"{row.id}";
            cell.GetWidgetHelper()
                .SetText("txt_stage", row.Number).SetAtlasImage("img_grade", GetIconName(row.Number))
                .SetActive("img_gauge_left", done || current).SetImageFill("img_gauge_left", current ? Progress : 1)
                .SetActive("img_gauge_right", row == datas[^1]).SetImageFill("img_gauge_right", end ? 1 : 0)
                .SetAtlasImage("img_pass_back", BackOf(row.pass_reward)).SetAtlasImage("img_reward_back", BackOf(reward))
                .SetAtlasImage("img_pass_icon", AssetHelper.GetResource(row.pass_reward.id)).SetText("txt_pass_count", row.pass_reward.count > 0 ? $"{row.pass_reward.count}" : "")
                .SetAtlasImage("img_reward_icon", AssetHelper.GetResource(reward.id)).SetText("txt_reward_count", Figures.Number(reward.count))
                .SetActive("img_pass_lock", future || !pass).SetActive("img_reward_lock", future)
                .SetActive("img_pass_complete", done && pass).SetActive("img_reward_complete", done)
                .SetActive("wdg_current", current).SetActive("img_pass", row.pass_reward.count > 0)
                .SetActive("img_pass_completable", full && pass).SetActive("img_reward_completable", full);
            Enlarge(cell, "img_pass", full && pass);
            Enlarge(cell, "img_reward", full);
        }

        void PaintInfinite(SceneObject cell)
        {
            bool end = work.state == STATE.END, pass = work.HasPass, full = end && AssetHelper.HaveItem(work.Data!.Bundle);
            cell.Name = $"{InfiniteId}";
            cell.GetWidgetHelper()
                .SetActive("img_infinite_pass_lock", !pass || !end).SetActive("img_infinite_reward_lock", !end)
                .SetActive("img_infinite_current", end)
                .SetActive("img_infinite_pass_completable", full && pass).SetActive("img_infinite_reward_completable", full);
            Enlarge(cell, "img_infinite_pass", full && pass);
            Enlarge(cell, "img_infinite_reward", full);
        }

        static void Enlarge(SceneObject cell, string part, bool ready) => Part(cell, part).Scale = new(ready ? Ready : 1);

        public static string GetIconName(int stage) =>
            stage == LastStage ? "icon_pass_max" : stage % 10 == 0 ? "icon_pass2" : "icon_pass1";
    }

    /// <summary>The buildings of the groups, and how much of each material may still be won today.</summary>
    [Record]
    public class NEW_INFO
    {
        const int AfterTheLast = 7;

        public BuildingShowcase showcase = null!;
        /// <summary>For the groups 1 to 6, and for the island when all is done.</summary>
        public UITabs groups = null!;
        public UIRepeater recipes = null!;

        BuildingWorkUpgradableBuilding2 work = null!;

        public void Build(BuildingWorkUpgradableBuilding2 island)
        {
            work = island;
            var stage = work.Data!;
            var widgets = showcase.Object.GetInParents<UIPopupUpgradableBuilding2>()!.Widgets;
            groups.onSelect = ChangeGroup;
            groups.Select((work.state == STATE.END ? AfterTheLast : Math.Min(stage.group, AfterTheLast)) - 1);
            int all = IslandStages.Of(stage.event_id).Count, done = work.state == STATE.END ? all : stage.Number - 1;
            widgets.SetSlider("slider_stages", done, all).SetText("txt_value", $"{done}/{all}");
            RecipeSetting(widgets);
        }

        void ChangeGroup(int index)
        {
            int group = Math.Min(index + 1, AfterTheLast - 1);
            var first = IslandStages.Of(work.event_id).Find(row => row.group == group);
            int reward = first?.reward_building ?? 0;
            // At first there is nothing to win but the island as it begins.
            showcase.Show(GameDatabaseSearch.Building(reward > 0 ? reward : first?.event_building ?? 0));
            showcase.Object.GetWidgetHelper().SetText("txt_building", index == 0 ? Localization.Get("island.start") : Localization.Format("island.stage", index * 10))
                .SetActive("btn_info", reward > 0);
        }

        /// <summary>What came in today, and how much more may.</summary>
        public void RecipeSetting(UIWidgetHelper widgets)
        {
            var barn = USER.User.me.barn2;
            bool reached = false;
            recipes.Show(IslandStages.Materials(work.event_id), (line, material) =>
            {
                int obtained = barn.GetObtainedCount(material.id), limit = barn.GetObtainLimitCount(material.id);
                reached |= obtained >= limit;
                line.SetItemImage("img_icon", material.id).SetText("txt_gauge", $"{obtained}/{limit}")
                    .SetSlider("slider_limit", Math.Min(1, obtained / (float)limit)).SetActive("wdg_complete", obtained >= limit);
            });
            widgets.SetText("txt_limits", reached ? Localization.Format("1666 Limits renew in {0}", UntilMidnight())
                : Localization.Get("1620 Daily limit"));
        }

        static string UntilMidnight()
        {
            const long Hour = 3_600_000, Minute = 60_000;
            long left = 24 * Hour - SyncTimeControl.Calendar.epoch_now % (24 * Hour);
            return left >= Hour ? left / Hour + Localization.Get("24 h") : Math.Max(1, left / Minute) + Localization.Get("18 m");
        }
    }

    /// <summary>What the draw without end may give.</summary>
    [Record]
    public class BONUS_REWARD_VIEW
    {
        public SceneObject main = null!;
        public UIRepeater grid = null!;

        public void Open(int type)
        {
            main.Active = true;
            grid.Show(GameDatabase.Instance.pass_bonus_rewards.Where(row => row.type == type).OrderByDescending(row => row.rate), (cell, row) =>
            {
                cell.Object.Name = $"{row.reward.id}";
                cell.SetAtlasImage("img_board", BackOf(row.reward)).SetAtlasImage("img_icon", AssetHelper.GetResource(row.reward.id))
                    .SetText("txt_count", Figures.Number(row.reward.count));
            });
        }

        public void Close() => main.Active = false;
    }

    /// <summary>Icons that fly inside the popup.</summary>
    [Record]
    public class MOVE_ITEM
    {
        const float Seconds = .8f;

        public SceneObject[] list = [];

        public SceneObject? Get()
        {
            var free = Array.Find(list, icon => !icon.Active);
            if (free != null) free.Active = true;
            return free;
        }

        public void Clear()
        {
            foreach (var icon in list)
            {
                icon.KillTweens();
                icon.Active = false;
            }
        }

        /// <summary>With all icons in the air, it has arrived at once.</summary>
        public void Go(string resource, SceneObject start, SceneObject end, Action? arrived = null)
        {
            if (Get() is not { } icon)
            {
                arrived?.Invoke();
                return;
            }
            UIAtlasManager.Instance.Set(icon.Get<Sprite>()!, resource);
            var space = icon.Parent!;
            icon.Position = space.ToLocal(start.WorldPosition);
            icon.MoveLocalTo(space.ToLocal(end.WorldPosition), Seconds).OnFinished(() =>
            {
                icon.Active = false;
                arrived?.Invoke();
            });
        }
    }

    const float Step = .5f, Pause = .2f;

    IEnumerator _GoNext()
    {
        new_mission.MaterialSetting();
        int index = new_mission.GetCurrentIndex();
        bool end = work!.state == STATE.END;
        var (done, current) = (new_mission.CellAt(end ? index : index - 1), end ? null : new_mission.CellAt(index));
        StartRoutine(_CompleteItem(done, Step));
        yield return Step + Pause;
        StartRoutine(_MovePanel(index, Step));
        StartRoutine(_ScaleItem(done, 1.2f, 1, Step));
        StartRoutine(_ScaleItem(current, 1, 1.2f, Step));
        yield return Step;
        ShowStages();
    }

    IEnumerator _GoInfinite()
    {
        new_mission.MaterialSetting();
        StartRoutine(_MovePanel(new_mission.GetCurrentIndex(), Step));
        yield return Step;
        ShowStages();
    }

    void ShowStages()
    {
        screen_lock.Active = false;
        tabs.Select(StagesTab);
        TabNewSetting();
    }

    IEnumerator _MovePanel(int index, float duration)
    {
        var grid = new_mission.reuse_grid;
        var (from, to) = (grid.m_ReuseScrollView.Panel.ClipOffset, grid.GetCenterPosition(index));
        return UI.Progress.Over(duration, share => grid.SetPosition(Vector2.Lerp(from, to, Interpolation.easeOutQuart(0, 1, share))));
    }

    IEnumerator _ScaleItem(SceneObject? cell, float from, float to, float duration)
    {
        bool pass = work!.HasPass;
        return UI.Progress.Over(duration, share =>
        {
            if (cell == null) return;
            var scale = new Vector3(Interpolation.easeOutQuart(from, to, share));
            Part(cell, "img_reward").Scale = scale;
            Part(cell, "img_pass").Scale = pass ? scale : Vector3.One;
        });
    }

    IEnumerator _CompleteItem(SceneObject? cell, float duration)
    {
        bool pass = work!.HasPass;
        if (cell != null)
            cell.GetWidgetHelper().SetActive("img_reward_complete", true).SetActive("img_pass_complete", pass);
        return UI.Progress.Over(duration, share =>
        {
            float alpha = Interpolation.easeOutQuart(0, 1, share);
            if (cell != null) cell.GetWidgetHelper().SetWidgetAlpha("img_reward_complete", alpha).SetWidgetAlpha("img_pass_complete", alpha);
        });
    }

    /// <summary>A pass that was bought in the shop counts at once.</summary>
    IEnumerator _SHOP_CLOSE_UPDATE()
    {
        while (UIPopupRoot.Instance.IsOpen("town_event_shop")) yield return null;
        DailyObtainCheck();
        if (tabs.Current == StagesTab) new_mission.Build(work!);
    }
}
