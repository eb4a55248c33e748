using AzureClient;
using Engine;

namespace TOWN;

/// <summary>The player's last sales, newest first.</summary>
public class MarketLog : Component
{
    public ReuseGrid grid = null!;
    /// <summary>Seconds for which a loaded list may be shown again.</summary>
    public int cooltime = 60;
    public string target = "market";

    long updated_time;
    string CurrentKey = "";

    TypedList<AZData> Rows => field ??= new(grid, Fill);
    static long Now => SyncTimeControl.Instance.epoch_now;

    public bool IsOpen => Object.Active;
    public bool IsLoaded => Rows.Items.Count > 0;

    public void Open() => OpenWithArguments(target, reload: true);
    public void Close() => Object.Active = false;

    public void OpenWithArguments(string key, bool reload)
    {
        Object.Active = true;
        bool fresh = Now - updated_time <= cooltime * TimeControl.echoTickPerSecond;
        if (reload || !fresh || !IsLoaded || key != CurrentKey) Load(key);
    }

    void Load(string key) =>
        new LogEventRequest().SetEventKey("MARKET_EVENTS").SetEventAttribute("handler", "LOAD_MARKET_LOG")
        .SetEventAttribute("player_id", USER.User.me.info.player_id).SetEventAttribute("where", key).Send(reply =>
        {
            if (this == null || !Object.ActiveInTree) return;
            if (reply.HasErrors)
            {
                UIToast.Message(Localization.Get("862 This does not work right now."));
                return;
            }
            Rows.Show(Enumerable.Reverse(reply.ScriptData?.GetGSDataList("list") ?? []));
            CurrentKey = key;
            updated_time = Now;
        }, NetworkHelper.Patience);

    static void Fill(UIWidgetHelper row, AZData sale)
    {
        int id = sale.GetIntOrDefault("id"), count = sale.GetIntOrDefault("count");
        int seconds = (int)((Now - (sale.GetLong("ts") ?? 0)) / TimeControl.echoTickPerSecond);
        row.SetItem("wdg_item", id, count).SetText("txt_cost", $"{sale.GetIntOrDefault("cost"):N0}")
            .SetText("txt_desc", Localization.Format("1319 {0} x{1}", AssetHelper.GetName(id), count))
            .SetText("txt_time", Localization.Format("544 {0} ago", StringUtility.toTime(Math.Max(1, seconds))));
    }
}
