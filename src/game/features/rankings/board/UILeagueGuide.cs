using Engine;

namespace TOWN;

/// <summary>What each place of each tier earns, and where it leads (the template LeagueGuide).</summary>
public class UILeagueGuide : UITabPage
{
    const int RisingBands = 2, FallingBand = 3;

    public UIRepeater tier_items = null!, grade_grid = null!;

    protected virtual LeagueTable Table => Leagues.Towns;

    /// <summary>The player's own tier; null when he takes no part.</summary>
    protected virtual int? OwnTier => Services.promotion_league.GetTier();

    public virtual void Open(int tier)
    {
        Object.Active = true;
        tier_items.Show(Table.Tiers, (button, row) =>
        {
            button.Object.Name = $"{row.id}";
            button.SetAtlasImage("img_icon", row.resource).SetText("txt_tier", Leagues.Text(row.challenge_title))
                .SetActive("img_icon_on", row.id == tier).SetActive("img_my", row.id == OwnTier);
        });
        grade_grid.Show(Table.Of(tier).grades.Index(), (row, band) =>
        {
            var grade = band.Item;
            int move = band.Index < RisingBands ? 1 : band.Index == FallingBand ? -1 : 0;
            row.SetText("txt_rank", grade.start == grade.end ? $"{grade.start}" : $"{grade.start}~{grade.end}")
                .SetText("txt_band", Leagues.Text(grade.title)).SetRewards("wdg_rewards", Item.Merge(grade.rewards));
            UIBandedRanking.ShowMove(row, Table, tier, move);
        });
    }

    public void OnSelectInfoTier(SceneObject button) => Open(StringUtility.GetID(button.Name));
}
