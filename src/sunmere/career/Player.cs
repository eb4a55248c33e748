using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// A player who is given nothing. He reads what comes up, follows the story and its missions, and goes through his habits again and again;
/// when none of them finds anything to do, he waits. He reads the game's state to decide, but acts only through pointer and keys.
/// </summary>
static class Player
{
    const float Idling = 4;
    static readonly int[] Hours = [10, 15, 20];

    /// <summary>A habit does one round of its kind of work, and tells whether there was any.</summary>
    static readonly (string Source, Func<bool> Do)[] Habits =
    [
        ("missions", Pursuing.Missions),
        ("finds", Collecting.FinishedWork),
        ("fees", Collecting.Fees),
        ("orders", Serving.Guests),
        ("production", Producing.Harvest),
        ("production", Producing.Workshops),
        ("building", Constructing.WhatIsWanted),
        ("building", Expanding.Town),
    ];

    [Step("play to level _ within _")]
    static void ToLevel(int level, TimeSpan limit)
    {
        var until = Time.UtcNow + limit;
        Play(() => UserHelper.GetRank() >= level || Time.UtcNow > until);
        if (UserHelper.GetRank() < level) throw new Refusal($"level {UserHelper.GetRank()}, at \"{Pursuing.Goal?.title}\"");
    }

    [Step("play for _")]
    public static void For(TimeSpan time)
    {
        var until = Time.UtcNow + time;
        Play(() => Time.UtcNow > until);
    }

    static string Stand => $"{UserHelper.GetRank()}, {AssetHelper.GetCount((int)KZMType.Gold):N0} gold, at \"{Pursuing.Goal?.title}\"";

    /// <summary>The island is left alone until the next of the day's hours for it.</summary>
    [Step("leave until the next sitting")]
    static void Leave()
    {
        var now = Time.UtcNow;
        var next = Enumerable.Range(0, 2).SelectMany(day => Hours.Select(hour => now.Date.AddDays(day).AddHours(hour))).First(time => time > now);
        Ledger.Open.Close(Stand);
        MishapSteps.LetTimePass(next - now);
    }

    static void Play(Func<bool> enough)
    {
        Ledger.Begin();
        while (!enough())
        {
            bool busy = false;
            foreach (var (source, habit) in Habits)
            {
                Ledger.Source = "missions";
                Settle();
                Ledger.Source = source;
                if (!habit()) continue;
                Ledger.Acted();
                if (Journey.Arguments.Has("trace")) Console.WriteLine($"{Time.UtcNow:HH:mm:ss} {source}: level {Stand}");
                busy = true;
            }
            if (!busy) Journey.Idle(Idling);
        }
        Settle();
    }

    /// <summary>Reads whatever has come up, and closes it.</summary>
    public static void Settle()
    {
        const int MostTries = 40;
        for (int tries = 0; StorySteps.Leads || UIPopupRoot.Instance.IsOpen() || UIPageManager.Instance.Current != 0; tries++)
        {
            if (tries == MostTries) throw new Refusal($"the screen does not come free: {string.Join(' ', UIPopupRoot.Instance.items.Where(one => one.Active).Select(one => one.Name))} on page {UIPageManager.Instance.Current}, {StorySteps.Leads} {BackKey.Locks.Count(l => l())}");
            StorySteps.ToItsEnd();
            bool answered = Try.Reaches($"{Pursuing.Board}/img_reward_btn")
                ? Try.Tap($"{Pursuing.Board}/img_reward_btn") : StorySteps.Obey(pictured: false);
            if (!answered && !StorySteps.Leads) Hand.Strike(Key.Escape);
            Journey.Seconds(.7);
        }
    }
}
