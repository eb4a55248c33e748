using System.Text.Json.Nodes;

/// <summary>Values that the game has as settings rather than as a table. The social ones come from the server as soon as it answers.</summary>
public class JsonData
{
    public CRUISE cruise = new();
    public MAO_POT mao_pot = new();
    public SOCIAL social = new();

    /// <summary>Minutes and percentages.</summary>
    public class CRUISE
    {
        public int fill_time, travel_time, rate_sea, rate_recipe;
    }

    public class MAO_POT
    {
        public List<Item> rate_list = [];
        public int count, cool_time;
        public Item currency = new();
    }

    /// <summary>What promoting a town costs and brings. The times are minutes, but for the free one: days.</summary>
    public class SOCIAL
    {
        public int promotion_cool_time, free_promotion_cool_time, promotion_heart_count, promotion_send_count;
        public int promotion_next_time, promotion_end_time, promotion_refresh_time;
        public List<PRICE> prices = [];

        /// <summary>Price by count; of two prices for one count the later holds.</summary>
        public Dictionary<int, int> promotion_prices => prices.GroupBy(price => price.count).ToDictionary(same => same.Key, same => same.Last().value);

        public class PRICE
        {
            public int id, currency, value, count;
        }

        public SOCIAL() { }

        /// <summary>From the "promotion" object of the server's event data. What is missing stays 0.</summary>
        public SOCIAL(string json)
        {
            var promotion = JsonNode.Parse(json);
            JsonNode? start = promotion?["start"], list = promotion?["list"], time = list?["time"];
            (promotion_cool_time, free_promotion_cool_time) = (Number(start, "cool_time"), Number(start, "free_refresh_day"));
            (promotion_heart_count, promotion_send_count) = (Number(list, "heart_reward"), Number(list, "view_count"));
            (promotion_next_time, promotion_end_time, promotion_refresh_time) = (Number(time, "next"), Number(time, "end"), Number(time, "refresh"));
            foreach (var price in start?["price"] as JsonArray ?? [])
                prices.Add(new()
                {
                    id = Number(price, "id"),
                    currency = Number(price, "currency"),
                    value = Number(price, "value"),
                    count = Number(price, "count"),
                });
        }

        static int Number(JsonNode? node, string key) => node?[key] is JsonValue value && value.TryGetValue(out double number) ? (int)Math.Round(number) : 0;
    }
}

/// <summary>The version of the server.</summary>
public class ServerData
{
    public string server = "";
}

/// <summary>Ids of outside services, from the login.</summary>
public class PlatformData
{
    public string admob_app_id = "", admob_ad_unit_id = "", firebase_storage_url = "", web_client_id = "";

    public string Admob_app_id => admob_app_id;
    public string Admob_ad_unit_id => admob_ad_unit_id;
    public string Firebase_storage_url => firebase_storage_url;
    public string Web_client_id => web_client_id;
}

public class OptionsData;

/// <summary>Switches that the server sets at login; before that the defaults hold.</summary>
public static class GlobalPropertiesHelper
{
    public static IDictionary<string, object?>? data;

    public static int GetInt(string key, int @default) => Value(key) switch
    {
        int number => number,
        double number => (int)Math.Round(number),
        _ => @default,
    };

    public static bool GetBoolean(string key, bool @default) => Value(key) is bool truth ? truth : @default;

    public static void SetBoolean(string key, bool value)
    {
        if (data != null) data[key] = value;
    }

    static object? Value(string key) => data != null && data.TryGetValue(key, out var value) ? value : null;
}
