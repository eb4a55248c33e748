/*
 * Announces a town rank and then what it adds. UIPopupTownRankup shows the rank beside the next
 * one, and its Close opens the follow-up popup by name. UIPopupTownRankupReward turns the rank's
 * data into entries, fills its list with them and shows the close button when the list has had its
 * time. Both read the rank from UserHelper as they open, so it must have been raised by then.
 */
using System.Collections;
using Engine;

namespace TOWN;

/// <summary>
/// The town rank just reached and the one after it. When it goes, another popup lists what the rank brings.
/// </summary>
public class UIPopupTownRankup : UIPopup
{
    public bool lobby_upgrade = true;

    public override void Open()
    {
        var ladder = GameDatabase.Instance.deco_scores;
        var held = ladder.At(UserHelper.GetTownRank());
        Widgets.SetEmblem("img_current_back", held).SetText("txt_current", held.name)
            .SetText("txt_next", ladder.At(held.rank + 1).name);
        Begin();
        // Close turns the volume up again, so each Open needs its Close.
        BGMManager.Instance.SpecialBGMVolumeDown();
    }

    public override void Close()
    {
        BGMManager.Instance.SpecialBGMVolumeUp();
        // lobby_upgrade governs only this event; the popup closes and the next one opens either
        // way.
        if (lobby_upgrade) GameEvent.Publish(GameEvent.BEHAVIOUR.TOWNRANK_POPUP_CLOSE, count: 1);
        End(true);
        if (UserHelper.GetTownRank() > 0) UIPopupRoot.Instance.Open("town_styleup_reward");
    }
}

/// <summary>The guests and the buildings that the town's rank has added.</summary>
public class UIPopupTownRankupReward : UIPopupBase
{
    const int ShownAtOnce = 4, Animated = 5;
    const float LongListSeconds = 1.5f;

    /// <summary>
    /// Name is the entry's key in the grid, so it has to differ from entry to entry.
    /// </summary>
    readonly record struct Entry(string Name, string Icon, string Text, int More);

    /// <summary>By category and sub-category. A building of another kind stands for itself.</summary>
    static readonly Dictionary<string, (string Title, string Icon)> Kinds = new()
    {
        ["1_1"] = ("rank_adds.juice", "building_51002"),
        ["1_2"] = ("rank_adds.food", "building_51003"),
        ["1_3"] = ("rank_adds.textile", "building_51017"),
        ["1_4"] = ("rank_adds.beauty", "building_51005"),
        ["1_5"] = ("rank_adds.leisure_works", "building_51004"),
        ["1_6"] = ("rank_adds.grill", "building_51012"),
        ["1_7"] = ("rank_adds.ice_cream", "building_51018"),
        ["1_10"] = ("rank_adds.smelter", "building_51020"),
        ["2_1"] = ("151 Rest", "icon_category_service_1"),
        ["2_2"] = ("rank_adds.leisure", "icon_category_service_2"),
        ["2_3"] = ("152 Food", "icon_category_service_3"),
        ["2_5"] = ("rank_adds.amenities", "icon_category_service_4"),
        ["3_6"] = ("rank_adds.attractions", "icon_category_service_5"),
        ["6_1"] = ("153 Special", "icon_category_special_1"),
        ["7_5"] = ("rank_adds.landmarks", "icon_category_deco_5"),
    };

    public UIRepeater list = null!;
    public SceneObject close_button = null!;

    public void Open()
    {
        var held = GameDatabase.Instance.deco_scores.At(UserHelper.GetTownRank());
        Widgets.SetEmblem("img_tier_back", held);
        // An earlier Play still waiting would show the close button too soon for the new list.
        StopRoutines();
        StartRoutine(Play(held));
        Begin();
    }

    static IEnumerable<Entry> EntriesOf(DecoScoreData rank)
    {
        // Guests come first, and only if the rank adds some. Their key "0" is not among those in
        // Kinds.
        if (rank.guest_offset > 0) yield return new("0", "icon_guest", Localization.Get("110 More guests"), rank.guest_offset);
        foreach (var (building, offset) in BuildingGroups.RaisedAt(rank.rank))
        {
            string key = BuildingGroups.KeyOf(building);
            // A key found in Kinds takes the shared title and icon, so "1_2" reads rank_adds.food
            // with building_51003. One that is missing there, such as "2_4", shows the building's
            // own name and picture.
            yield return Kinds.TryGetValue(key, out var kind)
                ? new(key, kind.Icon, Localization.Get(kind.Title), offset)
                : new(key, building.resource, building.name, offset);
        }
    }

    IEnumerator Play(DecoScoreData rank)
    {
        close_button.Active = false;
        var entries = list.Show(EntriesOf(rank), entry => entry.Name, (cell, entry) => cell
            .SetAtlasImage("img_icon", entry.Icon).SetText("txt_title", entry.Text)
            .SetPlusText("txt_count", entry.More));
        list.Rewind();
        // Only the first five entries pop in; those further down are simply there when the player
        // scrolls.
        entries.Take(Animated).ToList().PopIn();
        // Four entries or fewer get the close button at once, five or more after 1.5 seconds.
        if (entries.Count > ShownAtOnce) yield return LongListSeconds;
        close_button.Active = true;
    }

    public void Close() => End(true);
    public void OnClose() => Close();
}
