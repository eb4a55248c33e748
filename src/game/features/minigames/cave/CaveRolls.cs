using Engine;

namespace TOWN;

/// <summary>What an expedition brings back.</summary>
public static class CaveRolls
{
    const int MostTries = 10, Special = 1;

    public sealed record Find(int Id, int Count, int Grade, bool IsSpecial);

    /// <summary>The rows of an area that can be found now.</summary>
    public static List<TreasureCaveRewardData> Pool(int area, bool bonus = false) =>
        (bonus ? GameDatabase.Instance.treasure_cave_rewards_bonus : GameDatabase.Instance.treasure_cave_rewards)
            .FindAll(row => row.id == area && row.IsEventActive);

    public static List<Find> SelectMainReward(TreasureCaveAreaData area)
    {
        var pool = Pool(area.id);
        List<Find> finds = [];
        int wanted = UIPopupBase.IsTutorial ? 1 : Between(area.reward_count);
        for (int tries = 0; finds.Count < wanted && tries < MostTries;)
        {
            int grade = Weights.Draw(area.grade_rate) + 1;
            bool special = Weights.Draw(area.special_rate) == Special;
            if (Draw(pool.FindAll(row => row.grade == grade)) is not { } found) tries++;
            else
            {
                int count = Between(special ? found.special_count : found.shard_count);
                finds.Add(new(found.reward_id, count, grade, special));
                tries = 0;
            }
        }
        return finds;
    }

    public static Find? SelectBonusReward(TreasureCaveAreaData area) =>
        !UIPopupBase.IsTutorial && Weights.Draw(area.bonus_rate) == 0 && Draw(Pool(area.id, bonus: true)) is { } found
            ? new(found.reward_id, Between(found.shard_count), found.grade, IsSpecial: false) : null;

    static int Between(List<int> limits) => Dice.Range(limits[0], limits[1] + 1);

    static TreasureCaveRewardData? Draw(List<TreasureCaveRewardData> rows) =>
        rows.Get(Weights.Draw(rows.Select(row => row.rate)));
}
