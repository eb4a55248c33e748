using Engine;

namespace TOWN;

/// <summary>The fee page of the player's own page. It lists no buildings yet.</summary>
public class UIPopupMypageServiceFee : Component
{
    public REUSE_LIST list = new();

    [Record]
    public class REUSE_LIST
    {
        /// <summary>What all service buildings of the town earn in a day.</summary>
        public int FeesTotal { get; set; }
        public float FeesPerMin => FeesTotal / (float)TimeSpan.MinutesPerDay;
    }
}
