/// <summary>
/// Opens item boxes. What belongs to an event that is not running is never drawn; equal draws are added up in the order they
/// first came.
/// </summary>
public static class GachaHelper
{
    /// <summary>So many draws of one piece each.</summary>
    public static List<Item> MakeList(int id, int count) => Draw(id, count, _ => 1);

    /// <summary>So many draws of as many pieces as the table says.</summary>
    public static List<Item> MakeListByItem(int id, int count) => Draw(id, count, content => content.count);

    /// <summary>What a draw may bring.</summary>
    public static IEnumerable<ItemBoxData> ContentsOf(int box) => GameDatabase.Instance.item_boxs.Where(content => content.id == box
        && EventHelper.CheckItem(content.item_id, UserHelper.GetRank(), SyncTimeControl.Calendar.DateTimeUtc));

    static List<Item> Draw(int box, int draws, Func<ItemBoxData, int> pieces)
    {
        var chances = new Chances<Item>();
        foreach (var content in ContentsOf(box)) chances.Push(content.rate, new(content.item_id, pieces(content)));
        return chances.Count == 0 || draws < 1 ? [] : Item.Merge([.. Enumerable.Range(0, draws).Select(_ => chances.Get()!)]);
    }
}
