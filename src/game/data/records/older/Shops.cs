/// <summary>The shelves of the clan shop.</summary>
public class ClubShopData
{
    public int event_type, league_count, common_count, buff_count;
    public List<LeagueItem> league_items = [];
    public List<CommonItem> common_items = [], buff_items = [];

    public class Item
    {
        public int id, price, count;
        public bool selected, soldout;
    }

    public class LeagueItem : Item
    {
        public int grade;
    }

    public class CommonItem : LeagueItem
    {
        public int rate;
    }

    public void Clear()
    {
        foreach (var item in league_items.Concat(buff_items).Concat(common_items)) item.selected = false;
    }
}

public class FireworksBox : FireworksBase
{
    public string resource = "";
    public List<Item> items = [];

    public class Item
    {
        public int id, rate;
    }
}
