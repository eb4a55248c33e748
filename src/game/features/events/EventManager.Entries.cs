using AzureClient;
using Engine;

namespace TOWN;

// The entries of the calendar, and how each is read from the configuration.
public partial class EventManager
{
    /// <summary>Runs from a player level up, between two UTC ticks.</summary>
    public abstract class PERIOD(AZData data)
    {
        public string name = data.GetString("name") ?? "";
        public int id = data.GetIntOrDefault("id");
        public int rank = data.GetIntOrDefault("rank", 1);
        public long begin = data.GetNumberOrDefault("begin_tick");
        public long end = data.GetNumberOrDefault("end_tick");

        public bool Runs(long now, int level) => level >= rank && begin <= now && now < end;

        /// <summary>The player has looked at what this run offers. The next one, as a year later, is news again.</summary>
        /// <param name="key">The preference that keeps it.</param>
        public void NoteSeen(string key) => Preferences.Set(key, end);

        public bool IsSeen(string key)
        {
            if (!Preferences.Has(key)) return false;
            // Before runs were told apart, it only said that the player had looked: at this one, for all that is known.
            if (Preferences.Long(key) == 0) NoteSeen(key);
            return Preferences.Long(key) >= end;
        }
    }

    public class EVENT(AZData data) : PERIOD(data)
    {
        public const int THEME = 0, UPGRADABLE = 1;

        /// <summary>0 for one that is no main event.</summary>
        public int index = data.GetIntOrDefault("index");
        public int type;
        public int sort = data.GetIntOrDefault("sort");
        public long promotion = data.GetNumberOrDefault("promotion_tick");
        /// <summary>The pass of the island costs nothing.</summary>
        public bool is_free;
        /// <summary>Tells one run of an event from the next: the epoch milliseconds of its beginning.</summary>
        public long Run => (begin - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond;

        public EVENT() : this(new()) { }

        public static EVENT Upgradable(AZData data) =>
            new(data) { type = UPGRADABLE, sort = 0, is_free = data.GetInt("is_free") == 1 };
    }

    public class PACKAGE(AZData data) : PERIOD(data);

    public class BUNDLE_PACKAGE : PACKAGE
    {
        public List<int> ids;

        public BUNDLE_PACKAGE(AZData data) : base(data)
        {
            ids = data.GetIntList("ids") ?? [];
            id = ids.FirstOrDefault();
        }
    }

    /// <summary>Unlike the other packages, its times are epoch milliseconds.</summary>
    public class ANNIVERSARY_PACKAGE : BUNDLE_PACKAGE
    {
        public List<int> dsicounts;
        public string widget_icon_name, shop_icon_name;

        public ANNIVERSARY_PACKAGE() : this(new()) { }

        public ANNIVERSARY_PACKAGE(AZData data) : base(data)
        {
            id = 0;
            dsicounts = data.GetIntList("discounts") ?? [];
            widget_icon_name = data.GetString("widget_icon_name") ?? "";
            shop_icon_name = data.GetString("shop_icon_name") ?? "";
        }
    }

    /// <summary>A sale whose looks, words and goods all come from the server. Its texts are by language name.</summary>
    public class REMOTE_EVENT : PERIOD
    {
        public int type;
        public string npc_portrait, title_color, background_image;
        public Dictionary<string, string?> banner_titles, titles, messages;
        public List<BUNDLE> bundles;

        public REMOTE_EVENT(AZData data) : base(data)
        {
            rank = data.GetIntOrDefault("rank");
            type = data.GetIntOrDefault("type");
            begin = data.GetNumberOrDefault("begin");
            end = data.GetNumberOrDefault("end");
            npc_portrait = data.GetString("npc_portrait") ?? "";
            title_color = data.GetString("title_color") ?? "";
            background_image = data.GetString("background_image") ?? "";
            banner_titles = ByLanguage(data.GetObject("banner_titles"));
            titles = ByLanguage(data.GetObject("titles"));
            messages = ByLanguage(data.GetObject("messages"));
            bundles = data.GetGSDataList("bundles")?.ConvertAll(bundle => new BUNDLE(bundle)) ?? [];
        }

        public class BUNDLE(AZData data)
        {
            public int id = data.GetIntOrDefault("id");
            public string package_id = data.GetString("package_id") ?? "";
            public string product_id = data.GetString("product_id") ?? "";
            public string icon = data.GetString("icon") ?? "";
            public int discount = data.GetIntOrDefault("discount");
            public bool once = data.GetBoolean("once") ?? true;
            public List<Item> items = data.GetGSDataList("items")
                ?.ConvertAll(item => new Item(item.GetIntOrDefault("id"), item.GetIntOrDefault("count"))) ?? [];
        }
    }

    /// <summary>
    /// A group of event missions, open between two epoch milliseconds and from a version of the game on.
    /// </summary>
    public class REMOTE_ACHIEVEMENT(AZData data)
    {
        public static readonly int OwnVersion = VersionCode(Device.Version);

        public long start = data.GetNumberOrDefault("start");
        public long end = data.GetNumberOrDefault("end");
        public int rank = data.GetIntOrDefault("rank");
        public int id = data.GetIntOrDefault("id");
        public int version = VersionCode(data.GetString("version"));

        /// <summary>1,002,003 for "1.2.3"; 0 for anything that is not three numbers.</summary>
        public static int VersionCode(string? text) =>
            System.Version.TryParse(text, out var version) && version is { Build: >= 0, Revision: < 0 }
            ? version.Major * 1_000_000 + version.Minor * 1_000 + version.Build
            : 0;
    }

    /// <summary>
    /// The announcement of a server maintenance: a warning days ahead, an alert on the day, and last words.
    /// </summary>
    public class SERVER_CHECK
    {
        public SERVER_CHECK(AZData? plan = null)
        {
            if (plan == null) return;
            alert.Setting(plan.GetObject("alert") ?? new());
            warnning.Setting(plan.GetObject("warnning") ?? new());
            last_messages = ByLanguage(plan.GetObject("last_messages"));
            inspection_time = plan.GetNumberOrDefault("inspection_time");
        }

        public DATA alert = new(), warnning = new();
        public Dictionary<string, string?> last_messages = [];
        /// <summary>Epoch milliseconds; 0 while none is announced.</summary>
        public long inspection_time;

        public class DATA
        {
            /// <summary>The hours of the day, UTC, at which it is shown.</summary>
            public List<int> times = [];
            public Dictionary<string, string?> messages = [];

            public void Setting(AZData data)
            {
                times = data.GetIntList("times") ?? [];
                messages = ByLanguage(data.GetObject("messages"));
            }
        }
    }

    static Dictionary<string, string?> ByLanguage(AZData? texts) =>
        texts?.BaseData.ToDictionary(text => text.Key, text => text.Value as string) ?? [];
}
