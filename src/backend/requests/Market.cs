namespace Backend;

/// <summary>The players' stalls. Nothing can be put on one yet.</summary>
static class Market
{
    const int Slots = 8, OpenSlots = 4;

    /// <summary>Without prices from here, the game takes those of its tables.</summary>
    [Event("MARKET_EVENTS", "LOAD_MARKET_DATA")]
    static object Prices(Call call) => new { list = new { } };

    [Event("MARKET_EVENTS", "LOAD_Market")]
    static object Load(Call call, string _auth_token)
    {
        Refused.Unless(_auth_token == call.Me, Refused.Unknown);
        var (owner, content) = (Records.ProfileOf(call, call.Me), call.Server.Content);
        return new
        {
            return_code = 0,
            Market = Stall(owner, OpenSlots, Slots),
            Market_Private = Stall(owner, content.Setting("private_capacity_start"), content.Setting("private_capacity_total")),
        };
    }

    // The game wants every slot that a stall can ever have, also the closed ones.
    static object Stall(Records.Profile owner, int capacity, int slots) => new
    {
        owner.name,
        userRank = owner.rank,
        PlayerId = owner.player_id,
        capacity,
        owner.photo,
        photo_url = "",
        items = Enumerable.Repeat(
            new { id = 0, count = 0, cost = 0, time = 0, buy = "", buyer_name = "", icon = 0, photo_url = "", publish = 0 }, slots),
    };
}
