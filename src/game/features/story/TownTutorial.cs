using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// What the story prescribes instead of leaving it to chance or to the player: the first orders of each kind.
/// </summary>
public class TownTutorial : DesignAsset<TownTutorial>
{
    public SERVICE[] service = [];
    public AIRPORT[] airport = [];
    public BUNGALOW[] bungalow = [];
    public HELIPORT[] heliport = [];
    public LOCATION[] location = [];

    [Record]
    public class ITEM
    {
        public int id, count = 1;
    }

    [Record]
    public class BASE
    {
        public List<ITEM> request = [];
    }

    [Record]
    public class SERVICE : BASE
    {
        public int second;
    }

    /// <summary>A request and a reward for each box.</summary>
    [Record]
    public class AIRPORT : BASE
    {
        public List<ITEM> reward = [];
        public List<int> reserve = [];
        /// <summary>The length of the trip, and the minutes until the order lapses.</summary>
        public int delivery, close;
    }

    [Record]
    public class BUNGALOW : BASE
    {
        public List<ITEM> reward = [];
        public int second;
    }

    [Record]
    public class HELIPORT : BASE
    {
        public List<ITEM> vip_request = [];
        public int delivery;
    }

    /// <summary>Where a building goes while a mission is open.</summary>
    [Record]
    public class LOCATION
    {
        public int mission, building;
        public Vector2 position;
    }
}
