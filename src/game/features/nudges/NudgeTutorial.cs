using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>After a character's reminder, shows where the thing is done. What is not there is passed over.</summary>
public class NudgeTutorial : Component
{
    const float CameraSpeed = 15;
    const int OnWater = 1, OnLand = 2, ViewButton = 1;
    const string SideMenu = "town_side_menu", MissionList = "town_mission_list";

    /// <summary>The first number of a row's way; the second is its target.</summary>
    enum Way
    {
        Building = 1, SideMenu, Missions, Store, Social, OrderingGuest, Land, FinishedBuilding, ServiceReward, Obstacle,
        RandomMission, IconNotice = 13, EventIsland,
    }

    public class TUTORIAL
    {
        /// <summary>It belongs to the interface, which outlives the town.</summary>
        public SceneObject? block;

        public void ActiveBlock(bool on)
        {
            if (block != null) block.Active = on;
        }
    }

    public readonly TUTORIAL tutorial = new();

    static SceneTown Town => SceneTown.Instance;
    static SceneTownGroup Groups => SceneTownGroup.Instance;
    static UIPopupRoot Popups => UIPopupRoot.Instance;
    static UIPageCenter Hud => UIPageManager.Instance.pages[0]!.Get<UIPageCenter>()!;

    protected override void Start() =>
        GameEvent.onLoadComplete.Where(_ => SceneTown.owner).Take(1).Subscribe(_ => Listen()).AddTo(this);

    protected override void OnDestroy() => tutorial.ActiveBlock(false);

    void Listen()
    {
        var nudges = ActionTownNudge.Instance;
        tutorial.block = UIWidgetNudges.Instance.block;
        nudges.onNudgeTutorialBegin.Subscribe(Play).AddTo(this);
        nudges.onNudgeStop.Subscribe(_ => Stop()).AddTo(this);
    }

    public void Play(NudgeData data)
    {
        tutorial.ActiveBlock(false);
        StartRoutine(Lead(data));
    }

    public void End()
    {
        tutorial.ActiveBlock(false);
        ActionTownNudge.Instance.onNudgeTutorialEnd.OnNext(true);
    }

    void Stop()
    {
        StopRoutines();
        tutorial.ActiveBlock(false);
        foreach (var marker in (SceneObject?[])[Hud.side_menu_tutorial, Hud.mission_list_tutorial, Hud.store_tutorial, Hud.view_tutorial])
            UIPageCenter.Hide(marker);
    }

    IEnumerator Lead(NudgeData data)
    {
        if (data.tutorial is [var way, var target, ..] && GuideFor((Way)way, target) is { } guide) yield return guide;
        End();
    }

    IEnumerator? GuideFor(Way way, int target) => way switch
    {
        Way.Building => _go_build(target),
        Way.SideMenu => _go_side_menu(target),
        Way.Missions => _go_mission(target),
        Way.Store => _go_store(),
        Way.Social => _go_social(),
        Way.OrderingGuest => _go_order_guest(),
        Way.Land => _go_land_open(target),
        Way.FinishedBuilding => _go_build_install_complete(),
        Way.ServiceReward => _go_service_building_reward(),
        Way.Obstacle => _go_obstacle(target),
        Way.RandomMission => _go_random_mission(target),
        Way.IconNotice => _go_icon_notice(target),
        Way.EventIsland => _go_event_island(),
        _ => null,
    };

    // ------- ways through the HUD

    static IEnumerator _go_side_menu(int entry)
    {
        Show(Hud.side_menu_tutorial);
        yield return WaitForPopupOpen(SideMenu);
        if (Popups.Find(SideMenu) is { Active: true } menu) menu.Get<UIPopupSideMenu>()!.SetAccentSetting(entry);
    }

    static IEnumerator _go_mission(int tab)
    {
        Show(Hud.mission_list_tutorial);
        yield return WaitForPopupOpen(MissionList);
        if (Popups.Find(MissionList) is { Active: true } list) list.Get<UIPopupMissionList>()!.ShortcutsTab(tab);
    }

    static IEnumerator _go_store()
    {
        Show(Hud.store_tutorial);
        yield break;
    }

    static IEnumerator _go_social()
    {
        yield return null;
    }

    static IEnumerator _go_icon_notice(int button)
    {
        if (button != ViewButton) yield break;
        Show(Hud.view_tutorial);
        Show(UIPageManager.Instance.Object.Find("view")!.Get<UIPageView>()!.capture_tutorial);
    }

    static IEnumerator _go_random_mission(int id)
    {
        if (JobsToGive(id) is not [_, ..] choice) yield break;
        int mission = CommonUtility.RandomSelect(choice);
        User.me.mission.Add(mission);
        GameEvent.Publish(GameEvent.BEHAVIOUR.MISSION_NEW, mission, 1);
        yield return null;
    }

    /// <summary>The small jobs of a kind that the player does not hold: what he has done of one, or earned by it, stays his.</summary>
    static List<int> JobsToGive(int id) => [.. (GameDatabase.Instance.random_missions.Find(row => row.id == id)?.values ?? [])
        .Where(job => User.me.mission.Find(job) == null && HasPlace(GameDatabaseSearch.Mission(job)!.subjects[0].behaviour))];

    /// <summary>A level may come days before the story has a port repaired.</summary>
    static bool HasPlace(GameEvent.BEHAVIOUR deed) => deed switch
    {
        GameEvent.BEHAVIOUR.AIRPORT_COMPLETE => Maps.Has<BuildingWorkAirport2>(),
        GameEvent.BEHAVIOUR.FISHING_START => Maps.Has<BuildingWorkFishing>(),
        _ => true,
    };

    /// <summary>Whether a reminder has something to show at its end. Most find out on the way.</summary>
    public static bool HasWay(NudgeData data) =>
        data.tutorial is not [(int)Way.RandomMission, var kind, ..] || JobsToGive(kind).Count > 0;

    static void Show(SceneObject? marker)
    {
        if (marker != null) marker.Active = true;
    }

    /// <summary>A tap that leads elsewhere ends it too: level-ups are held back for as long as it waits.</summary>
    public static IEnumerator WaitForPopupOpen(string name)
    {
        if (Popups.Find(name) is not { } popup) yield break;
        // The press that has cut the line short does not count.
        while (!popup.Active && Input.AnyHeld) yield return null;
        while (!popup.Active && !Input.AnyDown) yield return null;
        while (!popup.Active && Input.AnyHeld) yield return null;
        if (!popup.Active) yield return null;
    }

    // ------- ways through the town

    IEnumerator _go_build(int id)
    {
        if (Town.FindBuilding(id)?.goWork is BuildingWorkResort lobby) lobby.ExpectForFees();
        return WaitForCameraMoveToBuilding(id);
    }

    IEnumerator _go_order_guest()
    {
        var orders = ActionGuestRequest.Instance.doing;
        if (orders.Count == 0 || Town.guest.Find(orders[Dice.Range(0, orders.Count)].guest) is not { } guest)
            yield break;
        var place = guest.Object.WorldPosition;
        yield return WaitForCameraMoveTo(place);
        Town.Focus(place);
    }

    IEnumerator _go_land_open(int sort)
    {
        var parcel = Groups.land.GetComponent<ECS.Land>().Select(member => member.land)
            .Where(land => land != null && land.IsUnlock(true) && (sort < 1 || land.Data!.sort == sort))
            .MaxBy(land => land.ID);
        if (parcel != null) yield return WaitForCameraMoveToLand(parcel.ID);
    }

    IEnumerator _go_build_install_complete()
    {
        if (SceneTownState.FindCompleted() is { } done) yield return WaitForCameraMoveToBuildingIndex(done.Index);
    }

    IEnumerator _go_service_building_reward() => LeadToFirst(
        Groups.service_building.GetComponent<ECS.BuildingWorkServiceBuilding>().Select(member => member.work)
            .Where(work => work != null && work.HasReward()));

    IEnumerator _go_obstacle(int where) => LeadToFirst(
        Groups.obstacle.GetComponent<ECS.BuildingWorkObstacle>().Select(member => member.work)
            .Where(work => work != null && work.building.data is BuildingObstacleData data && Lies(data, where)));

    static bool Lies(BuildingObstacleData obstacle, int where) =>
        where == 0 || where == (((KZMArea)obstacle.area).HasFlag(KZMArea.WATER) ? OnWater : OnLand);

    IEnumerator _go_event_island()
    {
        if (EventHelper.CheckUpgradableAble()) yield return WaitForCameraMoveToBuildingIndex(EventSquare.Index);
    }

    IEnumerator LeadToFirst(IEnumerable<BuildingWork> works)
    {
        if (works.FirstOrDefault() is { } first) yield return WaitForCameraMoveToBuildingIndex(first.building.Index);
    }

    public IEnumerator WaitForCameraMoveToBuilding(int id) => LeadTo(Town.FindBuilding(id));
    public IEnumerator WaitForCameraMoveToBuildingIndex(long index) => LeadTo(Town.FindBuilding(index));
    public IEnumerator WaitForCameraMoveToLand(int id) => LeadTo(Town.FindLand(id));

    IEnumerator LeadTo(Selectable? target)
    {
        if (target == null) yield break;
        var ground = Chapter.GetGridPositionByTarget(target.Object.WorldPosition);
        yield return WaitForCameraMoveTo(ground with { Y = 1 });
        Town.Focus(ground);
    }

    public IEnumerator WaitForCameraMoveTo(Vector3 position)
    {
        if (IsSeen(position)) yield break;
        tutorial.ActiveBlock(true);
        yield return Fly(position);
        tutorial.ActiveBlock(false);
    }

    // A view that shows the place stays as it is: the player may be about to click something in it.
    static bool IsSeen(Vector3 position)
    {
        const float Room = .2f;
        var place = Rect.Around(Town.camera.Value.ToScreen(position).AsVector2(), new(Room * Screen.Height));
        return new Rect(0, 0, Screen.Width, Screen.Height).Contains(place) && HudSpace.IsFree(place);
    }

    /// <summary>The player has the camera back at the end, and also when the flight is cut short.</summary>
    public static IEnumerator Fly(Vector3 position)
    {
        var camera = Town.camera;
        camera.control_update = false;
        try
        {
            camera.MoveTo(position, CameraSpeed, false);
            while (camera.tween_moving) yield return null;
        }
        finally { camera.control_update = true; }
    }
}
