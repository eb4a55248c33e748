/*
 * Stores a position index and an order for each character id, and reads 0 for both when the id is
 * unknown.
 */
namespace USER;

/// <summary>The story's characters on a map.</summary>
public class NPC(string key) : ISaveable(key)
{
    [Saved] public List<ITEM> list = [];

    public class ITEM
    {
        [Saved] public int id;
        /// <summary>Where the character stands; 0 hides it.</summary>
        [Saved] public int index;
        [Saved] public int order;
    }

    public ITEM? Find(int id) => list.Find(item => item.id == id);
    public int GetIndex(int id) => Find(id)?.index ?? 0;
    public int GetOrder(int id) => Find(id)?.order ?? 0;
    public void SetIndex(int id, int index) => Change(ref (Find(id) ?? Append(list, new() { id = id })).index, index);

    /// <summary>
    /// Creates the entry if there is none, and its index is then 0, so the character stays hidden
    /// until SetIndex.
    /// </summary>
    public void SetOrder(int id, int order) => Change(ref (Find(id) ?? Append(list, new() { id = id })).order, order);
}
