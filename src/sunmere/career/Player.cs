using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// A player who is given nothing. He reads what comes up, follows the story and its missions, and goes through his habits again and again;
/// when none of them finds anything to do, he waits. He reads the game's state to decide, but acts only through pointer and keys.
/// </summary>
static class Player
{
    /// <summary>The steps of a frame while he acts, and how many such frames are one while he waits.</summary>
    const float Acting = 10, Waiting = 3;
    const float Idling = 8;
    static readonly string[] Questions = ["message", "message_system", "message_currency_system", "deco_purchase", "town_buy_product"];
    /// <summary>What somebody has brought back stands open until it is taken.</summary>
    static readonly string[] Boxes = ["reward_0", "reward_1", "reward_2", "reward_3"];
    static readonly int[] Hours = [10, 15, 20];

    /// <summary>What takes long is done in the day's first sitting.</summary>
    public static bool IsMorning => Time.UtcNow.Hour < Hours[1];

    /// <summary>A habit does one round of its kind of work, and tells whether there was any.</summary>
    static readonly (string Source, Func<bool> Do)[] Habits =
    [
        ("missions", Pursuing.CollectReward),
        ("missions", Pursuing.ReadNews),
        ("missions", Pursuing.FollowReminder),
        ("finds", Collecting.FinishedWork),
        ("fees", Collecting.Fees),
        ("staff", Employing.Earnings),
        // Planes and ships before the guests: they bring what the town is built of.
        ("trips", Travelling.Flights),
        ("trips", Travelling.Cruise),
        ("trips", Travelling.Vips),
        ("orders", Serving.Guests),
        ("orders", Serving.Islanders),
        ("production", Producing.Fruit),
        ("production", Producing.Harvest),
        ("production", Producing.Workshops),
        ("building", Constructing.WhatIsWanted),
        ("building", Expanding.Town),
        ("building", Constructing.Workshop),
        ("building", Constructing.Services),
        ("building", Constructing.Style),
        ("staff", Employing.Hire),
        ("trips", Travelling.Fishing),
        ("stall", Trading.Stall),
        ("games", Venturing.Mine),
        ("alchemy", Venturing.Alchemy),
        ("rounds", Rounds.Next),
        ("help", Visiting.Friend),
        ("ventures", Venturing.ForTheMission),
        ("curiosity", Exploring.SomethingNew),
        ("missions", Crossing.ByGo),
        ("missions", Crossing.ToTheOtherTown),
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
        Journey.Hurry(Acting, () => Play(() => Time.UtcNow > until));
    }

    static string List(IEnumerable<Item> goods) =>
        string.Join(", ", goods.Where(good => good.count > 0).Select(good => $"{good.count} {GameDatabaseSearch.Item(good.id)?.name}"));

    /// <summary>With <c>--trace</c>.</summary>
    public static void Tell(string what)
    {
        if (Journey.Arguments.Has("trace")) Console.WriteLine($"{Time.UtcNow:HH:mm:ss} {what}");
    }

    static string Stand =>
        $"{UserHelper.GetRank()}, {AssetHelper.GetCount(KZMType.Gold):N0} gold, at \"{Pursuing.Goal?.title ?? "no mission"}\"";

    static string Wishes => $"waits: the guests want {List(Serving.Wanted)}; the boxes want {List(Travelling.Wanted)}; "
        + $"the mission wants {List(Venturing.Wanted)}; the barn has {List(USER.User.me.barn.data.Select(good => new Item(good.id, good.count)))}";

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
        bool idle = false;
        while (!enough())
        {
            bool busy = false;
            foreach (var (source, habit) in Habits)
            {
                // Nobody has asked for what comes up by itself.
                Ledger.Source = "gifts";
                Settle();
                Ledger.Source = source;
                if (!habit()) continue;
                Ledger.Acted();
                Tell($"{source}: level {Stand}");
                busy = true;
            }
            if (busy)
            {
                idle = false;
                continue;
            }
            if (!idle) Tell(Wishes);
            idle = true;
            Journey.Hurry(Time.Stride * Waiting, () => Journey.Seconds(Idling));
        }
        Settle();
    }

    /// <summary>Reads whatever has come up, and closes it. What asks something, he declines.</summary>
    public static void Settle()
    {
        const int MostTries = 40;
        var (popups, pages) = (UIPopupRoot.Instance, UIPageManager.Instance);
        for (int tries = 0; StorySteps.Leads || popups.IsOpen() || pages.Current != 0; tries++)
        {
            if (tries == MostTries) throw new Refusal($"the screen does not come free of {popups.GetOpenList()?.Name ?? $"page {pages.Current}"}");
            Journey.Hurry(1, StorySteps.ToItsEnd);
            Tell($"meets {popups.GetOpenList()?.Name} on page {pages.Current}");
            if (Try.Reaches($"{Pursuing.Board}/img_reward_btn"))
            {
                Ledger.Source = "missions";
                Try.Tap($"{Pursuing.Board}/img_reward_btn");
            }
            else if (Try.Reaches("postcard")) Try.Tap("btn_skip");
            // With a full barn they stay where they are, and he closes the window over them.
            else if (tries < MostTries / 2 && Boxes.Where(Try.Reaches).ToList() is [_, ..] boxes) Try.Tap(boxes[tries % boxes.Count]);
            // What Escape does not close has to be answered, or played to its end.
            else if (tries > MostTries / 2 && tries % 2 == 1 && NextButton(tries) is { } button) Hand.Tap(button);
            else if (tries % 3 == 2 && popups.GetOpenList() is { } top && !Questions.Contains(top.Name)) StorySteps.Obey(pictured: false);
            else if (popups.IsOpen() || pages.Current > 0) Hand.Strike(Key.Escape);
            // The buttons hide when nothing has moved for long.
            else Hand.Move(Screen.Size / 2 + new System.Numerics.Vector2(tries % 2 * 9, 0));
            Journey.Seconds(.7);
        }
    }

    /// <summary>Of the buttons on the screen one after the other.</summary>
    static System.Numerics.Vector2? NextButton(int turn) => Sight.WithinReach.Where(widget => widget.Name.StartsWith("btn_")).ToList() is [_, ..] buttons
        && buttons[turn / 2 % buttons.Count] is var next ? next.Canvas!.MiddleOf(next) : null;
}
