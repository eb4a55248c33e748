/*
 * Lists the player's achievements in reused rows and collects their rewards. Open hands Rows the
 * items that have data, and FillData paints each row with the help of UIPopupAchievement.
 * OnSuccess goes the other way, from the tapped row to its item, then collects, pays, publishes
 * the event and refreshes the rows.
 */
using Engine;
using USER;

namespace TOWN;

/// <summary>
/// A page of every achievement that the player has, each with its phase. It also pays their experience.
/// </summary>
public class UIPopupResortAchievements : Component
{
    const float FadeSeconds = .2f;

    public Engine.Widget root = null!;
    public ReuseGrid grid = null!;

    /// <summary>
    /// Made on first use, because grid is not yet set when the object is constructed.
    /// </summary>
    TypedList<USER.Achievement.ITEM> Rows => field ??= new(grid, FillData);

    public void Open()
    {
        root.Object.Active = true;
        Rows.Show(User.me.achievement.data.Where(item => item.GetData() != null));
        root.Alpha = 0;
        root.FadeTo(1, FadeSeconds);
    }

    public void Close() => root.Object.Active = false;

    static void FillData(UIWidgetHelper row, USER.Achievement.ITEM item)
    {
        var tier = item.GetData()!;
        // The phase is the tier's place among its tiers, counted from one: the third of five is
        // shown with 3 and 5.
        var tiers = UIPopupAchievement.TiersOf(tier);
        row.Name = $"{tier.id}";
        UIPopupAchievement.Paint(row, item).SetText("txt_quest_infor", tier.subjects[0].title)
            .SetText("txt_quest",
                Localization.Format("achievement.phase", tier.title, tiers.IndexOf(tier) + 1, tiers.Count))
            .SetActive("img_close", item.reward).SetActive("wdg_pay", !item.reward)
            .SetPlusText("txt_reward_count", tier.rewards[0].count)
            .SetActive("img_exp", tier.exp > 0).SetPlusText("txt_exp", tier.exp);
    }

    public void OnSuccess(SceneObject row)
    {
        var item = Rows.ItemOf(row);
        if (!Achievement.CanCollect(item)) return;
        var tier = Achievement.Collect(item);
        // Experience goes in as one more reward, so a single payment from this row covers it all.
        MissionRewards.Pay([.. tier.rewards, new(KZMType.Exp, tier.exp)], row);
        GameEvent.Publish(GameEvent.BEHAVIOUR.ACHIEVEMENT_REWARD, tier.id);
        Rows.Refresh();
    }
}
