using AzureClient;
using USER;

// The schedule of the guests who pay for an advert watched.
public partial class GameSparksPurchase
{
    public readonly ADV adv = new();

    /// <summary>The schedule is saved with what an advert pays. It waits in the outbox once, as it is by now.</summary>
    public void SET_ADVERTISEMENT()
    {
        var outbox = User.me.outbox;
        var waiting = outbox.For(EventKey).FirstOrDefault(static schedule => schedule.isOpen)
            ?? outbox.Add(Request("SET_ADVERTISEMENT").SetEventAttribute("advertisement", new AZRequestData()));
        foreach (var (member, value) in adv.GetData().BaseData) ScheduleIn(waiting).Add(member, value);
        outbox.isChanged = true;
    }

    static IData ScheduleIn(Outbox.Parcel waiting) => waiting.Base.GetData("advertisement")!;

    /// <param name="told">As the back end has it, which may not know the latest yet.</param>
    void ReadSchedule(AZData? told) =>
        adv.Setting(User.me.outbox.For(EventKey).LastOrDefault() is { } latest ? new(ScheduleIn(latest).BaseData) : told);

    public class ADV
    {
        const int Version = 4, FallbackGold = 100;

        public int version = Version;
        /// <summary>A tick of the list's day, and the tick of the server's clock before which no offer is made.</summary>
        public long reset_time = 1, cool_time;
        public long delay_time;
        /// <summary>The level of the day's row of rewards, and the adverts watched since it began.</summary>
        public int data_rank = 1, data_index;
        /// <summary>Visits to friends until the next advert.</summary>
        public int visit_count;
        /// <summary>The drawn reward of the next advert beyond the day's list.</summary>
        public int reward_id, reward_count;
        /// <summary>The end of a pause of interstitials, in epoch milliseconds. It is sent once.</summary>
        public long next_ad_time;

        public Item GetReward() =>
            reward_id < 1 || reward_count < 1 ? new(KZMType.Gold, FallbackGold) : new(reward_id, reward_count);

        public void Setting(AZData? data)
        {
            version = data?.GetInt("version") ?? Version;
            reset_time = data?.GetLong("reset_time") ?? 1;
            delay_time = data?.GetLong("delay_time") ?? 0;
            cool_time = data?.GetLong("cool_time") ?? 0;
            data_rank = data?.GetInt("data_rank") ?? UserHelper.GetRank();
            data_index = data?.GetInt("data_index") ?? 0;
            visit_count = data?.GetInt("visit_count") ?? 0;
            reward_id = data?.GetInt("reward_id") ?? 0;
            reward_count = data?.GetInt("reward_count") ?? 0;
        }

        public AZRequestData GetData()
        {
            var data = new AZRequestData()
                .AddNumber("version", version)
                .AddNumber("reset_time", reset_time)
                .AddNumber("delay_time", delay_time)
                .AddNumber("cool_time", cool_time)
                .AddNumber("data_rank", data_rank)
                .AddNumber("data_index", data_index)
                .AddNumber("visit_count", visit_count)
                .AddNumber("reward_id", reward_id)
                .AddNumber("reward_count", reward_count);
            if (next_ad_time != 0) data.AddNumber("next_ad_time", next_ad_time);
            next_ad_time = 0;
            return data;
        }
    }
}
