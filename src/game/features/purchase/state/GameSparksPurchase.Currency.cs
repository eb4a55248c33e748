using System.Collections;
using AzureClient;
using Engine;

// Other currencies for cash, and the pass of the event island.
public partial class GameSparksPurchase
{
    const float RecordAgain = 3;

    public readonly CURRENCY currency = new();
    [Runtime] public PASS pass = new();

    /// <summary>The callback also runs when the load has failed; the lists are then as they were.</summary>
    public void LOAD_CURRENCY_DATA(Action? callback) => SendBlocking(CurrencyRequest("load"), spinnerAfter: 1, reply =>
    {
        if (!reply.HasErrors) currency.Load(reply.ScriptData);
        callback?.Invoke();
    }, dimmed: true);

    /// <param name="callback">Hears whether it worked, and the cash and the currency that the back end has now.</param>
    public void PURCHASE_CURRENCY(KZMType currency, PurchaseData package, Action<bool, int, int> callback)
    {
        var request = CurrencyRequest("purchase").SetEventAttribute("currency", (int)currency).SetEventAttribute("id", package.id)
            .SetEventAttribute("price", package.price).SetEventAttribute("shown", package.values[0].count);
        ServerPayment.Ask(request, reply => callback(reply.ScriptData.GetBooleanOrDefault("result"),
            reply.ScriptData.GetIntOrDefault("cost"), reply.ScriptData.GetIntOrDefault("currency")));
    }

    static LogEventRequest CurrencyRequest(string @operator) =>
        Request("PURCHASE_CURRENCY").SetEventAttribute("operator", @operator);

    /// <summary>The back end has still to note a pass that is the player's.</summary>
    [Runtime] public bool notes_pass;

    /// <summary>Records the pass. It has been paid for, so this goes on until the back end has taken it.</summary>
    /// <param name="onFail">Runs once, at the first failure.</param>
    public void SET_PASS_LOG(int event_id, Action? onSuccess, Action? onFail)
    {
        notes_pass = true;
        StartRoutine(RecordPass(PassFor(event_id), onSuccess, onFail));
    }

    /// <summary>Asks for a pass that is a present, and for what comes with it.</summary>
    public void SET_PASS_LOG(int event_id, List<Item> gifts, Action noted) =>
        ServerPayment.Ask(SetProperty("upgradeable_pass", PassFor(event_id).GetGSData()).Gets(gifts), _ =>
        {
            pass.upgradeable = PassFor(event_id);
            noted();
        });

    static PASS.UPGRADEABLE PassFor(int event_id) => new() { event_id = event_id, reserve_event_id = event_id, time = Now };

    IEnumerator RecordPass(PASS.UPGRADEABLE bought, Action? onSuccess, Action? onFail)
    {
        while (pass.upgradeable != bought)
        {
            bool answered = false;
            while (!Send(SetProperty("upgradeable_pass", bought.GetGSData()), reply =>
            {
                answered = true;
                if (!reply.HasErrors) pass.upgradeable = bought;
            })) yield return null;
            while (!answered) yield return null;
            if (pass.upgradeable == bought) break;
            onFail?.Invoke();
            onFail = null;
            yield return RecordAgain;
        }
        notes_pass = false;
        onSuccess?.Invoke();
    }

    /// <summary>The packages as the back end sells them. Their prices are in cash.</summary>
    public class CURRENCY
    {
        public List<PurchaseData> tip_purchases = [], gold_packages = [], vip_packages = [];

        public void Load(AZData? lists)
        {
            tip_purchases = LoadPurchase(lists?.GetGSDataList("tip_packages"));
            gold_packages = LoadPurchase(lists?.GetGSDataList("gold_packages"));
            vip_packages = LoadPurchase(lists?.GetGSDataList("vip_packages"));
        }

        public static List<PurchaseData> LoadPurchase(List<AZData>? list) => list?.ConvertAll(row => new PurchaseData
        {
            id = row.GetIntOrDefault("ID"),
            name = row.GetIntOrDefault("Name"),
            package = row.GetString("Package") ?? "",
            resource = row.GetString("Resource") ?? "",
            product_id = row.GetString("ProductID") ?? "",
            price = row.GetIntOrDefault("Price"),
            revenue = row.GetFloatOrDefault("Revenue"),
            next_ad_day = row.GetIntOrDefault("Next_ad_day"),
            values = row.GetGSDataList("Value")
                ?.ConvertAll(item => new Item(item.GetIntOrDefault("ID"), item.GetIntOrDefault("Count"))) ?? [],
        }) ?? [];
    }

    public class PASS
    {
        public UPGRADEABLE upgradeable = new();

        /// <summary>An island comes back, perhaps while the game is open, and then wants a pass of its own.</summary>
        public bool HasUpgradeablePass(int event_id) => upgradeable.event_id == event_id
            && !(TOWN.EventManager.Instace.GetEvent(event_id)?.begin > upgradeable.time - TimeControl.HOUR_9);

        public class UPGRADEABLE(AZData? data = null)
        {
            public int event_id = data.GetIntOrDefault("event_id");
            public int reserve_event_id = data.GetIntOrDefault("reserve_event_id");
            public long time = data.GetNumberOrDefault("time");

            public AZRequestData GetGSData() => new AZRequestData().AddNumber("event_id", event_id)
                .AddNumber("reserve_event_id", reserve_event_id).AddNumber("time", time);
        }
    }
}
