using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Once a day the player goes to see a friend: first who needs help, else whose gift is still there.</summary>
static class Visiting
{
    const int BoxesToFill = 3;
    const double Arrival = 1.5, LongestWait = 2, Glance = .2;

    static bool _gone;

    public static bool Friend()
    {
        if (_gone || !Player.IsMorning) return false;
        _gone = true;
        if (!Try.Tap("Friend") || !(Sets("tab_3") || Sets("tab_0"))) return false;
        Arrive();
        Ledger.Look();
        if (Try.Tap("btn_gift")) Try.Tap("take_item", patience: 3);
        if (Try.Tap("btn_score") && Try.Tap("town_like/star_1")) Try.Tap("town_like/btn_ok");
        if (Try.Tap("btn_airport")) Help();
        GoHome();
        return true;

        // To whoever comes first on that tab.
        static bool Sets(string tab) => Try.Tap($"town_friends/{tab}") && Try.Tap("town_friends/btn_visit") && HasLeft();
    }

    /// <summary>To whom a mission sends him.</summary>
    public static bool ByGo(int mission)
    {
        if (!Try.Tap($"wdg_missions/{mission}") || !Try.Tap($"{Pursuing.Board}/img_shortcuts") || !HasLeft()) return false;
        Arrive();
        GoHome();
        return true;
    }

    static bool HasLeft()
    {
        for (double waited = 0; SceneTown.done && waited < LongestWait; waited += Glance) Journey.Seconds(Glance);
        return !SceneTown.done;
    }

    static void Arrive()
    {
        TownSteps.WaitForTown();
        // On a first visit the host has something to say.
        Journey.Hurry(1, StorySteps.ToItsEnd);
        Journey.Seconds(Arrival);
    }

    /// <summary>Fills what the friend's plane lacks, of what the player has to spare.</summary>
    static void Help()
    {
        for (int box = 0; box < BoxesToFill; box++)
            if (Try.Tap($"box_{box}/recipe", patience: .5)) Try.Tap("menu/img_fill", patience: .5);
    }

    static void GoHome()
    {
        const int MostTries = 20;
        for (int tries = 0; !SceneTown.owner; tries++)
        {
            if (tries == MostTries) throw new Refusal("no way leads home from a visit");
            Journey.Hurry(1, StorySteps.ToItsEnd);
            Hand.Strike(Key.Escape);
            if (HasLeft()) Arrive();
        }
    }
}
