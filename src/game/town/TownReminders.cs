using AzureClient;
using Engine;
using USER;

namespace TOWN;

/// <summary>The reminders that are set when the player leaves the game or puts it aside.</summary>
public static class TownReminders
{
    // Ids of reminders; the first five are rows of their table too.
    const int ProductionDone = 1, BuildingDone = 7, LongAbsence = 12, FirstForBeginners = 26, AnniversaryText = 36;
    const int FirstGift = 100, FirstAnniversary = 200;
    const int Morning = 10, Evening = 18, AnniversaryDays = 7;
    const string GiftsKey = "retention_reward";

    static readonly TimeSpan GiftsBeginAfter = TimeSpan.FromHours(12), GiftWaits = TimeSpan.FromHours(6);
    /// <summary>Fridays to Sundays, in days from the first Sunday.</summary>
    static readonly int[] Weekends = [5, 6, 7, 12, 13, 14, 19, 20, 21, 26, 27, 28];

    static NativeManager Native => NativeManager.Instance;

    public static void Schedule()
    {
        if (SceneTown.owner) RemindOfWork();
        int gifts = InviteBack(UserHelper.GetRank(), Option.Instance.Wants(FirstGift));
        if (!Option.Instance.Wants(FirstAnniversary) || !InviteToAnniversary()) return;
        for (int i = 0; i < gifts; i++) Native.CancelLocalPush(FirstGift + i);
    }

    /// <summary>Reminds of something at that tick, unless the player wants to hear nothing of its kind.</summary>
    public static void Set(int reminder, long time)
    {
        if (Option.Instance.Wants(reminder)) Native.CheckAndSendLocalPush(reminder, time);
    }

    /// <summary>In ticks; production counts epoch seconds.</summary>
    static long EndOfProduction()
    {
        var groups = SceneTownGroup.Instance;
        long end = groups.factory.GetComponent<ECS.BuildingWorkFactory>().Select(one => one.work.GetAllFinishTime())
            .Concat(groups.product.GetComponent<ECS.BuildingWorkProduct>().Select(one => one.work.GetAllFinishTime()))
            .Concat(Maps.Elsewhere.SelectMany(Maps.Buildings).SelectMany(JobsInRecord))
            .DefaultIfEmpty().Max();
        return BuildingWorkFactoryBase.TicksOf(end);
    }

    /// <summary>When the jobs of a tree or a workshop end that is not loaded.</summary>
    static IEnumerable<long> JobsInRecord(Maps.Place place) =>
        place.Data is BuildingProductData && User.me.work.Get(place.Index) is { } work
            ? (work.GetDataList("Working") ?? work.GetDataList("items") ?? []).Select(job => job.GetLong("Time") ?? 0) : [];

    /// <summary>The buildings that are loaded speak for themselves.</summary>
    static void RemindOfWork()
    {
        Set(ProductionDone, EndOfProduction());
        Set(BuildingDone, EndOfBuilding());
        foreach (var place in Maps.Elsewhere.SelectMany(Maps.Buildings).Where(static place => place.Index >= 0 && place.IsBuilt))
        {
            var kind = BuildingModels.KindOf(place.Data).Get<BuildingWork>();
            if (kind != null) kind.SetNotification(User.me.work.Get(place.Index) ?? new GameSparksData());
        }
    }

    static long EndOfBuilding() => User.me.construct.list.Select(site => site.time)
        .Concat(new[] { Maps.Sunmere, Maps.CoralHill }.SelectMany(map => UserHelper.GetLand(map).works).Select(work => work.time))
        .DefaultIfEmpty().Max();

    /// <summary>The gift that waits at this hour, and has not been taken.</summary>
    public static AZData? WaitingGift
    {
        get
        {
            if (!Preferences.Has(GiftsKey)) return null;
            long now = Time.LocalNow.Ticks;
            return new AZRequestData(Preferences.Text(GiftsKey, "{}")).GetGSDataList("list")?.Find(gift =>
                gift.GetNumberOrDefault("start") <= now && now <= gift.GetNumberOrDefault("end")
                && gift.GetIntOrDefault("id") > 0 && gift.GetIntOrDefault("count") > 0
                && gift.GetNumberOrDefault("start") != User.me.play_time.taken_gift);
        }
    }

    /// <summary>The gifts wait for whoever comes back in time, told or not. One that waits already stays.</summary>
    /// <returns>How many there are to come.</returns>
    static int InviteBack(int level, bool tell)
    {
        var choices = GameDatabase.Instance.retention_rewards.FindLast(row => row.rank <= level)?.items ?? [];
        List<AZData> gifts = [];
        if (choices.Count > 0)
            foreach (var time in GiftTimes())
            {
                var gift = choices.GetRandom()!;
                if (tell) AnnounceGift(FirstGift + gifts.Count, gift, time);
                gifts.Add(Prepare(gift, level, time));
            }
        List<AZData> all = WaitingGift is { } waiting ? [waiting, .. gifts] : gifts;
        Preferences.Set(GiftsKey, new AZRequestData().AddObjectList("list", all).JSON);
        if (!tell) return gifts.Count;

        Native.SendLocalPush(LongAbsence, 23 * TimeSpan.SecondsPerDay);
        if (level is >= 1 and <= 10) RemindBeginner(FirstForBeginners + level switch { <= 3 => 0, <= 7 => 3, _ => 6 });
        return gifts.Count;
    }

    static void RemindBeginner(int firstId)
    {
        for (int i = 0; i < 3; i++)
            Native.SendLocalPush(firstId + i, FirstForBeginners + i, (i + 1) * 3 * TimeSpan.SecondsPerHour);
    }

    /// <summary>Twice on each of three days, then on the evenings of four weekends.</summary>
    static IEnumerable<DateTime> GiftTimes()
    {
        var earliest = Time.LocalNow + GiftsBeginAfter;
        var sunday = earliest.Date.AddDays(-(int)earliest.DayOfWeek);
        var times = Daily(earliest.Date, 3, Morning, Evening)
            .Concat(Weekends.Select(day => sunday.AddDays(day).AddHours(Evening)));
        DateTime last = default;
        foreach (var time in times)
            if (time >= earliest && time > last) yield return last = time;
    }

    static bool IsBox(Item gift) => (KZMType)IDHelper.GetType(gift.id) == KZMType.Gacha;

    static void AnnounceGift(int id, Item gift, DateTime time)
    {
        string when = Localization.Get(time.Hour == Morning ? "1589 this morning" : "1590 this evening");
        string message = IsBox(gift)
            ? Localization.Format("1588 {0} surprise gifts are...", gift.count, when)
            : Localization.Format("1587 {0} x{1} is waiting {2}!", AssetHelper.GetName(gift.id), gift.count, when);
        Native.SendLocalPush(id, Localization.Get("786 Your resort is waiting"), message, SecondsUntil(time));
    }

    /// <summary>What the player is to get on coming back in time. A box is opened now.</summary>
    static AZRequestData Prepare(Item gift, int level, DateTime time) =>
        new AZRequestData().AddNumber("id", IsBox(gift) ? Unbox(gift.id, level) : gift.id).AddNumber("count", gift.count)
            .AddNumber("start", time.Ticks).AddNumber("end", (time + GiftWaits).Ticks);

    static int Unbox(int box, int level) =>
        AssetHelper.SelectID(level, box) is >= 1 and var drawn
            ? drawn
            : GameDatabase.Instance.building_shards.GetRandom()!.id;

    /// <returns>Whether these reminders take the place of the gifts'.</returns>
    static bool InviteToAnniversary()
    {
        const KZMEvent Board = KZMEvent.ANNIVERSARY_ATTENDANCE;
        const long Day = TimeSpan.MillisecondsPerDay;
        long now = SyncTimeControl.Calendar.epoch_now, start = EventManager.Instace.anniversary_3rd_start;
        long end = start + AnniversaryDays * Day;
        if (now < start || end < now) return false;
        if (GameSparksContents.Instance.attendance.GetCount(Board) >= EventHelper.GetTotalRewardCount(Board))
            return false;
        if (!GameDatabase.Instance.local_notifications.Exists(row => row.id == AnniversaryText)) return false;

        var from = EventHelper.CheckReward(Board) ? Time.LocalNow.Date.AddDays(1) : Time.LocalNow;
        var until = Time.LocalNow.AddMilliseconds(end - now);
        int id = FirstAnniversary;
        var times = Daily(Time.LocalNow.Date, AnniversaryDays, 12, 20);
        foreach (var time in times.Where(time => time >= from && time < until))
            Native.SendLocalPush(id++, AnniversaryText, SecondsUntil(time));
        return id > FirstAnniversary && now / Day + 1 != end / Day;
    }

    static IEnumerable<DateTime> Daily(DateTime first, int days, params int[] hours) =>
        Enumerable.Range(0, days).SelectMany(day => hours.Select(hour => first.AddDays(day).AddHours(hour)));

    static long SecondsUntil(DateTime time) => (long)(time - Time.LocalNow).TotalSeconds;
}
