using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>What the opening prescribes instead of leaving it to chance or to the player.</summary>
public class TownTutorial : DesignAsset<TownTutorial>
{
    public LOCATION[] location = [];
    public SERVICE[] service = [];

    /// <summary>The goods of one of the first orders.</summary>
    [Record]
    public class SERVICE
    {
        public List<GOOD> request = [];

        [Record]
        public class GOOD
        {
            public int id, count;
        }
    }

    /// <summary>Where a building goes while a mission is open.</summary>
    [Record]
    public class LOCATION
    {
        public int mission, building;
        public Vector2 position;
    }
}
