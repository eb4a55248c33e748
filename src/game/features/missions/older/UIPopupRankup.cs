/*
 * Shows what a level opens and gives, and pays the goods on closing. Open puts other popups away,
 * publishes the level events and gathers recipes and level rows into reward_list. OnClose pays the
 * entries not marked as new, then activates the building popup and hands it the onClose callback.
 * The static Execute leads to UIPopupRankup2 and not to Open here.
 */
using Engine;
using TOWN;

/// <summary>The first level-up popup. Unlike today's it pays the level's rewards itself, when it closes.</summary>
public class UIPopupRankup : Component
{
    public static bool play = true;

    /// <param name="new">A recipe or building that the level opens; it is not paid.</param>
    public sealed record REWARD(int id, int count, bool @new);

    public Label rank = null!;
    public UIRepeater grid = null!;

    [Runtime] public Action? onClose;

    List<REWARD> reward_list = [];

    public static void Execute(int level) => UIPopupRankup2.Execute(level);

    public void Open(int level)
    {
        UIPopupRoot.Instance.Close("message_system");
        UIPopupRoot.Instance.OtherClose(Object);
        GameEvent.Publish(GameEvent.BEHAVIOUR.RANK, level, 1);
        GameEvent.Publish(GameEvent.BEHAVIOUR.RANK_UP, level, 1);
        rank.Text = $"{level}";
        var tables = GameDatabase.Instance;
        // Rows that share an id become one entry with the count of the last row: 100 and then 250
        // give a single cell of 250. The grid is keyed by that id.
        reward_list =
        [
            .. tables.recipes.Where(recipe => recipe.player_rank == level)
            .Select(recipe => new REWARD(recipe.id, 0, true)),
            .. tables.playerLevels.Where(row => row.level == level).GroupBy(row => row.id)
                .Select(rows => new REWARD(rows.Key, rows.Last().count, rows.Key.Is(KZMType.Building))),
        ];
        grid.Show(reward_list, reward => reward.id, (cell, reward) => cell
            .SetAtlasImage("img_icon", AssetHelper.GetResource(reward.id))
            .SetText("txt_count", reward.@new ? Localization.Get("common.new") : $"{reward.count:N0}"));
    }

    public void OnClose()
    {
        var owed = reward_list.Where(reward => !reward.@new)
            .Select(reward => new RewardData(reward.id, reward.count, 0));
        // The query above is lazy; spreading it here runs it before reward_list is emptied below.
        MissionRewards.Pay([.. owed], grid.Object, paid =>
        {
            if (MissionRewards.IsCash(paid.id))
                MissionRewards.LogCash("OnRewardEvent", paid.count, this, UserHelper.GetRank());
        });
        // Emptied so that closing again finds nothing to pay.
        reward_list = [];
        Object.Active = false;
        var build_open_popup = UIPopupRoot.Activate<UIPopupBuildingOpen>("town_building_open")!;
        // The callback moves on to the next popup and is cleared here, so that this one does not
        // hand it over again after a later level.
        build_open_popup.onClose = onClose;
        onClose = null;
        build_open_popup.Open();
    }

    public void OnToolTip(SceneObject obj)
    {
        var tip = UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(obj.Id()));
        if (GameDatabaseSearch.Recipe(obj.Id()) is { } recipe) tip.AddLine().AddContents(recipe.script);
        tip.End().Show(obj, new(0, 50, 0));
    }
}
