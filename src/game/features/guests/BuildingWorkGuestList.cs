using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The board that lists all orders. It bears a check mark while one of them can be served.</summary>
public class BuildingWorkGuestList : BuildingWork
{
    public override void Load()
    {
        base.Load();
        // An order also goes with its building, when that is upgraded or put away.
        GameEvent.Receive(GOODS_OBTAIN, GOODS_USE, STORAGE_UPDATE, GUEST_REQUEST_ADD, GUEST_KICK, BUILDING_SERVICE_UPGRADE_START, BUILDING_STORAGE)
            .DelayFrame(1).Subscribe(_ => UpdateWidget()).AddTo(this);
        USER.User.me.map_state.AddShare(building.Index);
        UpdateWidget();
    }

    public void UpdateWidget()
    {
        var bubbles = SceneTownWidget.Instance;
        if (BadgeBuilder.Check("quick_guest_list"))
            bubbles.Add("building_check", Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
        else bubbles.Remove(Object);
    }

    public override SceneObject? OpenPopup() => UIPopupGuestList.OpenAtNews();
}

/// <summary>Shows one kind of guest on its object.</summary>
public class BuildingGuest : Component
{
    [Runtime] public GuestData? data;
    [Runtime] public SceneObject? model;
    [Runtime] public Animator? animator;
    [Runtime] public NPCItem? item;

    public void Enter(int id)
    {
        if (GameDatabase.Instance.guests.Find(row => row.id == id) is { } record) Enter(record);
    }

    public void Enter(GuestData record)
    {
        data = record;
        model = Characters.Make(record.resource, Object);
        animator = model.Get<Animator>();
        item = model.Get<NPCItem>();
    }

    /// <summary>Forgets the figure, which stays where it is.</summary>
    public void Reset()
    {
        data = null;
        model = null;
        animator = null;
        item = null;
    }
}
