using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>What the opening prescribes instead of leaving it to chance or to the player.</summary>
public class TownTutorial : DesignAsset<TownTutorial>
{
    public LOCATION[] location = [];

    /// <summary>Where a building goes while a mission is open.</summary>
    [Record]
    public class LOCATION
    {
        public int mission, building;
        public Vector2 position;
    }
}
