using AzureClient;
using Engine;
using GRADE = StarChallengeData.GRADE;

/// <summary>A town's or a clan's place in a ranking.</summary>
public abstract record RankedPlace(string id, string name, int rank, long score)
{
    public abstract bool IsMine { get; }
}

/// <summary>A town's place in a ranking by stars.</summary>
public sealed record RankedTown(string id, string name, int rank, long score, int level = 0)
    : RankedPlace(id, name, rank, score)
{
    public override bool IsMine => id == GameSparksHelpers.GetPlayerID();

    public static RankedTown Read(AZData? record) => record == null ? new("", "", 0, 0) : new(
        record.GetString("playerId") ?? record.GetString("id") ?? "", record.GetString("name") ?? "",
        record.GetIntOrDefault("rank"), record.GetLongOrDefault("score"), record.GetIntOrDefault("userRank"));

    public static List<RankedTown> ReadAll(AZData? record, string key) =>
        record?.GetGSDataList(key)?.ConvertAll(Read) ?? [];
}

/// <summary>How a week or a month has ended for the player.</summary>
/// <param name="period">Names it to the back end.</param>
public record PeriodResult(int tier, long period, IReadOnlyList<RankedPlace> rankers, RankedPlace mine)
{
    public static PeriodResult? Read(AZData? record) => record == null ? null : new(
        record.GetIntOrDefault("tier"), record.GetLongOrDefault("period"),
        RankedTown.ReadAll(record, "rankers"), RankedTown.Read(record.GetGSData("mine")));
}

/// <summary>A week's end has led from one tier to another, or to the same again.</summary>
public abstract record TierChange(int from, int tier)
{
    /// <summary>1 for up, -1 for down.</summary>
    public int Direction => Math.Sign(tier - from);
}

/// <summary>The tiers of one league, from the lowest up.</summary>
public sealed class LeagueTable(Func<IEnumerable<StarChallengeData>> rows)
{
    public IEnumerable<StarChallengeData> Tiers => rows();
    public int Lowest => Tiers.First().id;
    public int Top => Tiers.Last().id;

    /// <summary>A tier that the table does not know counts as the lowest.</summary>
    public StarChallengeData Of(int tier) => Tiers.FirstOrDefault(row => row.id == tier) ?? Tiers.First();
}

/// <summary>The leagues of the towns and of the clans, and the rewards of the month.</summary>
public static class Leagues
{
    public const int LowestTier = LeagueRules.LowestTier;

    const int MonthlyRow = 0;

    public static readonly LeagueTable Towns =
        new(() => GameDatabase.Instance.star_challenges.Where(row => row.id >= LowestTier));
    public static readonly LeagueTable Clans = new(() => GameDatabase.Instance.club_challenges);

    public static StarChallengeData Monthly =>
        GameDatabase.Instance.star_challenges.Find(row => row.id == MonthlyRow)!;

    public static GRADE? GradeOf(StarChallengeData row, int rank) =>
        row.grades.Find(grade => grade.start <= rank && rank <= grade.end);

    /// <summary>A title of the table is the id of a text, or the text itself.</summary>
    public static string Text(string title) =>
        int.TryParse(title, out int id) ? GameDatabase.Instance.language.GetValueOrDefault(id, title) : title;
}

/// <summary>What the services of the score board share.</summary>
public abstract class ScoreService : SocialService
{
    /// <summary>Seconds until a period that the back end has not ended yet is asked for again.</summary>
    protected const int RetryAfter = 60;

    protected static long Now => SyncTimeControl.Instance.EpochSeconds;

    protected static long Seconds(AZData record, string key) => record.GetLongOrDefault(key) / 1000;

    /// <summary>
    /// With a callback a screen waits for it: that is blocked, and told of a failure. Without one nobody is troubled.
    /// </summary>
    protected void Load(LogEventRequest request, Action? callback, Action<AZData> read, Action? failed = null)
    {
        if (!NetworkHelper.Available()) failed?.Invoke();
        else Fetch(request, reply =>
        {
            read(reply);
            IsLoadComplete = true;
            callback?.Invoke();
        }, callback == null ? null : AfterASecond, callback == null ? null : reply =>
        {
            Apologise(reply);
            failed?.Invoke();
        });
    }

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

/// <summary>One that holds a week, a month or a season, and asks for the next when that is over.</summary>
public abstract class PeriodService : ScoreService
{
    /// <summary>The end of the period in epoch seconds, once it is known.</summary>
    [Runtime] public long finishTime;

    /// <summary>What is held counts as young until then.</summary>
    protected long wait_time;
    long finish_wait_time;

    protected virtual bool IsOver => finishTime > 0 && Now >= finishTime;

    public override void Init()
    {
        base.Init();
        finish_wait_time = 0;
    }

    /// <summary>The next load goes to the back end, however young the last is.</summary>
    public void Expire() => wait_time = 0;

    protected override void Update()
    {
        if (!TOWN.SceneTown.done || !IsOver || Now < finish_wait_time) return;
        finish_wait_time = Now + RetryAfter;
        Load();
    }
}
