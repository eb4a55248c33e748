/// <summary>The market between players. Nobody trades yet.</summary>
public class GameSparksMarket : GameSparksItem
{
    /// <summary>Ascending by id.</summary>
    public List<PRICE> prices = [];

    public void LoadRichTrade() { }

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
