/*
 * Lays out the two pages of the story popup: LIST shows the sets as a carousel of scaled cards,
 * INFO shows one set with a tab for each mission. LIST.Open chooses the sets, the middle index and
 * the wrap's range, so it must run before Center, which scrolls by them and makes the page
 * visible. INFO needs Build before SelectTab, which ends in InfoRefresh. Both pages take progress
 * from the player's missions on each painting and keep no copy of it. The wrap at the end reuses
 * its few cards while the sets outnumber them.
 */
using System.Numerics;
using Engine;

namespace TOWN;

public abstract partial class StorySetPopup
{
    // A collected mission has left the player's list, so it is the story that knows of it.
    static bool IsCollected(int id) => Missions.Find(id) == null
        && GameDatabase.Instance.chapter.Find(step => step.behaviour == CHAPTER_BEHAVIOUR.MISSION && step.target == id)
            is { } giver && USER.User.me.chapter.IsCompleted(giver.id);

    static string Tally(StoryMissionData set) =>
        $"{set.missions.Count(IsCollected)}/{set.missions.Count} {Localization.Get("156 Done")}";

    [Record]
    public class LIST
    {
        public Widget main = null!;
        public ScrollView scroll = null!;
        public UIStoryMissionWrapContent wrap = null!;
        /// <summary>A card shrinks by so much on its way from the middle to that distance.</summary>
        public float min_scale_interval = .3f, interval_check = 300, center_scale = 1;

        [Runtime] public List<StoryMissionData> data_list = [];
        [Runtime] public int center_index = -1;

        /// <summary>Shows the sets that the player's level allows, and the first that it does not.</summary>
        public void Open()
        {
            main.Alpha = 0;
            // The count is used as the length of a prefix, so the sets must stand in rising order
            // of level. With levels 1, 3, 8 and 12 and a player at level 5 the count is 2 and
            // three sets are taken, the last still closed. Take stops at the end once all are
            // open.
            data_list = [.. Sets.Take(Sets.Count(set => set.level <= UserHelper.GetRank()) + 1)];
            center_index = data_list.FindIndex(UIWidgetMission.IsPlaying);
            // With nothing being played the last card takes the middle, which may be the closed
            // one.
            if (center_index < 0) center_index = data_list.Count - 1;
            wrap.MaxIndex = data_list.Count - 1;
            foreach (var (place, card) in wrap.Object.Children.Index()) card.Active = place < data_list.Count;
            wrap.Sort();
        }

        public void Center()
        {
            scroll.StopScroll();
            // A card at a time, so that those behind come round to the front.
            for (int index = 0; index <= center_index; index++)
            {
                var corners = scroll.Panel.WorldCorners;
                // Read again in each pass, because the move before it has shifted the content.
                // With cards 200 wide and a middle of 0, card 1 moves the content by -200; the
                // middle is then 200, and card 2 again needs 200 - 400 = -200.
                float middle = wrap.Object.ToLocal((corners[0] + corners[2]) / 2).X;
                scroll.MoveRelative(new(middle - index * wrap.ItemSize, 0));
                wrap.WrapContent();
            }
            main.Alpha = 1;
        }

        public void ScaleCards(SceneObject center)
        {
            foreach (var card in wrap.Object.Children)
            {
                float distance = MathF.Abs(MissionRewards.PlaceOf(card).X - MissionRewards.PlaceOf(center).X);
                // At the defaults a card 150 away gets 1 - 0.5 * 0.3 = 0.85, and from 300 onwards
                // it stays at 0.7.
                card.Scale = new Vector3(center_scale - MathF.Min(1, distance / interval_check) * min_scale_interval);
            }
        }

        public void Refill()
        {
            // Repaints in place, without moving the carousel, since the page of a set may have
            // changed what its card has to say.
            foreach (var card in wrap.Object.Children)
                if (data_list.Find(set => set.id == card.Id()) is { } shown) FillData(card, shown);
        }

        public void FillData(SceneObject _item, StoryMissionData _data)
        {
            _item.Name = $"{_data.id}";
            // The level decides between the open and the closed face. On the open one, an earlier
            // set still in play brings the lock and hides the count, the complete mark and the
            // reward mark.
            bool open = UserHelper.GetRank() >= _data.level, waits = IsPreviousPlaying(_data);
            bool done = _data.missions.TrueForAll(IsCollected);
            bool pays = UIWidgetMission.GetCurrentMission(_data) is { } current && MissionHelper.Gauge(current.id) >= 1;
            var card = _item.GetWidgetHelper().SetActive("wdg_main", open).SetActive("wdg_close", !open)
                .SetText("txt_lv", _data.level).SetAtlasImage("wdg_back", _data.resource)
                .SetText("txt_title", Localization.Get(_data.title)).SetActive("wdg_lock", waits)
                .SetActive("txt_count", !waits).SetText("txt_count", done ? Localization.Get("156 Done") : Tally(_data))
                .SetActive("wdg_complete", !waits && done).SetActive("img_reward", !waits && pays);
            Portrait.Show(card.GetObject("wdg_npc")!, _data.npc);
        }
    }

    [Record]
    public class INFO
    {
        public SceneObject main = null!, desc_root = null!, reward_root = null!;
        public UIRepeater btn_grid = null!, subject_grid = null!, reward_grid = null!;

        [Runtime] public int current_tab = -1;

        StoryMissionData _set = new();

        /// <summary>
        /// Four missions end at tab 3. Before Build the empty set gives -1 &gt;= -1, which also
        /// counts as last.
        /// </summary>
        public bool IsLastTab => current_tab >= _set.missions.Count - 1;
        /// <summary>The selected tab's mission, while the player has it.</summary>
        public MissionData? Held => Missions.Find(_set.missions.Get(current_tab))?.GetData();

        /// <summary>
        /// A tab is locked while the mission just before it is still in the player's list; the
        /// first tab has none before it.
        /// </summary>
        public bool IsLockTab(int index) => index > 0 && Missions.Find(_set.missions[index - 1]) != null;

        public void Build(StoryMissionData set) => _set = set;

        public void SelectTab(int index)
        {
            current_tab = index;
            btn_grid.Show(Enumerable.Range(0, _set.missions.Count), tab => $"tab_{tab}", (button, tab) => button
                .SetText("txt_number", tab + 1).SetImageVisible("img_on", tab == index)
                .SetImageVisible("img_lock", tab != index && IsLockTab(tab)));
            InfoRefresh();
        }

        public void InfoRefresh()
        {
            if (GameDatabaseSearch.Mission(_set.missions.Get(current_tab)) is not { } mission) return;
            bool held = Held != null, collected = IsCollected(mission.id);
            var words = desc_root.GetWidgetHelper().SetText("txt_title", Localization.Get(_set.title))
                .SetText("txt_content", mission.title).SetText("txt_count", Tally(_set));
            Portrait.Show(words.GetObject("wdg_npc")!, mission.npc);
            subject_grid.Show(mission.subjects.Index(), one => one.Index, (row, one) =>
            {
                // A collected mission is no longer in the player's list, so its rows show the full
                // count in place of a stored value.
                int value = collected ? one.Item.count : Missions.GetValue(mission.id, one.Index);
                SubjectRow.Paint(row, one.Item, value, leads: held);
                if (!held) row.SetActive("img_success", false);
            });
            reward_grid.Show(mission.rewards, reward => reward.id, MissionRewards.Paint);
            reward_root.GetWidgetHelper().SetActive("img_complete", collected)
                .SetActive("img_reward_btn", MissionHelper.Gauge(mission.id) >= 1);
        }
    }
}

/// <summary>
/// The carousel's few cards, which go round. Its popup sorts them; a card without a set stays hidden.
/// </summary>
public class UIStoryMissionWrapContent : Engine.WrapContent
{
    /// <summary>Cards that come round are filled anew.</summary>
    public bool isUpdateItem = true;

    public void WrapContent() => Wrap();

    public override void Wrap()
    {
        // MaxIndex is the last set's index, so cards go round only when there are more sets than
        // cards: five cards stay put for five sets (5 <= 4 fails) and turn for six.
        if (Items.Count <= MaxIndex) base.Wrap();
    }

    protected override void UpdateItem(SceneObject item, int place)
    {
        if (isUpdateItem || !Horizontal) base.UpdateItem(item, place);
    }
}
