using Engine;
using USER;

namespace TOWN;

/// <summary>
/// The mine. It keeps the shaft and the fuel: the player's bells, and one more for every few minutes.
/// </summary>
public class BuildingWorkMine : BuildingWork
{
    const int Chapter = 290001, StepsBeforeOpening = 6, FuelFullPush = 3;

    public int minPerCharge = 3, maxFuel = 60;
    /// <summary>"timestamp", and the dig game's "player" and "map".</summary>
    [Runtime] public IData? data;

    int BUILDING_MINE_CAN_BE_PLAY;

    static int Bells => AssetHelper.GetCount(MineGame.FUEL_ID);
    static long Now => SyncTimeControl.Instance.date_time_now;

    /// <summary>When the recharge began, in ticks of the server's clock. A mine that was never used is full.</summary>
    public long TimeStamp => data?.GetLong("timestamp") ?? 0;
    long ChargeTicks => minPerCharge * TimeSpan.TicksPerMinute;
    long Charging => Math.Max(0, Now - TimeStamp);

    public int Fuel => Bells >= maxFuel ? Bells : (int)Math.Min(Bells + Charging / ChargeTicks, maxFuel);
    public int SecondsToNextFuel => minPerCharge * 60 - (int)(Charging % ChargeTicks / TimeSpan.TicksPerSecond);

    public int GetHighestRecordDistance() => DepthIn(data);

    /// <summary>The same for a mine that is not shown; 0 for anything else.</summary>
    public static int DepthInRecord(long index) => DepthIn(User.me.work.Get(index)?.GetData("data"));

    static int DepthIn(IData? data) => data?.GetData("player")?.GetInt("highest_record_y") ?? 0;

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        BuildingHelper.LowBatteryMode(Object);
        BUILDING_MINE_CAN_BE_PLAY = TownState.Instance.GetHandle(TownStateID.BUILDING_MINE_CAN_BE_PLAY);
    }

    public override void Load()
    {
        base.Load();
        building.Carry(new ECS.BuildingWorkMine(building as Building, this));
        data ??= new GameSparksData();
        ChangeState();
    }

    public override void Save(IData stream) => stream.AddData("data", data ??= new GameSparksData());
    public override void Load(IData stream) => data = stream.GetData("data");

    /// <summary>Books the fuel that has recharged as bells. The next one is as far as it was: whoever digs every few minutes gets them all.</summary>
    public void Flush()
    {
        long begun = Fuel < maxFuel ? Charging % ChargeTicks : 0;
        AddBells(Fuel - Bells);
        (data ??= new GameSparksData()).AddNumber("timestamp", Now - begun);
    }

    /// <summary>
    /// Does the same for a mine on the map that is not shown. Else the clock that has gone on there would take what the player is given as its own.
    /// </summary>
    public static void FlushInRecord()
    {
        if (Maps.Find(place => place.Does<BuildingWorkMine>()) is not { IsBuilt: true } place) return;
        var mine = BuildingModels.KindOf(place.Data).Get<BuildingWorkMine>()!;
        User.me.work.Add(place.Index);
        var record = User.me.work.Get(place.Index)!;
        mine.data = record.GetData("data");
        mine.Flush();
        mine.Save(record);
        mine.data = null;
        Archive.Instance.WorkUpdate(place.Index);
    }

    public void Use(int amount)
    {
        if (Fuel >= maxFuel || Bells < 1) Flush();
        AddBells(-Math.Min(amount, Bells));
        GameEvent.Publish(GameEvent.BEHAVIOUR.BELL_UPDATE);
    }

    /// <summary>In the record and on the counter, without an event that would come back here.</summary>
    public static void AddBells(int count)
    {
        AssetHelper.AddCount(KZMType.Bell, count);
        if (SceneTownCurrency.Instance != null) SceneTownCurrency.Instance.Add(MineGame.FUEL_ID, count);
    }

    public void ChangeState() => TownState.Instance.SetValue(BUILDING_MINE_CAN_BE_PLAY, Bells > 0);

    bool HasLevel => UserHelper.GetRank() >= building.data!.level;

    public override bool HasCompletedWork() =>
        !HasLevel || User.current.chapter.GetIndex(Chapter) <= StepsBeforeOpening;

    public override void CompletedWork()
    {
        if (!HasLevel) UIToast.Message(Localization.Format("220 Opens at level {0}.", building.data!.level));
        else if (HasCompletedWork()) UIToast.Message(Localization.Get("476 Continue the story first."));
    }

    public override SceneObject? OpenPopup()
    {
        UIPageBase.fast = true;
        var popup = UIPopupRoot.Instance.Open("town_mine", this);
        UIPageBase.fast = false;
        return popup;
    }

    public override void SetNotification()
    {
        if (Fuel < maxFuel) Remind(FuelFullPush, Now + (maxFuel - Fuel) * ChargeTicks);
    }

    public override void SetNotification(IData record)
    {
        data = record.GetData("data");
        SetNotification();
        data = null;
    }

    public void ClearNotification() => NativeManager.Instance.CancelLocalPush(FuelFullPush);
}
