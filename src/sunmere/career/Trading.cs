using TOWN;

namespace Sunmere;

/// <summary>What the barn has too much of goes onto the stall, and its gold is fetched.</summary>
static class Trading
{
    const int Plenty = 9, Spare = 3, MostInSlot = 10;

    static int Offer
    {
        get
        {
            var lack = Producing.Lacking();
            int least = IsAsked || !Producing.BarnHasRoom ? 1 : Producing.IsBarnTight ? Spare : Plenty;
            return USER.User.me.barn.data.Where(good => GameDatabaseSearch.Recipe(good.id) != null && good.count >= least)
                .Where(good => IsAsked || (lack.TryGetValue(good.id, out int count) ? -count : good.count) >= Math.Min(good.count, MostInSlot))
                .MaxBy(good => good.count)?.id ?? 0;
        }
    }

    static bool IsAsked => Pursuing.Asks(GameEvent.BEHAVIOUR.NEWSTAND_REGISTER);

    public static bool Stall()
    {
        if (SceneTown.Instance.FindBuilding(BuildingIds.HarbourStall) is not { goWork: BuildingWorkNewsStand } stall) return false;
        bool sold = Collecting.Bubbles.Exists(bubble => bubble.Name == "sell_market" && bubble.Object.ActiveInTree);
        var slots = GameSparksContents.Instance.market.Me?.list ?? [];
        bool room = Offer > 0 && (IsAsked || slots.Exists(slot => slot.id == 0));
        if (!sold && !room || !Try.Tap(stall)) return false;
        Try.Tap("town_market2/tab_0");
        bool traded = sold && Try.Tap("Sell/btn_get_all");
        while (Offer is > 0 and var good && Try.Tap("Sell/btn_empty") && Try.TapInList($"Sell_register/{good}") && Try.Tap("Sell_register/btn_register"))
        {
            traded = true;
            Journey.Seconds(.5);
        }
        return traded;
    }
}
