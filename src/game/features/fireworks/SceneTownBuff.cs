using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

public class SceneTownBuff : Component;

/// <summary>Takes away the player's buffs that have run out.</summary>
public class SceneTownBuffEnd : Component
{
    protected override void Start() => Observable.Interval(TimeSpan.FromSeconds(1)).Where(_ => SceneTown.done && SceneTown.owner)
        .Subscribe(_ => EndBuffs()).AddTo(this);

    /// <returns>Whether there were any.</returns>
    public static bool EndBuffs()
    {
        long now = SyncTimeControl.Instance.date_time_now;
        if (!User.me.buff.active.Exists(buff => buff.time <= now)) return false;
        BuffHelper.Remove(User.me, now);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUFF_UPDATE, count: 1);
        return true;
    }
}

/// <summary>A building that is loaded applies a new buff by itself. These shorten the saved timers of the town that is not shown.</summary>
public class SceneTownBuffBase : Component
{
    protected static long Now => SyncTimeControl.Instance.date_time_now;

    protected override void Awake() => GameEvent.onBuffUpdate.Subscribe(OnSubscribe).AddTo(this);

    public virtual void OnSubscribe(BuffData buff) { }

    /// <summary>The record of a building, if its map is not shown and the buff saves time.</summary>
    protected static IData? Unloaded(long index, BuffData buff, int map = Maps.Sunmere) =>
        SceneTown.map_id != map && buff.behaviour == BuildingUpgradeBuff.TIME_REDUCE ? User.me.work.Get(index) : null;
}

/// <summary>Shortens the flight of an aircraft once.</summary>
/// <param name="key">Under which its record notes that.</param>
public abstract class SceneTownBuffFlight(long index, int map, string key) : SceneTownBuffBase
{
    const int Delivering = 2;

    public override void OnSubscribe(BuffData buff)
    {
        if (Unloaded(index, buff, map) is not { } flight || flight.GetBoolean(key) == true || flight.GetInt("state") != Delivering) return;
        int whole = flight.GetInt("delivery_duration") ?? 0, shorter = BuffHelper.ReduceTimeInAirport(User.me, whole, Now);
        // A buff for something else must not use the one shortening up.
        if (shorter == whole) return;
        flight.AddBoolean(key, true).AddNumber("delivery_duration", shorter)
            .AddNumber("delivery_time", (flight.GetLong("delivery_time") ?? 0) - (whole - shorter) * TimeSpan.TicksPerSecond);
        Archive.Instance.WorkUpdate(index);
    }
}

public class SceneTownBuffAirport() : SceneTownBuffFlight(index: 4, Maps.Sunmere, "buffApplied");

/// <summary>All that starts a buff stands on Sunmere, so the helicopter's own map is never shown then.</summary>
public class SceneTownBuffHeliport() : SceneTownBuffFlight(index: 53, Maps.CoralHill, "buff_applied");

public class SceneTownBuffCruise : SceneTownBuffBase
{
    const int Index = 42, Travelling = 2, Trips = 4;

    public override void OnSubscribe(BuffData buff)
    {
        int whole = GameDatabase.Instance.json_data.cruise.travel_time;
        if (buff.target != Trips || Unloaded(Index, buff) is not { } port) return;
        if (port.GetInt("state") != Travelling || (port.GetLong("travel_time") ?? 0) < whole) return;
        port.AddNumber("travel_time", BuffHelper.ReduceTimeInCruise(User.me, whole, Now));
        Archive.Instance.WorkUpdate(Index);
    }
}

public class SceneTownBuffFishing : SceneTownBuffBase
{
    const int Index = 13;

    public override void OnSubscribe(BuffData buff)
    {
        if (Unloaded(Index, buff)?.GetDataList("botas")?.Count(Shorten) > 0) Archive.Instance.WorkUpdate(Index);
    }

    /// <summary>Whether the running buffs have brought its return forward.</summary>
    public static bool Shorten(IData boat)
    {
        long end = boat.GetLong("end_time") ?? 0;
        if (end < Now || GameDatabase.Instance.fishing.Find(row => row.index == boat.GetInt("point")) is not { } ground) return false;
        if ((boat.GetLong("send_time") ?? 0) == 0) boat.AddNumber("send_time", end - ground.time * TimeSpan.TicksPerMinute);
        long sooner = boat.GetLong("send_time")!.Value + BuffHelper.ReduceTimeInFishing(User.me, ground.time, Now) * TimeSpan.TicksPerMinute;
        if (sooner < end) boat.AddNumber("end_time", sooner);
        return sooner < end;
    }
}

public class SceneTownBuffProduct : SceneTownBuffBase
{
    public override void OnSubscribe(BuffData buff)
    {
        if (buff.target == BuffHelper.TARGET_BUILDING_PRODUCT) ReduceTimeRecipeInOtherTown();
    }

    /// <summary>Seconds; <paramref name="now"/> is in ticks.</summary>
    public static int ReduceTimeInProduct(RecipeData data, int id, long now) =>
        data.make_time - (int)MathF.Round(BuffHelper.ReduceTimeInProduct(User.me, id, now) * .01f * data.make_time);

    public static void ReduceTimeRecipeInOtherTown()
    {
        foreach (var maker in GameDatabase.Instance.building_products.Where(row => row.sub_category != 0))
            foreach (var (index, queue) in QueuesInOtherTown(maker.id))
                if (Chain(queue, maker.id)) Archive.Instance.WorkUpdate(index);
    }

    /// <summary>A workshop's time option has been raised: the running job gains by it, and so do those that wait.</summary>
    public static void ShortenForUpgradeInOtherTown(int maker)
    {
        foreach (var (index, queue) in QueuesInOtherTown(maker))
        {
            long sooner = 0;
            // What has been finished there meanwhile still stands in the record.
            var left = queue.FindAll(job => job.GetLong("Time") > SyncTimeControl.Instance.EpochSeconds);
            foreach (var job in left)
            {
                job.AddNumber("StartTime", (job.GetLong("StartTime") ?? 0) - sooner);
                // One that waits with the short time of a buff keeps that.
                if (job == left[0] || (job.GetLong("Duration") ?? 0) < 1)
                    sooner += BuildingWorkFactoryBase.GainOfRaise(maker, GameDatabaseSearch.Recipe(job.GetInt("ID") ?? 0));
                job.AddNumber("Time", (job.GetLong("Time") ?? 0) - sooner);
            }
            if (sooner > 0) Archive.Instance.WorkUpdate(index);
        }
    }

    static IEnumerable<(long Index, List<IData> Queue)> QueuesInOtherTown(int maker)
    {
        var town = UserHelper.GetTown() == User.me.town2 ? User.me.town3 : User.me.town2;
        foreach (string name in town.data.GetData($"{maker}")?.BaseData.Keys ?? [])
            if (long.TryParse(name, out long index) && User.me.work.Get(index)?.GetDataList("Working") is { } queue) yield return (index, queue);
    }

    /// <summary>Fixes the durations of the waiting jobs and sets each behind the one before. True when something has changed.</summary>
    static bool Chain(List<IData> queue, int maker)
    {
        bool changed = false;
        long? free = null;
        foreach (var job in queue)
        {
            if (GameDatabaseSearch.Recipe(job.GetInt("ID") ?? 0) is not { } recipe) continue;
            long end = job.GetLong("Time") ?? 0, duration = job.GetLong("Duration") ?? 0;
            if (free is not { } start)
            {
                if ((job.GetLong("StartTime") ?? 0) < 1) job.AddNumber("StartTime", end - (duration > 0 ? duration : recipe.make_time));
                free = end;
                continue;
            }
            long takes = duration > 0 ? duration : ReduceTimeInProduct(recipe, maker, Now);
            free = start + takes;
            changed |= takes != duration || free != end;
            job.AddNumber("StartTime", start).AddNumber("Duration", takes).AddNumber("Time", start + takes);
        }
        return changed;
    }
}

/// <summary>A row of icons for those of some buffs that are running.</summary>
public class BuffDisplayer : Component
{
    public SceneObject root = null!, item = null!;
    public Vector3 tooltip_offset;
    public List<int> buff_ids = [];

    readonly List<SceneObject> items = [];

    /// <summary>The lines that tell what a buff does, to be ended and shown.</summary>
    public static UIWidgetToolTip Tooltip(BuffData buff, long ticks) => Tooltip(buff, ticks, buff.value);

    static UIWidgetToolTip Tooltip(BuffData buff, long ticks, int value) => UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(buff.name).AddLine()
        .AddTime(Localization.Get("1203 Duration"), ticks).AddStatusValueRate(Localization.Get("1204 Effect"), value).AddLine()
        .AddDescription(StringUtility.ComplexFormat(buff.desc, value));

    protected override void Awake() => GameEvent.onBuffChange.Where(_ => Running).Subscribe(_ => Renew()).AddTo(this);

    protected override void OnEnable() => Renew();

    public bool CanActive() => buff_ids.Exists(UIBuffMark.CanActive);

    public void Renew()
    {
        item.Active = false;
        foreach (var (i, id) in buff_ids.Index())
        {
            if (i == items.Count) items.Add(item.Copy(root));
            (items[i].Name, items[i].Active) = ($"{id}", UIBuffMark.CanActive(id));
            items[i].GetWidgetHelper().SetAtlasImage("img_icon", BuffHelper.Find(id)?.resource);
        }
    }

    public void OnClick(SceneObject icon)
    {
        if (BuffHelper.GetActivedBuffList().Find(buff => $"{buff.id}" == icon.Name) is { Data: { } data } running)
            Tooltip(data, running.time - SyncTimeControl.Instance.date_time_now).End().Show(icon, tooltip_offset);
        else if (BuffHelper.BuffOfDay(StringUtility.GetID(icon.Name)) is { } today)
            Tooltip(BuffHelper.Find(today.id)!, TimeControl.LeftOfDay, today.count).End().Show(icon, tooltip_offset);
    }
}
