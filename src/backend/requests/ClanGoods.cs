using Common;

namespace Backend;

/// <summary>Goods that a member asks his clan for, and that the others give one by one.</summary>
static class ClanGoods
{
    /// <summary>Of the caller: when he last asked, and how often he has given.</summary>
    const string Kind = "clan goods";
    const int MostHeartsAtOnce = 10;
    const long QuickestGift = 10 * Calendar.Minute, SlowestGift = 30 * Calendar.Minute;

    [Migration("clan goods", 1)]
    const string Tables = """
        -- The id is the time, which the players' games know a wish by.
        CREATE TABLE wish (id INTEGER PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            clan TEXT NOT NULL, entry TEXT NOT NULL, item INTEGER, total INTEGER, got INTEGER NOT NULL DEFAULT 0);
        CREATE INDEX wish_player ON wish (player);
        -- A gift stays when its giver deletes his account.
        CREATE TABLE gift (id INTEGER PRIMARY KEY AUTOINCREMENT, wish INTEGER NOT NULL REFERENCES wish ON DELETE CASCADE,
            giver TEXT REFERENCES player ON DELETE SET NULL, time INTEGER);
        CREATE INDEX gift_wish ON gift (wish);
        CREATE INDEX gift_giver ON gift (giver);
        """;

    /// <summary>As the game lists them.</summary>
    public sealed record Wish(long ts, int id, int total, int assist, int get);

    [Table("ID")]
    public sealed class Good
    {
        [Column("ID")] public int id = 0;
        [Column("Rank")] public int rank = 0;
        [Column("View")] public bool view = false;
        [Column("ClubRequest")] public int count = 0;
        [Column("ClubActivity")] public int activity = 0;
    }

    static List<Good> Goods(Call call) => call.Server.Content.Table<Good>("recipes");

    /// <summary>What neighbours may ask the caller for: goods of his level, and fish only once his port has sent a boat out.</summary>
    public static List<Good> Attainable(Call call)
    {
        const int Category = 1000, Fish = 35;
        int level = Records.ProfileOf(call, call.Me).rank;
        bool fishes = Helps.PortsOf(call, call.Me, "botas").Count > 0;
        return Goods(call).FindAll(good => good.view && good.rank <= level && (fishes || good.id / Category != Fish));
    }

    /// <summary>Those of which something is still to come or to be fetched.</summary>
    public static List<Wish> WishesOf(Call call, string player) => call.Store.All("""
        SELECT id, item, total, (SELECT count(*) FROM gift WHERE wish = wish.id), got FROM wish
        WHERE player = ?1 ORDER BY id
        """, row => new Wish(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), row.GetInt32(3), row.GetInt32(4)), player);

    /// <summary>When the caller last asked; 0 for never.</summary>
    public static long LastRequestOf(Call call) => (long?)call.Doc(Kind)?["asked"] ?? 0;

    static bool MayAsk(Call call) =>
        call.Now >= LastRequestOf(call) + call.Server.Content.Setting("recipe_request_cooltime") * Calendar.Minute;

    /// <summary>The caller's own requests: {ts, id, get, assist, total}.</summary>
    public static IEnumerable<object> RequestsOf(Call call) => WishesOf(call, call.Me);

    /// <summary>How often he has given since his last reward.</summary>
    public static int AssistCountOf(Call call) => (int?)call.Doc(Kind)?["given"] is { } given ? given % Cycle(call) : 0;

    [Event("CLAN_ASSIST_GOODS_EVENTS", "CLAN_REQUEST_GOODS")]
    static object Ask(Call call, int id)
    {
        string clan = Clans.Require(call).Clan;
        Refused.Unless(MayAsk(call), Refused.Denied);
        var good = Goods(call).Find(good => good.id == id && good.view && good.count > 0);
        Refused.Unless(good != null);

        // What nobody finished, and whose gifts have been fetched, is over.
        call.Store.Run("DELETE FROM wish WHERE player = ?1 AND id < ?2 AND got = (SELECT count(*) FROM gift WHERE wish = wish.id)",
            call.Me, call.Now - Calendar.Day);
        long ts = Math.Max(call.Now, call.Store.Number("SELECT ifnull(max(id), 0) + 1 FROM wish"));
        string entry = ClanChat.AskForGoods(call, clan,
            new() { ["id"] = id, ["count"] = 0, ["total"] = good!.count, ["ts"] = ts });
        call.Store.Run("INSERT INTO wish VALUES (?1, ?2, ?3, ?4, ?5, ?6, 0)", ts, call.Me, clan, entry, id, good.count);
        call.Change(Kind, mine => mine["asked"] = call.Now);
        return new { REQUEST_GOODS = call.Now };
    }

    /// <summary>Gives one. The giver's game parts with it only when the "result_code" is 1.</summary>
    /// <param name="id">The "ts" of the wish.</param>
    /// <param name="point">The hearts that the game gives for a full cycle.</param>
    [Event("CLAN_ASSIST_GOODS_EVENTS", "CLAN_ASSIST_GOODS")]
    static object Give(Call call, string target_id, long id, int point = 1)
    {
        Refused.Unless(Clans.MatesOf(call, call.Me).Contains(target_id), Refused.Denied);
        var wish = WishesOf(call, target_id).Find(wish => wish.ts == id);
        var (clan, key) = call.Store.One("SELECT clan, entry FROM wish WHERE id = ?1", row => (row.GetString(0), row.GetString(1)), id);
        var entry = clan == Clans.Mine(call)?.Clan && clan != null ? ChatTree.Find(call, ChatTree.Chat(clan, ChatNode.Goods), key!) : null;
        if (wish == null || entry == null || wish.assist >= wish.total) return new { return_code = 1, result_code = 0, point_reward = 0 };

        call.Store.Run("INSERT INTO gift VALUES (NULL, ?1, ?2, ?3)", id, call.Me, call.Now);
        entry.Value["data"]!["count"] = wish.assist + 1;
        ChatTree.Put(call, entry.Path, entry.Key, entry.Value);
        Messages.Push(call, target_id, "CLAN_ASSIST_GOODS", wish with { assist = wish.assist + 1 });
        Clans.CountHelp(call, target_id, Goods(call).Find(good => good.id == wish.id)?.activity ?? 0);
        int point_reward = CountGift(call);
        if (point_reward > 0) Claims.Owe(call, KZMType.Heart, point_reward * Math.Clamp(point, 0, MostHeartsAtOnce));
        return new { result_code = 1, point_reward };
    }

    /// <summary>So many gifts earn a heart.</summary>
    static int Cycle(Call call) => Math.Max(1, call.Server.Content.Setting("assist_reward_count"));

    static int CountGift(Call call)
    {
        int given = 0;
        call.Change(Kind, mine => mine["given"] = given = ((int?)mine["given"] ?? 0) + 1);
        return given % Cycle(call) == 0 ? 1 : 0;
    }

    /// <summary>Hands out what has been given and not been fetched, once.</summary>
    [Event("CLAN_ASSIST_GOODS_EVENTS", "CLAN_RECEIVE_GOODS")]
    static object Fetch(Call call, List<long> id_list)
    {
        var ready = WishesOf(call, call.Me).FindAll(wish => id_list.Contains(wish.ts) && wish.assist > wish.get);
        return new { result_list = ready.ConvertAll(wish => Fetch(call, wish)) };
    }

    static object Fetch(Call call, Wish wish)
    {
        var givers = call.Store.All("SELECT ifnull(giver, ''), time FROM gift WHERE wish = ?1 ORDER BY id LIMIT -1 OFFSET ?2",
            row => (Id: row.GetString(0), Time: row.GetInt64(1)), wish.ts, wish.get).FindAll(gift => gift.Id != "");
        if (wish.assist >= wish.total) call.Store.Run("DELETE FROM wish WHERE id = ?1", wish.ts);
        else call.Store.Run("UPDATE wish SET got = ?2 WHERE id = ?1", wish.ts, wish.assist);
        Claims.Owe(call, wish.id, wish.assist - wish.get);
        return new
        {
            id = wish.ts,
            count = wish.assist - wish.get,
            item = wish with { get = wish.assist },
            assistor = givers.ConvertAll(gift => Records.ProfileOf(call, gift.Id).name),
            assistor_json = givers.GroupBy(gift => gift.Id).Select(gifts =>
                new { Records.ProfileOf(call, gifts.Key).name, id = gifts.Key, ts = gifts.Max(gift => gift.Time) }),
        };
    }

    /// <summary>Of each wish of the player, a clan mate gives one after a while, and then the next.</summary>
    [Habit]
    static void GiveToPlayer(Call call, Meanwhile meanwhile)
    {
        var mates = Neighbours.Among(call, Clans.MatesOf(call, call.Me));
        if (mates.Count == 0) return;
        foreach (var wish in WishesOf(call, call.Me))
        {
            long due = wish.ts;
            for (int turn = 0; turn < wish.total; turn++)
            {
                due += Luck.Of("gift", wish.ts, turn).Between(QuickestGift, SlowestGift);
                if (turn < wish.assist) continue;
                if (due > meanwhile.To) break;
                Give(call.As(Luck.Of("giver", wish.ts, turn).Pick(mates).Id, due), call.Me, wish.ts);
            }
        }
    }

    /// <summary>Once a day somebody of the clan asks for goods that the player can make.</summary>
    [Habit]
    static void AskPlayer(Call call, Meanwhile meanwhile)
    {
        if (Clans.Mine(call)?.Clan is not { } clan) return;
        var mates = Neighbours.Among(call, Clans.MatesOf(call, call.Me));
        if (mates.Count == 0) return;
        foreach (long moment in ClanLife.Moments(meanwhile, clan, "goods"))
        {
            var goods = Attainable(call).FindAll(good => good.count > 0);
            var his = call.As(Luck.Of("wishes", clan, moment).Pick(mates).Id, moment);
            // He may have asked the evening before, or another member has looked already and seen him ask.
            if (goods.Count > 0 && MayAsk(his)) Ask(his, Luck.Of("wanted", clan, moment).Pick(goods).id);
        }
    }
}
