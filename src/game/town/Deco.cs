using Engine;

namespace TOWN;

/// <summary>A decoration that stands in a fixed slot instead of on the grid. Its object's name ends in its id.</summary>
public class Deco : Selectable
{
    static readonly Color MayBeFilled = new(1, .72f, .66f), Waits = new(.75f, .75f, .75f);

    public long Index;
    /// <summary>The player level from which the slot can be used.</summary>
    public int rank;
    [Runtime] public bool active = true;
    [Runtime] public BuildSlotData? data;

    /// <summary>Puts a decoration here; null when there is none with this id.</summary>
    public static Deco? Place(SceneObject place, int id, long index, int rank)
    {
        if (GameDatabaseSearch.Building(id) is not { } building) return null;
        place.Name = $"building_{id}";
        Model.Make(building.resource, place).AddCollider();
        var deco = place.GetOrAdd<Deco>();
        (deco.Index, deco.rank) = (index, rank);
        deco.Init();
        return deco;
    }

    public void Init() => (ID, data) = (StringUtility.GetIndex(Name), GameDatabase.Instance.build_slots.Find(slot => slot.id == Index));
    public void Show(bool show) => Object.GetAllBelow<Model>().ForEach(model => model.Enabled = show);
    public bool IsOpen() => data != null && data.list.Contains(ID);

    /// <summary>An empty slot can be filled once its parent is, and shows by its colour whether that is so.</summary>
    public void Open()
    {
        active = true;
        if (data is not { parent: > 0 } || IsOpen()) return;
        active = SceneTown.Instance.FindDecoIndex(data.parent)?.IsOpen() ?? false;
        foreach (var model in Object.GetAllBelow<Model>()) model.Tint = active ? MayBeFilled : Waits;
    }

    public override SceneObject? OpenPopup()
    {
        if (UserHelper.GetRank() >= rank && active) UIPageDecoMode.Instance.Open(this);
        return null;
    }

    public override void Select(bool long_press)
    {
        string? refusal = UserHelper.GetRank() < rank ? Localization.Format("220 Opens at level {0}.", rank)
            : active ? null : Localization.Get("edit.slot.closed");
        if (refusal == null)
        {
            GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SELECT, (int)Index, 1);
            return;
        }
        UIToast.Message(refusal, Object);
        SceneTown.BuildingLandUnselect();
    }
}

/// <summary>Shows the one of its stages that belongs to a level.</summary>
public class Crop : Component
{
    public STAGE[] stage = [];

    [Record]
    public class STAGE
    {
        public int level;
        public SceneObject @object = null!;
    }

    public void Set(int level) => Array.ForEach(stage, one => one.@object.Active = one.level == level);
}
