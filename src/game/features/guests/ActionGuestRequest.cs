using Engine;

namespace TOWN;

/// <summary>The orders of the town's guests. No guest orders anything yet.</summary>
public class ActionGuestRequest : Component
{
    public static ActionGuestRequest? Instance { get; private set; }

    public List<ITEM> doing = [];

    protected override void Awake() => Instance = this;

    public class ITEM
    {
        /// <summary>The instance of the building.</summary>
        public long id;
        /// <summary>Goods and their counts.</summary>
        public List<KeyValuePair<int, int>> order = [];
    }
}
