using System.Text.Json;
using Engine;
using R3;
using Book = System.Collections.Generic.Dictionary<int, System.Collections.Generic.Dictionary<string, int>>;

namespace Sunmere;

/// <summary>What the player has earned, by his level and its source, when he has reached each level, and how long he has had nothing to do.</summary>
sealed class Ledger
{
    const string Name = "career.json";

    /// <summary>What the resort itself earns: the guests pay for their stay and for what they order.</summary>
    public static readonly string[] Resort = ["fees", "orders"];

    static DateTime _acted;

    public int Sittings { get; set; }
    public SortedDictionary<int, double> DayOfLevel { get; set; } = [];
    /// <summary>The day on which the second island has opened; 0 before.</summary>
    public double DayOfSecondIsland { get; set; }
    /// <summary>By level and source.</summary>
    public Book Gold { get; set; } = [];
    public Book Cash { get; set; } = [];
    public double LongestIdle { get; set; }
    /// <summary>The popups that he has had before him.</summary>
    public SortedSet<string> Screens { get; set; } = [];
    /// <summary>What he has tapped only to see what it is.</summary>
    public HashSet<string> Tried { get; set; } = [];
    /// <summary>When the last sitting has ended, and where he stood.</summary>
    public double LastDay { get; set; }
    public string Stand { get; set; } = "";

    public static Ledger Open { get; private set; } = new();

    /// <summary>What the player is at: what he earns now is entered under it.</summary>
    public static string Source { get; set; } = "missions";

    /// <summary>Days since the career began, and the first is day 1.</summary>
    public static double Day => 1 + (Time.UtcNow - Journey.Beginning).TotalDays;

    public static Ledger In(string folder) =>
        File.Exists(Path.Combine(folder, Name)) ? JsonSerializer.Deserialize<Ledger>(File.ReadAllText(Path.Combine(folder, Name)))! : new();

    public static void Begin()
    {
        Open = In(Storage.Root);
        _acted = Time.UtcNow;
        GameEvent.Receive(GameEvent.BEHAVIOUR.GOLD_OBTAIN).Subscribe(gain => Enter(Open.Gold, Source, gain.count));
        GameEvent.Receive(GameEvent.BEHAVIOUR.CASH_OBTAIN).Subscribe(gain => Enter(Open.Cash, Source, gain.count));
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(rise => Open.Reach(rise.id));
    }

    void Reach(int level)
    {
        DayOfLevel[level] = Day;
        foreach (var reward in UserHelper.GetRankRewards(level))
        {
            if (reward.id.IsCurrency(KZMType.Gold)) Enter(Gold, "levels", reward.count);
            if (reward.id.IsCurrency(KZMType.BlueStone)) Enter(Cash, "levels", reward.count);
        }
    }

    static void Enter(Book book, string source, int count)
    {
        int level = UserHelper.GetRank();
        if (!book.TryGetValue(level, out var page)) book[level] = page = [];
        page[source] = page.GetValueOrDefault(source) + count;
    }

    /// <summary>What each source has brought a day while the player had one of these levels; nothing if that was less than a day.</summary>
    public Dictionary<string, double> Daily(Book book, int from, int until)
    {
        if (!DayOfLevel.TryGetValue(from, out double began)) return [];
        double days = (DayOfLevel.TryGetValue(until + 1, out double next) ? next : LastDay) - began;
        if (days < 1) return [];
        return book.Where(page => page.Key >= from && page.Key <= until).SelectMany(page => page.Value).GroupBy(entry => entry.Key)
            .ToDictionary(entries => entries.Key, entries => entries.Sum(entry => entry.Value) / days);
    }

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
        LastDay = Day;
        Stand = stand;
        File.WriteAllText(Path.Combine(Storage.Root, Name), JsonSerializer.Serialize(this));
    }
}
