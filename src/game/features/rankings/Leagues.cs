using AzureClient;
using GRADE = StarChallengeData.GRADE;

/// <summary>A town's place in a ranking by stars.</summary>
public sealed record RankedTown(string id, string name, int rank, long score, int level = 0)
{
    public bool IsMine => id == GameSparksHelpers.GetPlayerID();

    public static RankedTown Read(AZData? record) => record == null ? new("", "", 0, 0) : new(
        record.GetString("playerId") ?? record.GetString("id") ?? "", record.GetString("name") ?? "",
        record.GetIntOrDefault("rank"), record.GetLongOrDefault("score"), record.GetIntOrDefault("userRank"));

    public static List<RankedTown> ReadAll(AZData? record, string key) => record?.GetGSDataList(key)?.ConvertAll(Read) ?? [];
}

/// <summary>How a week or a month has ended for the player.</summary>
/// <param name="period">Names it to the back end.</param>
public sealed record PeriodResult(int tier, long period, List<RankedTown> rankers, RankedTown mine)
{
    public static PeriodResult? Read(AZData? record) => record == null ? null : new(
        record.GetIntOrDefault("tier"), record.GetLongOrDefault("period"),
        RankedTown.ReadAll(record, "rankers"), RankedTown.Read(record.GetGSData("mine")));
}

/// <summary>The table of the league's tiers, which also holds the rewards of the month.</summary>
public static class Leagues
{
    public const int LowestTier = 100;

    const int MonthlyRow = 0;

    static List<StarChallengeData> Rows => GameDatabase.Instance.star_challenges;

    public static IEnumerable<StarChallengeData> Tiers => Rows.Where(row => row.id >= LowestTier);
    public static int TopTier => Tiers.Max(row => row.id);
    public static StarChallengeData Monthly => Rows.Find(row => row.id == MonthlyRow)!;

    /// <summary>A tier that the table does not know counts as the lowest.</summary>
    public static StarChallengeData Of(int tier) => Tiers.FirstOrDefault(row => row.id == tier) ?? Tiers.First();

    public static GRADE? GradeOf(StarChallengeData row, int rank) =>
        row.grades.Find(grade => grade.start <= rank && rank <= grade.end);

    /// <summary>A title of the table is the id of a text, or the text itself.</summary>
    public static string Text(string title) =>
        int.TryParse(title, out int id) ? GameDatabase.Instance.language.GetValueOrDefault(id, title) : title;
}

/// <summary>What the services of the score board share.</summary>
public abstract class ScoreService : SocialService
{
    /// <summary>A period whose end the back end has not moved on yet is asked for again after so many seconds.</summary>
    protected const int RetryAfter = 60;

    protected static long Now => SyncTimeControl.Instance.EpochSeconds;

    protected static long Seconds(AZData record, string key) => record.GetLongOrDefault(key) / 1000;

    /// <summary>
    /// With a callback a screen waits for it: that is blocked, and told of a failure. Without one nobody is troubled.
    /// </summary>
    protected void Load(LogEventRequest request, Action? callback, Action<AZData> read) => Fetch(request, reply =>
    {
        read(reply);
        IsLoadComplete = true;
        callback?.Invoke();
    }, callback == null ? null : AfterASecond, callback == null ? null : Apologise);

    /// <param name="grant">Books the reward, which is then receipted.</param>
    protected void Claim(string ranking, PeriodResult result, Action grant)
    {
        var request = GameSparksHelpers.Request("LIKE_RANKING_REMOVE_REWARD").SetEventAttribute("sendReward", 0)
            .SetEventAttribute("ranking", ranking).SetEventAttribute("period", result.period);
        Ask(request, _ =>
        {
            grant();
            Services.save.Receipt([$"{ranking} {result.period}"]);
        }, AfterASecond);
    }
}
