using System.Numerics;
using Engine;
using R3;
using TOWN.ACTION;
using USER;

namespace TOWN;

/// <summary>
/// A landmark. Each of its steps is a building of its own: goods and gold start the work, time passes, it becomes the next
/// step, and a tap collects what that step pays.
/// </summary>
public class BuildingWorkLandMark : BuildingWork
{
    public enum STATE { READY, IDLE, INSTALL }

    /// <summary>Of the bubble's pictures.</summary>
    const int Gift = 0;
    const float CloudHeight = 2, SinkDepth = 2.5f, SinkSeconds = 1, LatestSink = .3f, FencesLinger = 1.4f;

    /// <summary>Stand on every tile of the border while a finished step waits, and during a work.</summary>
    public SceneObject? fence_ready, fence_install;
    public SceneObject? particle_install;
    /// <summary>What the model does at rest, and during a work.</summary>
    public ActionCollection? idle, install;

    public readonly ReactiveProperty<STATE> state = new(STATE.IDLE);
    /// <summary>The end of the work, in ticks of the server's clock.</summary>
    [Runtime] public long time;
    /// <summary>What a step needs. Drawn for the first one, it holds for all that follow.</summary>
    [Runtime] public List<Item> list = [];

    readonly List<SceneObject> fences = [];
    SceneObject? _cloud;

    public BuildingLandMarkData? Data => building.data as BuildingLandMarkData;
    public int Step => Data?.step ?? 0;
    public bool CompleteUpgrade => Data is { } data && StepsOf(data).Count() == data.step;

    public BuildingLandMarkData? Next => Data is { } data
        ? StepsOf(data).FirstOrDefault(row => row.category == data.category && row.step == data.step + 1) : null;

    public static IEnumerable<BuildingLandMarkData> StepsOf(BuildingLandMarkData data) =>
        GameDatabase.Instance.buildings.OfType<BuildingLandMarkData>().Where(row => row.group == data.group);

    public override bool IsSerialize() => true;
    public override bool CanStorage() => state.Value != STATE.INSTALL && base.CanStorage();
    public override bool HoldsSomething => state.Value == STATE.READY;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        state.Subscribe(Show).AddTo(this);
    }

    void Show(STATE now)
    {
        if (now == STATE.INSTALL) InstallFence(fence_install, particle_install);
        else if (now == STATE.READY) InstallFence(fence_ready, null);
        var effects = now == STATE.INSTALL ? install : idle;
        if (effects != null) effects.Execute();
        if (now != STATE.READY || !SceneTown.owner) BuildingBase.RemoveWidgets(Object);
        else SceneTownWidget.Instance.Add("building_reward", Object, mark, _ => CompletedWork(),
            bubble => ((NPCWidgetReward)bubble).Set(Gift));
    }

    public override void OnConstruct(bool isRebuild)
    {
        base.OnConstruct(isRebuild);
        SelectRecipe();
        Save(false);
    }

    public override void Save(IData stream) => stream.AddNumber("State", (int)state.Value).AddNumber("Time", time)
        .AddString("List", GuestOrder.Write(list));

    public override void Load(IData stream)
    {
        time = stream.GetLong("Time") ?? 0;
        list = GuestOrder.Read(stream.GetString("List"));
        // Earlier versions asked for crops and fruit, too.
        list.RemoveAll(static need => GameDatabaseSearch.Recipe(need.id) is { materials.Count: 0 });
        state.Value = (STATE)(stream.GetInt("State") ?? (int)STATE.IDLE);
        SelectRecipe();
    }

    /// <summary>
    /// Draws what the next step needs, once the player has its level: products that he can make then. So many crops would fill his barn, and so
    /// much fruit would take days to grow.
    /// </summary>
    public void SelectRecipe()
    {
        if (list.Count > 0 || Next is not { } next || UserHelper.GetRank() < next.level) return;
        var pool = GameDatabase.Instance.recipes.FindAll(CanBeMade);
        for (int left = next.count; left > 0 && pool.GetRandom() is { } recipe; left--)
        {
            pool.Remove(recipe);
            list.Add(new(recipe.id, Math.Max(1, recipe.status == 0 ? 0 : next.status / recipe.status)));
        }
        if (next.cost.count > 0) list.Add(new((int)next.cost.type, next.cost.count));
        // What was wanted today is still wanted after the next start.
        Save(false);
    }

    static bool CanBeMade(RecipeData recipe) => recipe.view && recipe.materials.Count > 0 && recipe.player_rank <= UserHelper.GetRank()
        && GameDatabaseSearch.Maker(recipe.id) is { } maker && maker.level <= UserHelper.GetRank();

    /// <summary>Starts the work, which has been paid for.</summary>
    public void SetInstall()
    {
        time = SyncTimeControl.Instance.AddMinute(Next!.time);
        state.Value = STATE.INSTALL;
        Save(false);
    }

    protected override void Update()
    {
        if (state.Value != STATE.INSTALL || SyncTimeControl.Instance.date_time_now < time || !SceneTown.done || Next is not { } next) return;
        if (SceneTown.objectSelected.Value == building) SceneTown.BuildingLandUnselect();
        Save(true);     // the next step's behaviour reads this record
        building.Init(next.id, true);
        building.Construct(false);
        var grown = (BuildingWorkLandMark)building.goWork!;
        grown.state.Value = STATE.READY;
        grown.Save(true);
        building.Save();
        if (next.time < 1) GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_BUILD, next.id, 1);
        GameEvent.Publish(GameEvent.BEHAVIOUR.LANDMARK_UPGRADE, 0, 1);
    }

    public void InstallFence(SceneObject? fence, SceneObject? particle)
    {
        RemoveFences();
        if (_cloud != null) _cloud.Destroy();
        if (fence == null || Data is not { } data) return;
        var half = new Vector2(data.x, data.y) / 2;
        for (int i = 0; i < data.x; i++)
        {
            float x = i - half.X + .5f;
            Place(fence, new(x, 0, -half.Y), 180);
            Place(fence, new(x, 0, half.Y), 0);
        }
        for (int j = 0; j < data.y; j++)
        {
            float z = j - half.Y + .5f;
            Place(fence, new(-half.X, 0, z), -90);
            Place(fence, new(half.X, 0, z), 90);
        }
        if (particle == null) return;
        _cloud = particle.Copy(Object, active: true);
        _cloud.Position = Vector3.UnitY * CloudHeight;
        _cloud.Angles = new(-90, 0, 0);
        _cloud.Scale = new(data.x, data.y, 1);
    }

    void Place(SceneObject fence, Vector3 at, float turn)
    {
        var piece = fence.Copy(Object, active: true);
        piece.Position = at;
        if (turn != 0) piece.Angles = Vector3.UnitY * turn;
        fences.Add(piece);
    }

    void RemoveFences()
    {
        foreach (var fence in fences) fence.Destroy();
        fences.Clear();
    }

    public override bool HasCompletedWork() => state.Value == STATE.READY;

    public override void CompletedWork()
    {
        state.Value = STATE.IDLE;
        var from = UITools.GetPosition(Object);
        foreach (var reward in Data!.rewards.Where(reward => reward.count > 0)) GameEvent.Obtain(reward.id, reward.count, from);
        foreach (var fence in fences)
        {
            fence.MoveLocalTo(fence.Position with { Y = -SinkDepth }, SinkSeconds).Eased(Ease.InBack)
                .Delayed(Dice.Range(0f, LatestSink));
            fence.Destroy(FencesLinger);
        }
        fences.Clear();     // those of the next work may come before these have gone
        UpdateGameEvent();
        Save(false);
        GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SCORE_CALC);
    }

    public void UpdateGameEvent()
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.LANDMARK_LEVEL_COUNT, Step, SceneTown.Instance.GetLandMarkStepCount(Step));
        if (CompleteUpgrade)
            GameEvent.Publish(GameEvent.BEHAVIOUR.LANDMARK_COMPLETE_COUNT, 0, SceneTown.Instance.GetLandMarkCompleteCount());
    }

    public override SceneObject? OpenPopup()
    {
        if (state.Value != STATE.INSTALL)
        {
            SelectRecipe();
            return UIPopupRoot.Instance.Open("town_landmark", this);
        }
        var popup = UIPopupQuickTime.Popup();
        popup.Open(time, TimeControl.Instance.toCash, () => time = SyncTimeControl.Instance.date_time_now, Localization.Get("480 Construction"), Data!.name, "icon_build",
            onLog: cash => Cash.Log(cash, nameof(UIPopupQuickTime), building.ID, this));
        return popup.Object;
    }
}
