using System.Numerics;
using ECS;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The controller of the one town that is loaded, the player's own or a friend's.</summary>
public partial class SceneTown : Component
{
    /// <summary>Equals null while no town is loaded.</summary>
    public static SceneTown Instance { get; private set; } = null!;

    /// <summary>The map of the town that is shown: 0 the main map, 1 the second.</summary>
    public static int map_id;
    /// <summary>The town is loaded and can be played.</summary>
    public static bool done;
    /// <summary>The town that is shown is the player's own.</summary>
    public static bool owner = true;

    /// <summary>Shows how fast the game runs; the console switches it on.</summary>
    public SceneObject profiler = null!;
    /// <summary>A developer has asked for the window of cheats.</summary>
    [Runtime] public bool cheat;
    /// <summary>The page of the HUD that others go back to: 0 in the own town, 1 on a visit.</summary>
    public static int default_page;
    /// <summary>The id of a building that edit mode places without naming a price.</summary>
    public static int free_object;
    /// <summary>The instances to look at and to select after the next load.</summary>
    public static long first_look_building_index, first_select_building_index;
    /// <summary>What the camera stays on while it is set.</summary>
    public static SceneObject? objectFollow;

    /// <summary>Asked in order for the back key while no popup is open; one that answers false has taken it.</summary>
    public static List<Func<bool>> OnEsc => BackKey.Handlers;

    public SceneTownCamera camera = new();
    public CAMERA_HEIGHT camera_height = new();
    /// <summary>The parents of buildings, fixed decorations and parcels. The loader binds those that other scenes bring.</summary>
    public SceneObject build = null!, deco = null!, land = null!;
    public Grid grid = null!;
    public GridEdge grid_edge = null!;
    public Guest guest = null!;
    public bool camMoveToCenter = true, camCorrectHeight = true;

    [InjectDependency, Runtime] public ECS.EntityManager entity_manager = null!;

    readonly ReactiveProperty<bool> edit_mode = new();
    SceneObject? audio_player;

    [Runtime] public bool EditMode { get => edit_mode.Value; set => edit_mode.Value = value; }
    /// <summary>A building is in the hand.</summary>
    public bool IsPlacing => EditMode && objectSelected.Value != null;
    public Observable<bool> EditModeObservable => edit_mode;

    public SceneObject goCamera => camera.child;
    public SceneObject goCameraRoot => camera.root;

    public static Vector3 Home => map_id == 1 ? new(76, 1, 16.5f) : new(62, 1, 30);

    protected override void Awake()
    {
        InjectionManager.ResolveDependency(this);
        Instance = this;
        owner = User.current.own;
        default_page = owner ? 0 : 1;
        build_position = null;      // the last town may have ended with the shop open
        UITools.TownCamera = camera.Value;
        camera.Initialize();
        camera.root.Position = Home;
        ListenForInput();
        GameEvent.onLoadComplete.Subscribe(_ => OnLoadComplete()).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ => OnPostLoadComplete()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.DECO_SCORE_CALC).Subscribe(_ => CalcScore()).AddTo(this);
        edit_mode.Subscribe(editing =>
        {
            camera.Value.Show(!editing, "Guest");
            camera.WorldUI.Show(!editing, "World_UI");
        }).AddTo(this);
    }

    protected override void OnDestroy()
    {
        BackKey.Locks.Remove(IsEscLocked);
        objectSelected.Value = null;
    }

    void OnLoadComplete()
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SCORE_CALC);
        if (owner) User.me.service_limit_release.InitSetting();
        if (guest != null) guest.Resume();
        UIPageManager.Instance.Default();
        GameEvent.Publish(GameEvent.BEHAVIOUR.FRIEND_COUNT, 0, GameSparksContents.Instance.friends.me.GetOnlineFriendCount());
    }

    void OnPostLoadComplete()
    {
        audio_player = World.FindNamed("BGMManager");
        camera.UpdateRotation();
        if (!owner) GameEvent.Publish(GameEvent.BEHAVIOUR.TOWN_VISIT, TownRichFriend.IsFirst(User.current.info.player_id) ? 1 : 0, 1);
    }

    protected override void Update()
    {
        if (!done) return;
        NoticeActivity();
        UpdateInput();
        if (!input_update) return;
        if (@continue.enable) BuildingAdd(@continue.id, false);
        if (audio_player != null) audio_player.WorldPosition = camera.root.WorldPosition;
    }

    protected override void LateUpdate()
    {
        var root = camera.root;
        if (objectFollow != null) root.Position = objectFollow.WorldPosition;
        root.Position = root.Position with { Y = camCorrectHeight ? camera_height.GetHeight(root) : 1 };
    }

    public void SetNotification()
    {
        if (done) TownReminders.Schedule();
    }

    protected override void OnLeave() => SetNotification();

    protected override void OnPause(bool paused)
    {
        // A glide that code has begun goes on: whoever waits for it would take a stop for the arrival.
        if (!camera.tween_moving) camera.Sleep();
    }

    /// <summary>Keeps the point that the camera looks at one unit over the ground.</summary>
    [Record]
    public class CAMERA_HEIGHT
    {
        // Slow enough that the edge of a terrace does not jolt the view.
        const float Approach = .12f, Arrived = .01f;

        public Collider? ground;
        /// <summary>The story looks lower, so that its figures stand over their words.</summary>
        [Runtime] public float above = 1;
        [Runtime] public float recentHitHeight;
        [Runtime] public Vector3 pastLocalPos;
        [Runtime] public bool Lerping;

        /// <summary>The ground below a point; false and 0 where there is none.</summary>
        public bool GetHeight(Vector3 origin, out float height)
        {
            RayHit hit = default;
            bool found = ground != null && ground.Cast(new(origin, -Vector3.UnitY), out hit, 1000);
            height = hit.Point.Y;
            return found;
        }

        /// <summary>The height that the camera's root takes in this frame.</summary>
        public float GetHeight(SceneObject root)
        {
            var at = root.Position;
            if (ground == null) return 1;
            if (!Lerping && (at.X, at.Z) == (pastLocalPos.X, pastLocalPos.Z)) return at.Y;
            pastLocalPos = at;
            if (!GetHeight(at + Vector3.UnitY * 100, out recentHitHeight)) return 1;
            float target = recentHitHeight + above, next = float.Lerp(at.Y, target, Approach);
            Lerping = MathF.Abs(next - target) >= Arrived;
            return Lerping ? next : target;
        }
    }
}
