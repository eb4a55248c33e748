using System.Collections;
using System.Numerics;
using ECS;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>A parcel of the map: wild until the player pays for its clearing, waits for the work and opens it.</summary>
public class Land : Selectable
{
    public enum STATE { IDLE, INSTALL, READY, OPEN }

    /// <summary>Among the supplied materials: the town rank was bought.</summary>
    public const int BoughtRank = 1;

    const float OpeningSeconds = 3, SignScale = 1.25f, SignHeight = 2;
    const int OpenFromTheStart = 2, FirstLargeParcel = 8;

    public int map;
    /// <summary>One of these must be open before this one can be reached.</summary>
    public int[] pre_open_land = [];
    /// <summary>The models that stand there during the work and after it.</summary>
    public string fence_install = "land_work", fence_ready = "land_finish";

    [Runtime] public bool open;
    /// <summary>The sign of a parcel that is for sale, and the line around it.</summary>
    [Runtime] public SceneObject? @object, line, fences;
    [InjectDependency, Runtime] public ECS.EntityManager entity_manager = null!;
    public readonly ReactiveProperty<STATE> state = new();

    LandData? data;
    Entity entity;
    SceneObject mark = null!;
    NPCWidget? _finishBubble;

    public LandData? Data => data ??= GameDatabase.Instance.lands.Find(row => row.type == map && row.id == ID);

    static USER.Land Record => UserHelper.GetLand(User.current);
    /// <summary>What is not for sale is cleared by somebody else.</summary>
    USER.Land.WORK? Clearing => Data is { view: true } ? Record.FindWork(ID) : null;
    static long Now => SyncTimeControl.Instance.date_time_now;
    static SceneTownWidget Bubbles => SceneTownWidget.Instance;
    string Fanfare => ID < FirstLargeParcel ? "land_1" : "land_2";

    protected override void Start() => GameEvent.Receive(RANK_UP, TOWNRANK_UP, LAND_OPEN).Subscribe(_ => UpdateComponent()).AddTo(this);

    protected override void OnDestroy() => DropEntity();

    void DropEntity()
    {
        if (entity_manager != null) entity_manager.DestroyEntity(entity);
    }

    /// <summary>For every town that is shown on its map.</summary>
    public void Init()
    {
        DropEntity();
        InjectionManager.ResolveDependency(this);
        entity = entity_manager.CreateEntity();
        entity_manager.AddComponent(entity, new ECS.Land(this));
        if (mark == null) mark = new("Dummy_mark", Object) { Position = Vector3.UnitY * SignHeight };
        Load();
        Restart();
    }

    void Restart()
    {
        StopRoutines();
        StartRoutine(_Update());
    }

    public void Load()
    {
        open = Record.IsOpen(ID);
        state.Value = open ? STATE.OPEN : Clearing is not { } work ? STATE.IDLE : Now < work.time ? STATE.INSTALL : STATE.READY;
        SceneTown.Instance.grid.SetClosed(ID, !open);
        UpdateComponent();
    }

    public void Save()
    {
        if (open && User.current.own) Record.Open(ID, true);
    }

    public STATE GetState() => state.Value;
    public bool ChapterCheck() => true;
    public bool IsClosed() => pre_open_land.Length > 0 && !pre_open_land.Any(Record.IsOpen);
    public bool IsLack() => !AssetHelper.HaveItem(Unpaid);

    public bool IsUnlock(bool check_material) => Data is { view: true } && !IsClosed() && !open && Clearing == null
        && UserHelper.GetTownRank() >= Data.rank && (!check_material || AssetHelper.HaveItem(Data.material));

    public static bool HasRank(LandData row) => UserHelper.GetTownRank() >= row.rank || UserHelper.GetLand().HasMaterial(row.id, BoughtRank);

    IEnumerable<Item> Unpaid => Data!.material.Where(need => !UserHelper.GetLand().HasMaterial(ID, need.id));

    /// <summary>Takes the price and starts the work.</summary>
    public void OnUnlock(bool force)
    {
        if (!force)
        {
            if (IsLack() || !HasRank(Data!))
            {
                UIToast.Message(IsLack() ? Localization.Get("163 Not enough materials.") : $"{Localization.Get("286 Your level or rank is too low.")}({Data!.rank})");
                return;
            }
            foreach (var need in Unpaid) GameEvent.Use(need.id, need.count);
            Record.AddWork(ID, SyncTimeControl.Instance.AddSecond(Data!.time));
            Restart();
        }
        SceneTown.BuildingLandUnselect();
        GameEvent.Publish(LAND_OPEN_WORK_START, ID, 1);
    }

    public void OnUnlockNow()
    {
        Record.AddWork(ID, Now);
        Restart();
    }

    IEnumerator _Update()
    {
        InstallFence(null);
        if (open || Clearing is not { } work) yield break;
        if (Now < work.time)
        {
            Enter(STATE.INSTALL, fence_install);
            if (SceneTown.owner) Bubbles.AddTimer(Object, mark, work.time, Data!.time * TimeSpan.TicksPerSecond, this);
            while (Now < work.time || !SceneTown.done) yield return null;
        }
        Enter(STATE.READY, fence_ready);
        if (SceneTown.owner) _finishBubble = Bubbles.Add("land_finish", Object, mark, _ => Open());
        while (state.Value == STATE.READY) yield return null;
        Celebrate();
        yield return OpeningSeconds;
        InstallFence(null);
        GameEvent.Publish(LAND_OPEN_COMPLETE, ID, 1);
    }

    void Enter(STATE next, string fence)
    {
        state.Value = next;
        InstallFence(fence);
        UpdateComponent();
    }

    /// <summary>The player has tapped the finished work.</summary>
    public void Open()
    {
        if (open) return;
        SoundManager2.Instance.Play("upgrade_3");
        Record.RemoveWork(ID);
        open = true;
        Save();
        SceneTown.Instance.grid.SetClosed(ID, false);
        state.Value = STATE.OPEN;
        GameEvent.Publish(LAND_OPEN, ID, 1);
        GameEvent.Publish(LAND_OPEN_COUNT, 0, Record.GetOpenCount() - OpenFromTheStart);
        GameEvent.Publish(LAND_OPEN_SORT_COUNT, Data!.sort, 1);
        Name = $"{ID}";
        Bubbles.Remove(Object);
    }

    void Celebrate()
    {
        if (Ground.Current != null) Ground.Current.Fell(ID, Object.WorldPosition, OpeningSeconds * .6f, "dust");
        Particles.Make("confetti", Object).Object.Destroy(OpeningSeconds);
        SoundManager2.Instance.Play("applause");
        fences!.ScaleTo(.001f, .4f).Eased(Ease.InBack).Delayed(OpeningSeconds - .5f);
    }

    public void InstallFence(string? model)
    {
        if (fences != null) fences.Destroy();
        fences = model == null ? null : Stand(model);
        if (model == fence_install) fences!.Add(new SiteWork());
    }

    public void UpdateComponent()
    {
        if (SceneTown.Instance == null) return;
        bool offered = SceneTown.owner && Data is { view: true } && !open && !IsClosed();
        if (offered && line == null) (@object, line) = (Stand("land_sale"), DrawLine());
        if (line != null)
        {
            @object!.Active = offered && state.Value == STATE.IDLE;
            line.Active = offered;
        }
    }

    SceneObject Stand(string name)
    {
        var model = Model.Make(name, Object);
        model.Object.Angles = Vector3.UnitY * 135;
        model.Object.Scale = new(SignScale);
        model.Object.Layer = Layers.Land;
        model.AddCollider();
        // More room on the side from which it is seen.
        var at = Object.WorldPosition;
        if (Ground.Current != null) Ground.Current.KeepClear(new(at.X - 1, at.Z - 2.5f, at.X + 2.5f, at.Z + 1));
        if (SceneTown.done) model.Object.ScaleFrom(new(.3f), .5f).Eased(Ease.OutBack);
        return model.Object;
    }

    SceneObject DrawLine()
    {
        var dashes = new SceneObject("line", Object) { Layer = Layers.Land, WorldPosition = Vector3.UnitY * .03f };
        var mesh = dashes.Add<FlatMesh>();
        mesh.Lit = true;
        var map = SceneTown.Instance.grid.Map;
        foreach (var (from, to) in map.BorderOf(ID))
        {
            var (x, z) = map.TileAt((from + to) / 2);
            if (map[x, z].Water) continue;
            var along = Vector3.Normalize(to - from) * .065f;
            // Pegs in the ground, two a tile.
            foreach (float share in (ReadOnlySpan<float>)[.25f, .75f])
            {
                var peg = Vector3.Lerp(from, to, share);
                mesh.Line(peg - along, peg + along, .13f, new(1, .90f, .66f, .85f));
            }
        }
        return dashes;
    }

    public override void Select(bool long_press)
    {
        if (!Answer(long_press)) SceneTown.BuildingLandUnselect();
    }

    /// <summary>True when the tap is one for a popup.</summary>
    bool Answer(bool long_press)
    {
        if (!SceneTown.owner || SceneTown.Instance.EditMode || open) return false;
        if (Data is not { view: true })
        {
            UIToast.Message(Localization.Get("876 The cable car opens this land."));
            return false;
        }
        GameEvent.Publish(LAND_SELECT, ID, 1);
        if (@object != null && !@object.IsTweening()) @object.PunchScale(new(.12f), .5f, vibrato: 1);
        if (long_press) return false;
        if (IsClosed()) UIToast.Message(Localization.Get("396 Open a neighbouring area..."));
        else if (state.Value == STATE.READY && _finishBubble != null) _finishBubble.OnClick();
        else return true;
        return false;
    }

    public override SceneObject? OpenPopup() => Clearing is { } work ? OfferSpeedUp(work) : OfferLand();

    SceneObject OfferSpeedUp(USER.Land.WORK work)
    {
        var popup = UIPopupQuickTime.Popup();
        popup.Open(work.time, TimeControl.Instance.toCash, () => (work.time, Record.isChanged) = (Now, true), Localization.Get("480 Construction"),
            Localization.Get("land.working"), fence_install, ID < FirstLargeParcel ? 2 : 1,
            cash => Cash.Log(cash, "지역확장 즉시완료", ID, this));
        return popup.Object;
    }

    SceneObject OfferLand()
    {
        var popup = UIPopupRoot.Activate<UIPopupLandOpen>("town_land_open")!;
        SoundManager2.Instance.Play(Fanfare);
        popup.OnLandOpenEvent = () =>
        {
            OnUnlock(false);
            SoundManager2.Instance.Play(Fanfare);
        };
        popup.Setting(Data!);
        popup.Open();
        GameEvent.Publish(LAND_OPEN_POPUP_OPEN, ID, 1);
        return popup.Object;
    }
}
