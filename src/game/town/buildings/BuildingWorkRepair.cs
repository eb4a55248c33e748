using System.Numerics;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>A damaged building. Once the story allows it the player pays and waits, and it becomes the first of its row's products.</summary>
public class BuildingWorkRepair : BuildingWork
{
    public int chapter_id, chapter_index;
    /// <summary>Until it can be repaired, a tap tells what it will be.</summary>
    public bool preview;
    /// <summary>The level of the repaired building counts too.</summary>
    public bool check_rank_product = true;
    public bool longpress_after_install;

    bool available;
    Construct.ITEM? item;

    public BuildingSystemData Data => (BuildingSystemData)building.data!;
    /// <summary>The end of the repair; 0 while none runs.</summary>
    public long time => item?.time ?? 0;
    public bool Available => available || CheckChapter() || CheckChapterBuilding();

    /// <summary>From which it can be repaired.</summary>
    public int Level => Math.Max(Data.level, GetCompleteData().level);
    protected bool LacksLevel => UserHelper.GetRank() < Level;
    /// <summary>Whatever the story says, something else has to come first. A repair that runs is past that.</summary>
    protected virtual bool HeldBack => item == null && LacksLevel;
    static long Now => SyncTimeControl.Instance.date_time_now;

    public BuildingData GetCompleteData() => check_rank_product ? GameDatabaseSearch.Building(Data.products[0])! : Data;
    public bool CheckChapter() => User.me.chapter.Exists(chapter_id) && User.me.chapter.GetIndex(chapter_id) >= chapter_index;
    public bool CheckChapterBuilding() => ChapterHelper.CheckBuilding(building.ID);

    public override bool IsSerialize() => true;
    public override bool CanStorage() => false;
    public override void LongPress() { }
    public override void Save(IData stream) => stream.AddBoolean("available", available);
    public override void Load(IData stream) => available = stream.GetBoolean("available") ?? false;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        Fix();
    }

    public override void Load()
    {
        base.Load();
        item = User.me.construct.Find(building.Index);
        GameEvent.Receive(BUILDING_REPAIRS_AVAILABLE).Where(unlocked => unlocked.id == building.ID).Subscribe(_ => Unlock()).AddTo(this);
        GameEvent.Receive(RANK_UP, CHAPTER_NEXT, TOWNRANK_UP, BUILDING_BUILD, LOAD_COMPLETE).Subscribe(_ => UpdateWidget()).AddTo(this);
        UpdateObject();
        UpdateWidget();
    }

    void Unlock()
    {
        available = true;
        UpdateWidget();
        Save(false);
    }

    public void UpdateObject()
    {
        if (time < 1) return;
        if (longpress_after_install) building.Add(Selectable.Attribute.LONGPRESS);
        var scaffold = Model.Make("building_install_3x3", Object).Object;
        scaffold.Scale = new Vector3(Data.x, (Data.x + Data.y) / 2f, Data.y) / 3;
        scaffold.Layer = Object.Layer;
        scaffold.Add(new SiteWork());
    }

    public virtual void UpdateWidget()
    {
        if (item != null) SceneTownWidget.Instance.AddTimer(building.Object, mark, item.time, item.duration, building);
        else if (Available && !HeldBack)
            SceneTownWidget.Instance.Add("building_repair", building.Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
        ChangeState();
    }

    public void ChangeState() => TownState.Instance.SetValue(TownStateID.BUILDING_CAN_BE_REPAIRED, time < 1 && Available, about: building.ID);

    public override SceneObject? OpenPopup()
    {
        if (item == null) return Available ? UIPopupRoot.Instance.Open("town_repair", this) : preview ? OpenPreview() : null;
        var popup = UIPopupQuickTime.Popup();
        popup.Open(time, TimeControl.Instance.toCash, () => User.me.construct.SetTime(building.Index, Now), Localization.Get("41 Construction"),
            Localization.Format("repair.working", GetCompleteData().name), GetCompleteData().resource, 0,
            cash => Cash.Log(cash, "기본건물 건설 즉시완료", building.ID, this));
        return popup.Object;
    }

    protected SceneObject? OpenPreview() => UIPopupRoot.Instance.Open("town_content_preview", building.ID);

    /// <summary>Starts the repair, which has been paid for.</summary>
    public void Build()
    {
        User.me.construct.Add(building.Index, SyncTimeControl.Instance.AddSecond(Data.time), true, Data.time * TimeSpan.TicksPerSecond);
        item = User.me.construct.Find(building.Index);
        GameEvent.Publish(BUILDING_BUILD_WORKING_START, building.ID, 1);
        UpdateObject();
        UpdateWidget();
    }

    protected override void Update()
    {
        if (item == null || Now < item.time || !SceneTown.done) return;
        if (SceneTown.objectSelected.Value == building) SceneTown.BuildingLandUnselect();
        // Its record would be read by the behaviour that follows it.
        OnDemolish();
        building.Init(Data.products[0], true);
        building.Save();
        GameEvent.Publish(BUILDING_BUILD_WORKING_COMPLETE, building.ID, 1);
    }
}

/// <summary>Below its level it cannot even be selected.</summary>
public class BuildingWorkRepairByChapter : BuildingWorkRepair
{
    public override void Load()
    {
        base.Load();
        if (GameDatabase.Instance.chapter_subs.Find(row => row.id == building.ID) is { } sub) chapter_id = sub.id;
    }

    public override bool HasCompletedWork() => HeldBack;

    public override void CompletedWork()
    {
        if (!LacksLevel) return;
        if (preview) OpenPreview();
        else UIToast.Message($"{GetCompleteData().name}:{Localization.Format("220 Opens at level {0}.", Level)}", Object);
    }
}

/// <summary>It also waits for so many bungalows.</summary>
public class BuildingWorkBungalowRepair : BuildingWorkRepairByChapter
{
    public int check_install_count;

    /// <summary>No more than the town's rank allows.</summary>
    int Wanted => Math.Min(check_install_count, BuildingHelper.GetBuildTotal(UserHelper.GetRank(), UserHelper.GetTownRank(), Data.products[0]));

    protected override bool HeldBack => base.HeldBack || time == 0 && !CheckInstallCount();

    public bool CheckInstallCount() => SceneTownGroup.Instance.bungalow.GetComponent<ECS.BuildingWorkBungalow>().Length >= Wanted;

    public override void CompletedWork()
    {
        if (LacksLevel) base.CompletedWork();
        else UIToast.Message(Localization.Format("repair.bungalows", Wanted), Object);
    }
}

/// <summary>A damaged building that is mended at once and for nothing.</summary>
public abstract class BuildingWorkFreeRepair : BuildingWork
{
    public override void Init(BuildingBase b)
    {
        base.Init(b);
        Fix();
    }

    protected void Become(int id)
    {
        if (SceneTown.objectSelected.Value == building) SceneTown.BuildingLandUnselect();
        OnDemolish();
        building.Init(id, true);
        building.Construct(false);
        building.Save();
        building.AnnounceBuilt();
        GameEvent.Publish(DECO_SCORE_CALC);
        Particles.Make("sparkle", building.Object).Object.Destroy(5);
    }
}

/// <summary>It is mended when a parcel opens.</summary>
public class BuildingWorkRepairByOpenLand : BuildingWorkFreeRepair
{
    /// <summary>Its look before the parcel's work is done, and after.</summary>
    public SceneObject[] _objects = [];
    public int land_id;

    public override void Load()
    {
        base.Load();
        // In a town that is still loading, the parcel may not know its state yet.
        (SceneTown.done ? Observable.Return(0) : GameEvent.onLoadComplete.Take(1))
            .Subscribe(_ => SceneTown.Instance.FindGround(land_id)?.state.Subscribe(Follow).AddTo(this)).AddTo(this);
    }

    void Follow(Land.STATE state)
    {
        if (state == Land.STATE.OPEN) Become(((BuildingSystemData)building.data!).products[0]);
        else if (_objects is [var idle, var ready])
        {
            idle.Active = state < Land.STATE.READY;
            ready.Active = state == Land.STATE.READY;
        }
    }
}

/// <summary>It is mended by a tap.</summary>
public class BuildingWorkBroken : BuildingWorkFreeRepair
{
    public int building_id;

    public override bool HasCompletedWork() => true;

    public override void CompletedWork() =>
        SceneTownWidget.Instance.Press("service_repair", building.Object, mark, Mend);

    void Mend()
    {
        Become(building_id);
        building.Object.PunchScale(new(.7f), .3f, vibrato: 5);
        SoundManager2.Instance.Play("upgrade_1");
    }
}
