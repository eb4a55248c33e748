using System.Collections;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The barn is full: the two places at which room is made.</summary>
public class UIPopupStorageFull : UIPopup
{
    /// <summary>Each is named by its building.</summary>
    public SceneObject storage = null!, news_stand = null!;

    Action<int>? onSelectBuilding;

    public UIPopupStorageFull SetCallbackSelectBuilding(Action<int> callback)
    {
        onSelectBuilding = callback;
        return this;
    }

    public override void Open()
    {
        int held = User.me.barn.GetCount(), capacity = User.me.info.GetBarnCapacity();
        Widgets.SetSlider("slider_barn", held, capacity).SetText("txt_value", $"{held}/{capacity}");
        Refresh(storage);
        Refresh(news_stand);
        Begin();
    }

    static bool Stands(int id) => Maps.Find(id) != null;

    // Either stall will do, and the nearer one is better. While both are broken, the harbour's is the one to wait for.
    static int FindBuildingID(SceneObject choice) => Maps.StallFor(StringUtility.GetID(choice.Name));

    static void Refresh(SceneObject choice)
    {
        var data = GameDatabaseSearch.Building(FindBuildingID(choice))!;
        bool stands = Stands(data.id);
        choice.GetWidgetHelper().SetAtlasImage("img_icon", data.resource).SetImageGray("img_icon", !stands)
            .SetText("txt_name", data.name)
            .SetWidgetVisible("img_disable", !stands).SetWidgetVisible("img_shortcuts", stands);
    }

    public void OnGotoBuilding(SceneObject button)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.GOTO_BUILDING_BECAUSE_STORAGE_FULL);
        Close();
        SceneTown.BuildingLandUnselect();
        var chosen = onSelectBuilding;
        onSelectBuilding = null;
        chosen?.Invoke(FindBuildingID(button));
    }
}

/// <summary>Opens that popup whenever goods find no room, and takes the player to the building that he picks.</summary>
public class ActionStorageFull : ActionBase
{
    const float FlightSpeed = 15;

    protected override void Start() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.STORAGE_FULL).Subscribe(_ => OnStorageFull()).AddTo(this);

    void OnStorageFull()
    {
        StopRoutines();
        UIPopupRoot.Activate<UIPopupStorageFull>("town_storage_full")!.SetCallbackSelectBuilding(OnSelectBuilding)
            .Open();
        LogEventHelper.StorageFull(GameSparksHelpers.GetPlayerID(), User.me.info.Rank, User.me.info.barn);
    }

    public void OnSelectBuilding(int id) => StartRoutine(WaitForCameraMoveToBuilding(id));

    static IEnumerator WaitForCameraMoveToBuilding(int id)
    {
        var town = SceneTown.Instance;
        // The popup that was left closes first. The goods shop does so only when told, if it was opened from a stall. Left open, it would
        // close as the barn opens, and let go of the barn.
        yield return null;
        UIPopupRoot.Instance.OtherClose(null);
        if (town.FindBuilding(id) is not { } building)
        {
            // The barn's shelves and its next step are at hand everywhere.
            if (id == BuildingIds.Barn) UIPopupRoot.Instance.Open("town_storage", 0);
            else if (Maps.Find(id) is { } stall) Maps.AskToGo(stall.Map, () =>
            {
                UIPopupUserMarket.comes_to_sell = true;
                Maps.Go(stall.Map, stall.Index);
            });
            yield break;
        }
        bool free = Quiet.IsFree;
        town.camera.MoveTo(Chapter.GetGridPositionByTarget(building.Object.WorldPosition), FlightSpeed, isForce: false);
        while (town.camera.tween_moving) yield return null;
        // On the way there the player may have turned to something else.
        if (free && !Quiet.IsFree) yield break;
        town.FocusBuildIndex(building.Index);
        UIPopupUserMarket.comes_to_sell = id == BuildingIds.Barn ? null : true;
        town.BuildingSelect(id, long_press: false, tutorial_check: false);
    }
}
