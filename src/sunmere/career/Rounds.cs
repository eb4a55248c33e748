using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// What the island offers for the asking. Once a sitting the player looks in wherever that is open to him, and takes what is there: a new offer is
/// one more line here.
/// </summary>
static class Rounds
{
    const int LetterBeach = 50044;
    const int MostAtOnce = 9, TipsToSpare = 20, GoldToSpare = 20_000;
    const double Arrival = 1.5, Glance = .4, ShortestShow = 3.5, LongestShow = 12;

    /// <param name="Way">A button of the HUD, or the number of a building.</param>
    /// <param name="Taps">What he taps there, if it can be reached; with a * as often as it can. After ... something is on show first.</param>
    /// <param name="If">Whether it is worth the way.</param>
    sealed record Round(string Source, object Way, string[] Taps, Func<bool>? If = null);

    static readonly Round[] All =
    [
        new("gifts", "btn_mail", ["town_mails/btn_all"]),
        new("gifts", "btn_play_time", ["town_play_time_reward/img_button*"]),
        new("gifts", LetterBeach, ["town_gift_heart/btn_collect"]),
        new("goals", "btn_missions",
            ["page_daily/img_obtain*", "btn_obtain", "btn_collect", "tab_1", "page_weekly/img_obtain*", "btn_obtain", "btn_collect"]),
        new("achievements", "btn_missions", ["tab_2", "btn_all"], () => USER.User.me.achievement.data.Exists(Achievement.CanCollect)),
        new("bingo", BuildingIds.Bingo, ["blocks/img_reward*", "town_attendence_mission/img_reward", "btn_collect"]),
        new("games", BuildingIds.PrizeWheel, ["btn_reward", "btn_ads...", "btn_spin"]),
        // Nails and planks for tips.
        new("games", BuildingIds.FruitMachine, ["tab_1", "1/btn_buy*", "tab_2", "btn_prize", "btn_prize"], () => Has(KZMType.Clover, TipsToSpare)),
        new("games", BuildingIds.Waterfall, ["box_0/green...", "btn_start...", "card_2...", "btn_stop"], HasFreeBox),
        new("games", BuildingIds.TreasureCave, ["1/btn_green_1...", "reward_0...", "reward_1...", "close_zone"], () => Has(KZMType.Gold, GoldToSpare)),
        new("games", BuildingIds.Mine, ["btn_storage", "btn_sell"]),
        new("alchemy", BuildingIds.AlchemyShop, ["btn_buy", "btn_ok"]),
        new("building", "Upgrades", ["tab_1", "btn_options", "btn_plus", "btn_raise", "btn_ok"], () => !Constructing.NeedsMaterials),
        new("help", BuildingIds.HeartMailbox, ["wdg_button_enable*", "btn_receive"]),
        new("help", "Friend", ["tab_2", "img_accept*", "tab_1", "btn_ask", "btn_ask", "tab_0", "img_send_friendship2*"]),
        new("help", "btn_chat", ["btn_accept", "btn_close"]),
    ];

    static int _made;

    public static bool Next()
    {
        while (_made < All.Length)
        {
            var round = All[_made++];
            if (round.If?.Invoke() == false || !Go(round.Way)) continue;
            Ledger.Source = round.Source;
            Take(round.Taps);
            return true;
        }
        return false;
    }

    static void Take(string[] taps)
    {
        bool watches = false;
        foreach (string tap in taps)
        {
            int most = tap.EndsWith('*') ? MostAtOnce : 1;
            bool tapped = false;
            // A postcard counts frames.
            Journey.Hurry(watches ? 1 : Time.Stride, () =>
            {
                while (most-- > 0 && Try.Tap(tap.TrimEnd('*', '.'), watches ? LongestShow : Glance)) tapped = true;
            });
            watches = tapped && tap.EndsWith("...");
            if (watches) Journey.Seconds(ShortestShow);
        }
    }

    static bool Go(object way)
    {
        if (way is string button) return Try.Reaches(button) && Try.Tap(button);
        if (SceneTown.Instance.FindBuilding((int)way) is not { } building || building.data!.level > UserHelper.GetRank() || !Try.Tap(building)) return false;
        // The wheel's postcard has to be fetched first.
        Journey.Seconds(Arrival);
        return true;
    }

    static bool Has(KZMType currency, int count) => AssetHelper.GetCount(currency) >= count;
    static bool HasFreeBox() => SceneTown.Instance.FindBuildingWork<BuildingWorkRandomBox>(BuildingIds.Waterfall) is { } boxes && boxes.IsFree(0);
}
