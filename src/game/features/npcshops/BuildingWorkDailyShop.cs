using Engine;
using USER;

namespace TOWN;

/// <summary>An offer that can be drawn anew once it is sold out, each time for more.</summary>
public abstract class DailyOffer : ShelfOffer
{
    public bool soldout;
    /// <summary>How often the slot was drawn anew today.</summary>
    public int refresh_count;

    public override bool IsSoldOut => soldout;
    public abstract CostData RerollCost { get; }
}

/// <summary>A shop whose offers are drawn on the device once a day, and saved with the building.</summary>
public abstract class BuildingWorkDailyShop : BuildingWorkFeature
{
    /// <summary>The next renewal, in epoch seconds; 0 renews at the next check.</summary>
    [Runtime] public long refresh_time;

    protected static long Now => SyncTimeControl.Calendar.EpochSeconds;

    /// <summary>In the order of the shelves.</summary>
    public abstract IReadOnlyList<DailyOffer> Offers { get; }

    public override bool IsSerialize() => true;

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddNumber("refresh_time", refresh_time);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        refresh_time = stream.GetLong("refresh_time") ?? 0;
    }

    public static long GetRefreshTime() => DayCount.EndOfUtcDay;
    public int GetLeftTime() => (int)(SyncTimeControl.Calendar.EpochResetTime - Now);

    public bool IsOver => refresh_time != GetRefreshTime();

    /// <summary>True once for each day: it also sets the next renewal.</summary>
    public bool NeedRefresh()
    {
        if (!IsOver) return false;
        refresh_time = GetRefreshTime();
        return true;
    }

    /// <summary>Draws the day's offers.</summary>
    public abstract void Clear();

    /// <summary>Draws one slot anew.</summary>
    /// <returns>False when there is nothing to draw: the slot stays as it is.</returns>
    public abstract bool Reroll(DailyOffer slot);

    protected static bool InSeason(int id) =>
        UIPopupShelfShop.BuildingOf(id) is not { } made || EventManager.Instace.CheckBuilding(made);
}
