namespace USER;

/// <summary>The stall and the airport of the friend whom every player has. Whoever changes them marks the part.</summary>
public class RichFriend() : ISaveable("USER_RichFriend")
{
    /// <summary>Replaced by the designers' choice once the record is loaded.</summary>
    public string player_id = "000000000000000000000001";

    [Saved] public MARKET market = new();
    [Saved] public AIRPORT airport = new();

    public class MARKET
    {
        /// <summary>When the offers are renewed, in ticks of the server's clock.</summary>
        [Saved] public long time;
        [Saved] public List<ITEM> items = [];

        public class ITEM
        {
            [Saved] public int id, count;
            /// <summary>Of the whole lot.</summary>
            [Saved] public int cost;
            [Saved] public long time;
            /// <summary>Empty while it is for sale.</summary>
            [Saved] public string buy = "";
        }
    }

    public class AIRPORT
    {
        [Saved] public long time;
        [Saved] public List<ITEM> items = [];

        public class ITEM
        {
            [Saved] public int id, count, total;
            [Saved] public bool help;
            /// <summary>Empty until somebody has helped.</summary>
            [Saved] public string helper = "";
        }
    }

    public bool HasHelp() => airport.items.Exists(item => item.help && string.IsNullOrEmpty(item.helper));
}
