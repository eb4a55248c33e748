using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// A cable car, built in three stages. Each is the clearing of a parcel, with the price and the time of that parcel; the
/// finished line opens one more for nothing. The player's parcels say how far it is, besides the number of stages done.
/// </summary>
public class BuildingWorkCableCar : BuildingWork
{
    public enum STATE { IDLE, INSTALL, READY, OPEN }

    const int Stages = 3, FirstCar = 88, SecondCar = 89, FirstLargeParcel = 8;
    const float SecondScale = .97f, FenceLingers = 3;

    /// <summary>The parcel of each stage.</summary>
    public int[] ID = [];
    public int map;
    /// <summary>It is out of reach until one of these is open.</summary>
    public int[] pre_open_land = [];
    public int free_open_land_id;
    /// <summary>What stands there after so many stages.</summary>
    public SceneObject[] models = [];
    public SceneObject? fence_ready, fence_install;

    [Runtime] public SceneObject? fences;
    [Runtime] public int install_count;
    public readonly ReactiveProperty<STATE> state = new(STATE.IDLE);

    LandData? data;
    Routine? _works;

    static USER.Land Record => UserHelper.GetLand(User.current);
    static long Now => SyncTimeControl.Instance.date_time_now;
    static SceneTownWidget Bubbles => SceneTownWidget.Instance;

    /// <summary>The row of the stage that comes next; null when all are done.</summary>
    public LandData? Data => install_count >= Stages ? null
        : data ??= GameDatabase.Instance.lands.Find(row => row.type == map && row.id == ID[install_count]);

    USER.Land.WORK? Clearing => install_count < Stages ? Record.FindWork(ID[install_count]) : null;

    protected override SceneObject Shown => models[install_count];
    public override bool IsSerialize() => true;
    public override bool CanStorage() => false;
    public override void Save(IData stream) => stream.AddNumber("install_count", install_count);
    public override void Load(IData stream) => install_count = stream.GetInt("install_count") ?? 0;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        if (b.Index == SecondCar) Object.Scale = new(SecondScale);
        UpdateComponent();
    }

    public override void Load()
    {
        base.Load();
        GameEvent.Receive(LAND_OPEN).Subscribe(_ => AddRepairWidget()).AddTo(this);
        SetState();
        UpdateComponent();
        AddRepairWidget();
        Restart();
    }

    public override void Visit()
    {
        install_count = ID.Count(Record.IsOpen);
        SetState();
        UpdateComponent();
        Restart();
    }

    void Restart()
    {
        _works?.Stop();
        _works = StartRoutine(_Update());
    }

    public void SetState() => state.Value = install_count >= Stages ? STATE.OPEN
        : Clearing is not { } work ? STATE.IDLE : Now < work.time ? STATE.INSTALL : STATE.READY;

    public void UpdateComponent()
    {
        for (int i = 0; i < models.Length; i++) models[i].Active = i == install_count;
        if (install_count >= Stages && Get<Collider>() is { } box) box.Enabled = false;
    }

    public void AddRepairWidget()
    {
        if (SceneTown.owner && !IsClosed() && state.Value == STATE.IDLE)
            Bubbles.Add("building_repair", Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }

    public bool IsClosed() => pre_open_land.Length > 0 && !pre_open_land.Any(Record.IsOpen);

    IEnumerable<Item> Unpaid => Data!.material.Where(need => !UserHelper.GetLand().HasMaterial(ID[install_count], need.id));

    public bool IsLack() => !AssetHelper.HaveItem(Unpaid);

    /// <summary>Takes the price of the stage and starts its work.</summary>
    public void Unlock(bool force)
    {
        if (!force && IsLack()) UIToast.Message(Localization.Get("163 Not enough materials."));
        else if (!Land.HasRank(Data!)) UIToast.Message($"{Localization.Get("286 Your level or rank is too low.")}({Data!.rank})");
        else
        {
            foreach (var need in Unpaid.ToList()) GameEvent.Use(need.id, need.count);
            Record.AddWork(ID[install_count], SyncTimeControl.Instance.AddSecond(Data!.time));
            Restart();
        }
        SceneTown.BuildingLandUnselect();
    }

    public override SceneObject? OpenPopup()
    {
        if (install_count >= Stages) return null;
        if (Clearing is { } work) return OfferSpeedUp(work);
        var popup = UIPopupRoot.Activate<UIPopupLandOpen>("town_land_open")!;
        popup.OnLandOpenEvent = () =>
        {
            Unlock(false);
            SoundManager2.Instance.Play("repair_1");
        };
        popup.Setting(Data!, building.data);
        popup.Open();
        return popup.Object;
    }

    SceneObject OfferSpeedUp(USER.Land.WORK work)
    {
        var popup = UIPopupQuickTime.Popup();
        popup.Open(work.time, TimeControl.Instance.toCash, () => (work.time, Record.isChanged) = (Now, true), Localization.Get("480 Construction"),
            building.data!.name, "icon_build", work.id < FirstLargeParcel ? 2 : 1, cash => Cash.Log(cash, "케이블카 즉시완료", work.id, this));
        return popup.Object;
    }

    public override void Select()
    {
        base.Select();
        bool stays = SceneTown.owner && !IsClosed() && state.Value != STATE.READY;
        if (SceneTown.owner && IsClosed()) UIToast.Message(Localization.Get("396 Open a neighbouring area..."));
        else if (SceneTown.owner && !stays && Clearing?.time <= Now && _finished != null) _finished.OnClick();
        if (!stays) SceneTown.BuildingLandUnselect();
    }

    NPCWidget? _finished;

    /// <summary>The player has tapped the finished stage.</summary>
    public void Open()
    {
        if (state.Value != STATE.READY) return;
        SoundManager2.Instance.Play("upgrade_3");
        SoundManager2.Instance.Play("applause");
        int parcel = ID[install_count];
        Record.RemoveWork(parcel);
        if (Archive.player_id == User.me.info.player_id) OpenLand(parcel);
        install_count++;
        data = null;
        if (install_count >= Stages) Finish();
        else state.Value = STATE.IDLE;
        Save(false);
        Bubbles.Remove(Object);
    }

    void Finish()
    {
        state.Value = STATE.OPEN;
        if (!Record.IsOpen(free_open_land_id))
        {
            OpenLand(free_open_land_id);
            GameEvent.Publish(LAND_OPEN, free_open_land_id, 1);
            GameEvent.Publish(LAND_OPEN_SORT_COUNT, GameDatabase.Instance.lands.Find(row => row.id == free_open_land_id)!.sort, 1);
        }
        LogEventHelper.KPI_Cable_Car_Complete(building.Index == FirstCar ? "first" : "second");
    }

    static void OpenLand(int id)
    {
        Record.Open(id, true);
        GameEvent.Publish(LAND_OPEN_COUNT, 0, MissionHelper.OpenedParcels(SceneTown.map_id));
        if (SceneTown.Instance.FindLand(id) is not { } parcel) return;
        parcel.Load();
        if (Ground.Current != null) Ground.Current.Fell(id, parcel.Object.WorldPosition, FenceLingers * .6f, "dust");
    }

    IEnumerator _Update()
    {
        InstallFence(null);
        if (state.Value == STATE.OPEN || Clearing is not { } work) yield break;
        if (Now < work.time)
        {
            state.Value = STATE.INSTALL;
            if (SceneTown.owner) Bubbles.AddTimer(Object, mark, work.time, Data!.time * TimeSpan.TicksPerSecond, building);
            InstallFence(fence_install);
            while (Now < work.time || !SceneTown.done) yield return null;
        }
        state.Value = STATE.READY;
        if (SceneTown.owner) _finished = Bubbles.Add("land_finish", Object, mark, _ => Open());
        InstallFence(fence_ready);
        while (state.Value == STATE.READY) yield return null;
        Particles.Make("confetti", Object).Object.Destroy(FenceLingers);
        UpdateComponent();
        AddRepairWidget();
        yield return FenceLingers;
        InstallFence(null);
    }

    public void InstallFence(SceneObject? template)
    {
        if (fences != null) fences.Destroy();
        fences = template == null ? null : template.Copy(Object, active: true);
    }
}
