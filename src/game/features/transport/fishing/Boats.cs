using USER;

namespace TOWN;

/// <summary>
/// The saved record of a fishing boat. It is idle, out, or back with a catch that was rolled when it left.
/// </summary>
public static class Boats
{
    static long Now => SyncTimeControl.Instance.date_time_now;

    extension(IData boat)
    {
        /// <summary>The fishing ground that it is at; 0 while it is idle.</summary>
        public int Point => boat.GetInt("point") ?? 0;
        /// <summary>In ticks of the server's clock.</summary>
        public long SendTime => boat.GetLong("send_time") ?? 0;
        public long EndTime => boat.GetLong("end_time") ?? 0;
        public bool IsOut => Now < boat.EndTime;
        public bool IsBack => boat.EndTime != 0 && !boat.IsOut;
        public List<IData> Catch => boat.GetDataList("rewards") ?? [];

        public List<Item> Bait =>
        [
            .. (boat.GetIntList("bonus_item_ids") ?? [])
                .Zip(boat.GetIntList("bonus_item_counts") ?? [], (id, count) => new Item(id, count)),
        ];

        public void SendTo(FishingData ground, List<Item> bait)
        {
            var caught = FishingCatch.Roll(ground, bait).ConvertAll(item =>
                new GameSparksData().AddNumber("id", item.id).AddNumber("count", item.count).AddBoolean("get", false));
            boat.AddNumber("point", ground.index).AddNumber("send_time", Now)
                .AddNumber("end_time", SyncTimeControl.Instance.AddMinute(FishingCatch.Minutes(ground)))
                .AddNumberList("bonus_item_ids", bait.ConvertAll(item => item.id))
                .AddNumberList("bonus_item_counts", bait.ConvertAll(item => item.count))
                .AddDataList("rewards", caught);
        }

        public void Moor()
        {
            foreach (string key in (string[])["bonus_item_ids", "bonus_item_counts", "point", "end_time", "rewards"])
                boat.BaseData.Remove(key);
        }
    }
}
