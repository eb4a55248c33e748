using System.Numerics;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>A building site. It keeps nothing itself: the player's construction list says when it ends.</summary>
public class BuildingWorkInstall : BuildingWork
{
    Construct.ITEM? item;

    static long Now => SyncTimeControl.Instance.date_time_now;

    public bool IsInstalling() => Now < item?.time;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        item = User.me.construct.Find(b.Index);
    }

    public override void Load()
    {
        base.Load();
        SceneTownWidget.Instance.AddTimer(building.Object, mark, item!.time, item.duration, building);
    }

    public override void OnConstruct(bool isRebuild) => Object.ScaleFrom(Object.Scale with { Y = .1f }, .6f).Eased(Ease.OutBack);
    public override void OnDemolish() { }

    protected override void Update()
    {
        // One in the hand ends when it is put down.
        if (item == null || IsInstalling() || !building.Landed) return;
        if (SceneTown.objectSelected.Value == building) SceneTown.BuildingLandUnselect();
        building.Init(building.ID, true);
        GameEvent.Publish(BUILDING_BUILD_WORKING_COMPLETE, building.ID, 1);
    }

    public override SceneObject? OpenPopup()
    {
        var popup = UIPopupQuickTime.Popup();
        popup.Open(item!.time, TimeControl.Instance.toCash, Finish, Localization.Get("41 Construction"), building.data!.name,
            building.data.resource, 0, LogCash);
        return popup.Object;
    }

    /// <summary>Pays for the rest of the time without asking.</summary>
    public void QuickBuilding()
    {
        int price = UIPopupBase.IsTutorial ? 0 : TimeControl.Instance.toCash(item!.time - Now);
        if (!AssetHelper.CheckCurrency(KZMType.BlueStone, price)) return;
        GameEvent.Publish(CASH_USE, count: price);
        Finish();
        LogCash(price);
    }

    void Finish() => User.me.construct.SetTime(building.Index, Now);

    void LogCash(int cash) => Cash.Log(cash, "건물 건설 즉시완료", building.ID, this);
}

/// <summary>What moves on a site for as long as somebody builds there; in power saving, nothing.</summary>
public class SiteWork : Component
{
    List<Particles> chips = [];

    // A building gets its place only after its model.
    protected override void Start()
    {
        if (OPTION.OptionFlow.IsSavingPower) return;
        var place = Object.WorldPosition;
        Object.Add(new ClipPlayer { Clip = "build", Offset = Scatter.Of((int)place.X, (int)place.Z, 0) });
        chips = Get<Model>()!.AddEffects("chips");
    }

    /// <summary>The mallet has hit its post (content/clips/building.clips).</summary>
    void OnStrike() => chips.ForEach(each => each.Play());
}

/// <summary>The wrapping of a building that is finished. A tap opens it.</summary>
public class BuildingWorkComplete : BuildingWork
{
    const float Lingers = 2.5f;

    readonly List<SceneObject> hidden = [];
    NPCWidget? widget;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        ShowBuilding(false);
        if (SceneTown.owner && widget == null)
            widget = SceneTownWidget.Instance.Add("land_finish", Object, mark, _ => Open(), bubble => bubble.Reset());
    }

    public override bool HasCompletedWork() => SceneTown.owner;

    public override void CompletedWork()
    {
        if (widget != null) widget.OnClick();
    }

    void Open()
    {
        if (User.me.construct.Find(building.Index) is not { } entry) return;
        SoundManager2.Instance.Play("upgrade_3");
        User.me.construct.Remove(building.Index);
        building.construct = null;
        widget = null;
        ShowBuilding(true);
        var work = building.goWork = building.goCenter!.Get<BuildingWork>()!.GetReference(building.Index);
        work.Init(building);
        work.Load();
        work.CompletedInstall();
        building.ChangeSate();
        GuestHelper.SetReactionGuest(building, Dice.Range(4, 8));
        building.AnnounceBuilding();
        GameEvent.Publish(BUILDING_COMPLETE, building.ID, 1);
        if (entry.repair && GameDatabase.Instance.building_systems.Find(row => row.products.Contains(building.ID)) is { } damaged)
            GameEvent.Publish(BUILDING_REPAIRS_COMPLETED, damaged.id, 1);
        // The count of all comes last: before the gain it would have the building in it already.
        building.AnnounceScore();
        GameEvent.Publish(DECO_SCORE_CALC);
        Complete();
        Object.Destroy(Lingers);
        SoundManager2.Instance.Play("applause");
    }

    /// <summary>The wrapping flies off in confetti and the building springs up.</summary>
    public void Complete()
    {
        Get<Collider>()!.Enabled = false;
        Object.MoveLocalTo(Vector3.UnitY * 3, .45f);
        Object.ScaleTo(.001f, .45f).Eased(Ease.InQuad).OnFinished(() => Get<Model>()!.Enabled = false);
        ThrowConfetti(Lingers + 1);
        building.goCenter!.ScaleFrom(new(.7f, .4f, .7f), .9f).Eased(Ease.OutElastic);
    }

    // With the ship at its pier or the plane on its field, which are models of their own.
    void ShowBuilding(bool shown)
    {
        if (Object.Parent!.Get<Model>() is { } model) model.Enabled = shown;
        if (!shown) hidden.AddRange(Object.Parent.Children.Where(part => part != Object && part.Active && part.GetBelow<Model>() != null));
        hidden.ForEach(part => part.Active = shown);
    }
}
