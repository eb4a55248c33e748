/// <summary>The market between players. Nobody trades yet.</summary>
public class GameSparksMarket : GameSparksItem
{
    /// <summary>Ascending by id.</summary>
    public List<PRICE> prices = [];

    public List<TRADER> list = [];
    /// <summary>The stalls of the town that is visited.</summary>
    [Engine.Runtime] public TRADER? visit, visit_private;

    public void LoadRichTrade() { }
    public void AddVisit(AzureClient.AZData? stall) { }
    public void AddVisitPrivate(AzureClient.AZData? stall) { }
    public bool HasBuyVisitMarket() => false;

    public class TRADER
    {
        public string auth_token = "";
    }

    /// <summary>Goods on a stall.</summary>
    public class ITEM
    {
        public int id, count, cost;
    }

    public class PRICE
    {
        public int id, min, max;
    }
}
