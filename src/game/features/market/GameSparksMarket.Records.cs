using AzureClient;
using TOWN;

public partial class GameSparksMarket
{
    /// <summary>The bits of <see cref="ITEM.publish"/>.</summary>
    public enum ITEM_STATE { OPEN, FRIEND, CLUB }

    /// <summary>A slot of a stall.</summary>
    public class ITEM
    {
        public int id, count;
        /// <summary>In gold, of the whole slot.</summary>
        public int cost;
        /// <summary>
        /// When it was filled, in UTC ticks. Of an empty private slot: the end of its rest, in epoch milliseconds.
        /// </summary>
        public long time;
        /// <summary>The buyer's id; empty while it is for sale.</summary>
        public string buy = "";
        public string buyer_name = "";
        public int photo;
        public string photo_url = "";
        public int index;
        public long publish;

        public bool IsEmpty => id == 0 && count == 0;
        public bool IsSell => buy != "";
        public bool IsOpen => IsPublished(ITEM_STATE.OPEN);
        public bool IsFriendOpen => IsPublished(ITEM_STATE.FRIEND);
        public bool IsClubOpen => IsPublished(ITEM_STATE.CLUB);

        public bool Avaliable(int rank) => !IsSell && id > 0;
        bool IsPublished(ITEM_STATE audience) => (publish >> (int)audience & 1) != 0;

        public virtual void From(AZData record)
        {
            id = record.GetIntOrDefault("id");
            count = record.GetIntOrDefault("count");
            cost = record.GetIntOrDefault("cost");
            time = record.GetLong("time") ?? 0;
            TakeBuyer(record);
            publish = record.GetLong("publish") ?? 0;
        }

        public void TakeBuyer(AZData record)
        {
            SetBuyer(record.GetString("buy") ?? "", record.GetString("buyer_name") ?? "",
                record.GetIntOrDefault("icon"), record.GetString("photo_url") ?? "");
            ProfileManager.Renew(buy, photo, photo_url);
        }

        public void SetBuyer(string player_id, string name, int picture = 0, string pictureAddress = "")
        {
            buy = player_id;
            buyer_name = name;
            photo = picture;
            photo_url = pictureAddress;
        }

        /// <summary>Takes over what is put up for sale.</summary>
        public virtual void Fill(ITEM offer)
        {
            id = offer.id;
            count = offer.count;
            cost = offer.cost;
            time = offer.time;
            publish = offer.publish;
            SetBuyer("", "");
        }
    }

    /// <summary>A slot that is addressed to somebody.</summary>
    public class PRIVATE_ITEM : ITEM
    {
        public const int ToPlayers = 0, ToFriends = 1, ToClan = 2, ToFriendsOrClan = 3;

        public int type = ToFriends;
        public List<string> player_ids = [];

        public bool HasID(string player_id) => player_ids.Contains(player_id);

        public override void From(AZData record)
        {
            base.From(record);
            type = record.GetIntOrDefault("type", ToFriends);
            player_ids = record.GetStringList("playerIds") ?? [];
        }

        public override void Fill(ITEM offer)
        {
            base.Fill(offer);
            if (offer is not PRIVATE_ITEM addressed) return;
            type = addressed.type;
            player_ids = addressed.player_ids;
        }
    }

    /// <summary>A stall.</summary>
    public class TRADER
    {
        public string name = "";
        public int rank;
        public int capacity = CAPACITY_START;
        /// <summary>The owner's id.</summary>
        public string auth_token = "";
        /// <summary>False for the rich friend's, which the back end does not know.</summary>
        public bool online;
        public List<ITEM> list = [];
        public int photo;
        public string photo_url = "";

        public bool IsHaveSellItem => list.Exists(static slot => slot.id > 0 && slot.IsSell);
        public bool Avaliable(int level) => list.Exists(slot => slot.Avaliable(level));

        public static TRADER From<T>(AZData record) where T : ITEM, new()
        {
            var stall = new TRADER
            {
                name = record.GetString("name") ?? "",
                rank = record.GetIntOrDefault("userRank", 1),
                capacity = record.GetIntOrDefault("capacity"),
                auth_token = record.GetString("PlayerId") ?? "",
                online = true,
                list = [.. (record.GetGSDataList("items") ?? []).Select(Slot<T>)],
                photo = record.GetIntOrDefault("photo"),
                photo_url = record.GetString("photo_url") ?? "",
            };
            ProfileManager.Renew(stall.auth_token, stall.photo, stall.photo_url);
            return stall;
        }
    }

    static ITEM Slot<T>(AZData record, int index) where T : ITEM, new()
    {
        var slot = new T { index = index };
        slot.From(record);
        return slot;
    }

    /// <summary>The lowest and the highest price of one piece.</summary>
    public class PRICE
    {
        public int id, min, max;

        public static PRICE From(int id, AZData? bounds) =>
            new() { id = id, min = bounds?.GetInt("min") ?? 0, max = bounds?.GetInt("max") ?? 0 };

        public static PRICE From(ItemData goods) =>
            new() { id = goods.id, min = goods.trade_min, max = goods.trade_max };
    }

    const int RichFriendName = 20601;

    public static TownRichFriend.FRINED RichFriend => TownRichFriend.Instance!.list[0];

    /// <summary>The rich friend is known by her name in the player's language, and friends and clan mates by the one that they have now.</summary>
    public static string NameOf(string player_id, string name) =>
        player_id == RichFriend.auth_token ? AssetHelper.GetName(RichFriendName) : Acquaintance.Find(player_id)?.Info.name ?? name;
}
