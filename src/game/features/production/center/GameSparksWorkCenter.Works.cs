using System.Numerics;
using Engine;
using TOWN;
using static TOWN.BuildingWorkWorkCenter;

// The living works of the loaded town's center. One whose town is gone counts as absent.
public partial class GameSparksWorkCenter
{
    /// <summary>A place in a layout is the tile's index times this, and the direction.</summary>
    const int Directions = 10;

    readonly Dictionary<long, BuildingWork> works = [];
    BuildingWorkWorkCenter? building_work;

    public IEnumerable<BuildingWork> Works => works.Values.Where(work => work != null);
    /// <summary>The workshop that is being given a place on the map.</summary>
    public BuildingWork? work_selected { get; private set; }

    public BuildingWorkWorkCenter? Building_work =>
        building_work != null ? building_work : building_work = Tell(MESSAGE_ACTION.FIND).buldingWork;

    SceneObject Root => building_work != null ? building_work.building.Object : Object;

    static Message Tell(MESSAGE_ACTION action) => GetNewMessage().Send(action);

    public bool Exists(long index) => Find(index) != null;
    public BuildingWork? SelectWork(long index) => work_selected = Find(index);

    /// <summary>A work that runs inside, else a factory of the town.</summary>
    public BuildingWork? Find(long index) => works.TryGetValue(index, out var work) && work != null
        ? work
        : GetMarketList().Find(factory => factory.building.Index == index);

    public List<BuildingWorkProduct4> GetProductList() =>
        [.. List.Select(entry => Find(entry.index)).OfType<BuildingWorkProduct4>()];

    public static List<BuildingWorkFactory> GetMarketList() => SceneTownGroup.Instance == null ? [] :
        [.. SceneTownGroup.Instance.factory.GetComponent<TOWN.ECS.BuildingWorkFactory>()
            .Select(member => member.work).Where(work => work != null)];

    /// <summary>The finished workshops that stand in the town.</summary>
    public List<BuildingWorkProduct4> GetRegisterableProductList() =>
        [.. SceneTownGroup.Instance.product.GetComponent<TOWN.ECS.BuildingWorkProduct>().Select(member => member.work)
            .Where(work => work != null && work.building.GetState() == BuildingBase.STATE.DONE)
            .Where(work => !Exists(work.building.Index)).OrderBy(work => work.building.ID)];

    public void SetBuildingWork(BuildingWorkWorkCenter center)
    {
        building_work = center;
        foreach (var work in Works) Adopt(work);
    }

    public void OnLoadBuilding()
    {
        foreach (var entry in List) MakeObject(entry);
    }

    /// <summary>Starts a workshop or factory inside the center, unless it runs there already.</summary>
    public void MakeObject(Entry entry)
    {
        if (GameDatabaseSearch.Building(entry.id) is not BuildingProductData) return;
        if (works.GetValueOrDefault(entry.index) != null) return;
        RedgisterRefrence(entry.index, BuildingInside.Make(entry.id, entry.index, Root));
    }

    public bool RedgisterRefrence(long index, BuildingWork work)
    {
        if (works.GetValueOrDefault(index) != null) return false;
        works[index] = work;
        Adopt(work);
        return true;
    }

    static SceneObject ObjectOf(BuildingWork work) =>
        work.building is BuildingInside inside ? inside.Object : work.Object;

    void Adopt(BuildingWork work)
    {
        ObjectOf(work).SetParent(Root, keepWorld: false);
        ObjectOf(work).ResetLocal();
    }

    public bool RemoveObject(long index)
    {
        if (!works.Remove(index, out var work)) return false;
        if (work == null) return true;
        // Without a parent the town's questions pass it over at once.
        CommonUtility.Detach(ObjectOf(work));
        ObjectOf(work).Destroy();
        return true;
    }

    /// <summary>Shows a workshop on the place that it has been given in the town again.</summary>
    public static void Rebuild(int id, long index, int position)
    {
        var building = SceneTown.Instance.MakeBuilding(index);
        building.Load(id, index, position / Directions, position % Directions);
        building.Init(id, true);
        building.RaiseDust();
        building.AnnounceBuilt(scored: building.data!.town_exp);
        SoundManager2.Instance.Play("pop_3");
        GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SCORE_CALC);
    }

    /// <summary>The free place nearest to the center, as the town's layout writes it.</summary>
    int? FindPlace(BuildingData workshop)
    {
        var grid = SceneTown.Instance.grid;
        int layer = BuildingHelper.GetLayer(workshop.category, workshop.sub_category);
        var free = grid.Cells.Where(cell => grid.IsVacant(workshop.area, layer, 0, 0, new(cell.x, cell.y), new(workshop.x, workshop.y)));
        var nearest = free.Select(cell => (Grid.CELL?)cell)
            .MinBy(cell => Vector3.Distance(grid.Map.Middle(cell!.Value.x, cell.Value.y), Root.WorldPosition));
        return nearest?.index * Directions + (int)Building.DIRECTION.SOUTH;
    }

    public void ClearProduct() => List.ForEach(entry => RemoveObject(entry.index));

    public void Clear()
    {
        ClearProduct();
        works.Clear();
    }

    public void ChangeID(long from, long to)
    {
        if (works.ContainsKey(to) || !works.Remove(from, out var work)) return;
        works[to] = work;
        work.Name = $"work_{work.GetType().Name}_{to}";
    }

    /// <param name="tab">-1 keeps the one that was shown last.</param>
    public static SceneObject? OpenPopup(int tab) => UIPopupRoot.Instance.Open("town_product_manage", tab);

    public static SceneObject? OpenPopupWithFocus(int tab)
    {
        Tell(MESSAGE_ACTION.FOCUS);
        return OpenPopup(tab);
    }
}
