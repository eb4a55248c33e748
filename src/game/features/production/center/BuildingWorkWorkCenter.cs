using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The building in which workshops run off the map, and from which the other map's factories are reached.
/// </summary>
public partial class BuildingWorkWorkCenter : BuildingWorkFeature
{
    const int CHAPTER_ID = 930001, StepsToOpen = 2;
    const string Notice = "notice", Refill = "building_refill";

    /// <summary>The scene of the main island brings this factory; no record needs to name it.</summary>
    static readonly GameSparksWorkCenter.Entry Harvest = new(id: BuildingIds.HarvestWorkshop, index: 10);

    /// <summary>Seconds that a refresh waits for further ones.</summary>
    public float processing_wait_time = 1;

    double next_processing_time = double.MaxValue;

    /// <summary>The bubble that is shown; empty for none.</summary>
    public string WidgetName { get; private set; } = "";
    public bool HasCompleteItem => WidgetName == Notice;

    static GameSparksWorkCenter Center => GameSparksContents.Instance.work_center;
    static IEnumerable<BuildingWorkFactoryBase> Finished => Center.Works.OfType<BuildingWorkFactoryBase>().Where(work => work.HasFinishedGoods);

    bool LacksLevel => UserHelper.GetRank() < building.data!.level;

    public override bool HasCompletedWork() => LacksLevel || User.current.chapter.GetIndex(CHAPTER_ID) < StepsToOpen;

    /// <summary>At the tab where goods wait. If that is both or none, at the last one.</summary>
    public override SceneObject? OpenPopup() => GameSparksWorkCenter.OpenPopup(
        Finished.Select(work => work is BuildingWorkFactory ? UIPopupProductManager.FactoryTab : UIPopupProductManager.WorkshopTab)
            .Distinct().ToList() is [var only] ? only : -1);

    public void Focus() => SceneTown.Instance.Focus(building);

    public override void CompletedWork() => UIToast.Message(LacksLevel
        ? $"{building.data!.name}:{Localization.Format("220 Opens at level {0}.", building.data.level)}"
        : Localization.Get("476 Continue the story first."));

    protected override void Awake()
    {
        Broker.Receive<Message>().Subscribe(OnMessageReceived).AddTo(this);
        GameEvent.onLoadComplete.Subscribe(_ => RefreshWidget()).AddTo(this);
        GameEvent.Receive(BUILDING_COMPLETE, RANK_UP, CHAPTER_NEXT).Subscribe(_ => RefreshWidget()).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        User.me.map_state.AddShare(building.Index);
        Visit();
        foreach (var factory in FactoriesElsewhere()) Center.MakeObject(factory);
    }

    public override void Visit()
    {
        Center.SetBuildingWork(this);
        Center.OnLoadBuilding();
    }

    static IEnumerable<GameSparksWorkCenter.Entry> FactoriesElsewhere()
    {
        var layout = UserHelper.GetTown(1 - SceneTown.map_id).data;
        var kinds =
            GameDatabase.Instance.building_products.Where(kind => kind is { sub_category: 0, EnableCurrentMap: false });
        foreach (var kind in kinds)
        {
            if (kind.id == Harvest.id) yield return Harvest;
            foreach (string index in layout.GetData($"{kind.id}")?.BaseData.Keys ?? [])
                yield return new(kind.id, long.Parse(index));
        }
    }

    protected override void Update()
    {
        if (Time.Now < next_processing_time) return;
        next_processing_time = double.MaxValue;
        RefreshWidget();
    }

    public void RefreshWidget()
    {
        if (building == null || !SceneTown.owner || building.GetState() != BuildingBase.STATE.DONE) return;
        if (Finished.Any()) ActiveWidget(Notice);
        else if (Center.Has_empty_slot && !HasCompletedWork()) ActiveWidget(Refill);
        else DeactiveWidget();
    }

    public void ActiveWidget(string name)
    {
        WidgetName = name;
        SceneTownWidget.Instance.Add(name, Object, mark, _ => OnSelectWidget());
    }

    void OnSelectWidget()
    {
        if (HasCompletedWork()) CompletedWork();
        else SceneTown.Instance.BuildingSelect(building);
    }

    public void DeactiveWidget()
    {
        WidgetName = "";
        SceneTownWidget.Instance.Remove(Object);
    }
}

/// <summary>The HUD's way to the work center, marked while goods wait inside.</summary>
public class WORK_CENTER : QUICK
{
    public override bool NeedsPlayer() =>
        building != null && building.goWork is BuildingWorkWorkCenter { HasCompleteItem: true };
}
