namespace TOWN;

// What the older zone screen reads. None of it is saved, and it knows nothing of the boats' records.
public partial class BuildingWorkFishing
{
    public class DataFishingZone
    {
        /// <summary>When its boat is back; 0 while none is there.</summary>
        public long goalTime;

        public bool isFishing() => goalTime > Now;
    }

    /// <summary>One for each row of the fishing table.</summary>
    [Engine.Runtime] public List<DataFishingZone> data = [];
    [Engine.Runtime] public int haveBoats = 1, fishingBoats;

    public DataFishingZone ZoneOf(FishingData row) => data[Tables.fishing.IndexOf(row)];

    public void SetFishingBoatsCount() => fishingBoats = data.Count(zone => zone.isFishing());
    public int GetCanBuyBoatsCount() => Tables.fishing.Count(row => row.rank <= Level) - haveBoats;

    public int GetRemainingBoatsCount()
    {
        SetFishingBoatsCount();
        return haveBoats - fishingBoats;
    }
}
