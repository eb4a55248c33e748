using System.Text.Json;
using Engine;
using R3;

namespace Sunmere;

/// <summary>What the player has earned, by its source, when he has reached each level, and how long he has had nothing to do.</summary>
sealed class Ledger
{
    const string Name = "career.json";

    static DateTime _acted;

    public int Sittings { get; set; }
    public SortedDictionary<int, double> DayOfLevel { get; set; } = [];
    /// <summary>The day on which the second island has opened; 0 before.</summary>
    public double DayOfSecondIsland { get; set; }
    public Dictionary<string, int> Income { get; set; } = [];
    public double LongestIdle { get; set; }
    /// <summary>The popups that he has had before him.</summary>
    public SortedSet<string> Screens { get; set; } = [];
    /// <summary>What he has tapped only to see what it is.</summary>
    public HashSet<string> Tried { get; set; } = [];
    /// <summary>Where the last sitting has ended.</summary>
    public string Stand { get; set; } = "";

    public static Ledger Open { get; private set; } = new();

    /// <summary>What the player is at: the gold that comes now is entered under it.</summary>
    public static string Source { get; set; } = "missions";

    /// <summary>Days since the career began, and the first is day 1.</summary>
    public static double Day => 1 + (Time.UtcNow - Journey.Beginning).TotalDays;

    public static Ledger In(string folder) =>
        File.Exists(Path.Combine(folder, Name)) ? JsonSerializer.Deserialize<Ledger>(File.ReadAllText(Path.Combine(folder, Name)))! : new();

    public static void Begin()
    {
        Open = In(Storage.Root);
        _acted = Time.UtcNow;
        GameEvent.Receive(GameEvent.BEHAVIOUR.GOLD_OBTAIN).Subscribe(gain => Open.Enter(Source, gain.count));
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(rise => Open.Reach(rise.id));
    }

    void Reach(int level)
    {
        DayOfLevel[level] = Day;
        Enter("levels", UserHelper.GetRankRewards(level).Where(reward => reward.id.IsCurrency(KZMType.Gold)).Sum(reward => reward.count));
    }

    void Enter(string source, int gold) => Income[source] = Income.GetValueOrDefault(source) + gold;

    public static void Look()
    {
        if (UIPopupRoot.Instance.GetOpenList() is { } popup) Open.Screens.Add(popup.Name);
    }

    public static void Acted()
    {
        Open.LongestIdle = Math.Max(Open.LongestIdle, (Time.UtcNow - _acted).TotalSeconds);
        _acted = Time.UtcNow;
    }

    public void Close(string stand)
    {
        Acted();
        Sittings++;
        if (DayOfSecondIsland == 0 && TOWN.Shelf.IsSecondMapOpen) DayOfSecondIsland = Day;
        Stand = stand;
        File.WriteAllText(Path.Combine(Storage.Root, Name), JsonSerializer.Serialize(this));
    }
}
