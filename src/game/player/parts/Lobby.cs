/*
 * Keeps lobby items by id and a list of rewarded set ids, with lookups that return null or false
 * for what is absent.
 */
namespace USER;

/// <summary>The furnishings of the lobby, and the sets of them that have been rewarded.</summary>
public class Lobby() : ISaveable("USER_Lobby")
{
    [Saved] public List<ITEM> items = [];
    [Saved] public List<int> sets_rewards = [];

    public class ITEM(IData record) : IElement(record)
    {
        public ITEM() : this(UserHelper.data_creator.AddInstance()) => (id, level) = (0, 0);

        public int id { get => Int(); set => Put(value); }
        public int level { get => Int(); set => Put(value); }
    }

    public ITEM? Find(int id) => items.Find(item => item.id == id);
    public void SetsReward(int id) => Include(sets_rewards, id);
    public bool ContainSetsReward(int id) => sets_rewards.Contains(id);

    /// <summary>
    /// Adds to the level rather than setting it: level 2 with levels 3 gives 5. An id that is not
    /// held changes nothing.
    /// </summary>
    public void NextLevel(int id, int levels)
    {
        if (Find(id) is not { } item) return;
        item.level += levels;
        isChanged = true;
    }
}
