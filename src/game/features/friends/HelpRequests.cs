using AzureClient;
using USER;

public partial class GameSparksHelps
{
    /// <summary>A box for which its owner has asked for help.</summary>
    public class BASE
    {
        public string id = "";
        /// <summary>When it was asked for, in epoch seconds.</summary>
        public long time;
        /// <summary>Null while the box is open.</summary>
        public Info? helper;
        /// <summary>In ticks of the server's clock; it counts for the cruise ship only.</summary>
        public long expiry_time;
        /// <summary>Epoch milliseconds.</summary>
        public long be_helped_time;
        /// <summary>The box's place in its building.</summary>
        public int help_index;
        public int request_id, request_count;

        public Item GetItem() => new(request_id, request_count);
        public bool IsClear() => helper != null || !AssetHelper.Valide(request_id);
    }

    public class AIRPORT : BASE;

    public class HELIPORT : AIRPORT;

    public class CRUISE : BASE
    {
        public bool isWait;

        public bool IsExpiry() => SyncTimeControl.Instance.date_time_now >= expiry_time;
    }

    /// <summary>Whether a friend or clan mate has a box to fill.</summary>
    public class DATA(string id = "", bool isHelp = false)
    {
        public string id = id;
        public bool isHelp = isHelp;
    }

    /// <summary>The requests of one town.</summary>
    public class FRIEND
    {
        public string player_id = "";
        public AIRPORT? airport;
        public List<CRUISE> cruise = [];
        public HELIPORT? heliport;

        public bool HasAirportHelp() => airport?.IsClear() == false;
        public bool HasHeliportHelp() => heliport?.IsClear() == false;
        public bool HasCruiseHelp() => cruise.Exists(box => !box.IsExpiry() && !box.IsClear());
        public bool HasNeedHelp() => HasAirportHelp() || HasCruiseHelp() || HasHeliportHelp();

        public BASE? Find(int building, string id) => building switch
        {
            BuildingIds.Airport => airport,
            BuildingIds.Heliport => heliport,
            BuildingIds.Cruise => cruise.Find(box => box.id == id),
            _ => null,
        };

        /// <param name="id">Null takes all of the cruise ship's.</param>
        public void Remove(int building, string? id)
        {
            if (building == BuildingIds.Airport) airport = null;
            if (building == BuildingIds.Heliport) heliport = null;
            if (building == BuildingIds.Cruise) cruise.RemoveAll(box => id == null || box.id == id);
        }

        /// <summary>A new, empty request in its place; null for a building that has no boxes.</summary>
        public BASE? Add(int building)
        {
            if (building == BuildingIds.Airport) return airport = new();
            if (building == BuildingIds.Heliport) return heliport = new();
            if (building != BuildingIds.Cruise) return null;
            cruise.Add(new());
            return cruise[^1];
        }

        /// <summary>Takes in a request as the back end lists it.</summary>
        public BASE? Add(AZData record)
        {
            if (record.GetObject("_data") is not { } box || Add(box.GetIntOrDefault("building_id")) is not { } request)
                return null;
            request.id = record.GetString("_id") ?? "";
            request.time = record.GetLongOrDefault("_time");
            request.helper = ProfileOf(record.GetObject("_helper"));
            request.help_index = box.GetIntOrDefault("request_index");
            request.request_id = box.GetIntOrDefault("request_id");
            request.request_count = box.GetIntOrDefault("request_count");
            if (request is CRUISE) request.expiry_time = record.GetLongOrDefault("_expiry_time");
            return request;
        }
    }
}
