/// <summary>An asset id with a count: a price, a reward, a line of an inventory. Those of the design tables are shared, not copied.</summary>
public class Item
{
    [Asset] public int id;
    public int count;

    public Item() { }
    public Item(int id, int count) => (this.id, this.count) = (id, count);
    public Item(KZMType currency, int count) : this((int)currency, count) { }

    /// <summary>From the text "10001,5"; a text without a comma leaves both 0.</summary>
    public Item(string text)
    {
        if (text.Split(',') is [var first, var second, ..]) (id, count) = (int.Parse(first), int.Parse(second));
    }

    public int Id { get => id; set => id = value; }
    public int Count { get => count; set => count = value; }

    /// <summary>Whether a counter of the town shows it. Saved records carry it beside the id, which is why it can be set.</summary>
    public bool IsCurrency
    {
        get => (KZMType)id is KZMType.BlueStone or KZMType.Gold or KZMType.Heart or KZMType.Clover or KZMType.DailyCoin;
        set { }
    }

    /// <summary>New items with the counts of equal ids added up, in the order in which the ids first come.</summary>
    public static List<Item> Merge(IReadOnlyList<Item> list) =>
        [.. list.GroupBy(item => item.id).Select(same => new Item(same.Key, same.Sum(item => item.count)))];
}

public class ItemWithPrice(int id, int count, int price) : Item(id, count)
{
    public int price = price;
}

/// <summary>Counts by key.</summary>
public class KeyCounter : Dictionary<int, int>
{
    public void AddOrDefault(int key, int value) => this[key] = GetOrDefault(key) + value;
    public void Minus(int key, int value)
    {
        if (ContainsKey(key)) this[key] -= value;
    }
    public int GetOrDefault(int key) => TryGetValue(key, out int count) ? count : 0;
}
