using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>What the popups of factories and workshops share: the frame, the aids, and the ways out.</summary>
/// <param name="nudgeLevels">Picks the levels at which a finger shows a beginner his finished goods.</param>
public abstract partial class UIPopupFactoryBase(Func<TownNudge, TownNudge.DISTINCT> nudgeLevels) : UIPopupBase
{
    const float UnlockSeconds = 2;

    public static readonly Vector3 TooltipOffset = new(0, 80, 0);

    public Label title = null!, level = null!;
    /// <summary>The buttons to the previous and the next building.</summary>
    public SceneObject arrows = null!;
    public WORK_INFO work_info = new();
    public UPGRADE_INFO upgrade_info = new();
    public UINudge? nudge;
    public PORTRAIT portrait = new();
    public TOAST toast = new();
    public ANIM anim = new();
    /// <summary>The tutorial sets it.</summary>
    [Runtime] public bool IsLockCollect;
    /// <summary>New recipes are being shown off.</summary>
    [Runtime] public bool IsLockSelectRecipe;

    /// <summary>Runs once when the popup ends: whoever led here leads back.</summary>
    public Action? EventOnClosed { get; set; }
    public bool DeactvieMoveArrow { get; set; }

    protected static long Now => SyncTimeControl.Instance.EpochSeconds;

    UINudgeHint Hint => field ??= new(nudgeLevels) { main = nudge };

    protected abstract BuildingWorkFactoryBase Shown { get; }
    protected abstract RecipeList Recipes { get; }
    /// <summary>All buildings that the arrows lead through.</summary>
    protected abstract List<BuildingBase> Kin { get; }
    /// <summary>The first place with finished goods.</summary>
    protected abstract SceneObject? FirstFinished { get; }

    /// <summary>Has the popup of a building mark a recipe when it opens next.</summary>
    public static void PointAt(BuildingBase building, int recipe_id)
    {
        if (building.goWork is not BuildingWorkFactoryBase maker) return;
        string layout = maker is BuildingWorkFactory ? UIPopupFactory.Layout : UIPopupProduct3.Layout;
        UIPopupRoot.Instance.Find(layout)!.Get<UIPopupFactoryBase>()!.Recipes.shortcuts_id = recipe_id;
    }

    /// <summary>The lines that every recipe's tooltip begins with.</summary>
    public static UIWidgetToolTip BeginTooltip(RecipeData recipe, int seconds, bool factory) =>
        UIWidgetToolTip.Instance.Begin().AddTitle(recipe.name, recipe.player_rank, false).AddLine()
            .AddProductStorage(AssetHelper.GetCount(recipe.id)).AddLine()
            .AddMakeTimeForEpoch(seconds, factory, buff: seconds < recipe.make_time);

    /// <summary>"Lv.3", by the options that a kind of building has had raised.</summary>
    public static string LevelOf(int building_id) =>
        Figures.Level(User.me.building_upgrade.GetUpgrade(building_id)?.GetLevel() ?? 1);

    protected override void Start() => RegisterSubscribe();

    protected override void LateUpdate() => work_info.StayOnScreen();

    // A shortcut switches popups off without ending them.
    protected override void OnEnable() => EventOnClosed = null;

    void RegisterSubscribe()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.GOTO_BUILDING_BECAUSE_STORAGE_FULL).Subscribe(_ => EventOnClosed = null).AddTo(this);
        GameEvent.onTermsChange.Where(_ => Running).Subscribe(_ => RefreshCounts()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Where(_ => Object.Active && !IsTutorial).Subscribe(_ => ShowNewRecipes()).AddTo(this);
    }

    /// <summary>The barn has changed, or how long things take.</summary>
    public abstract void RefreshCounts();

    /// <summary>The player has reached a level while he looks on.</summary>
    protected virtual void ShowNewRecipes()
    {
        Recipes.Build(Shown.recipes);
        if (Recipes.unlockable_list.Count > 0) StartRoutine(_Unlock());
    }

    /// <summary>The end of every opening, once the pages are built.</summary>
    protected void BeginShowing()
    {
        StopRoutines();
        IsLockSelectRecipe = false;
        title.Text = Shown.Data.name;
        arrows.Active = !DeactvieMoveArrow && Kin.Count > 1;
        portrait.Setting();
        work_info.Close();
        upgrade_info.Close();
        Hint.Hide();
        StartRoutine(_Nudge());
        if (Recipes.unlockable_list.Count > 0) StartRoutine(_Unlock());
        Begin();
        LevelSetting();
    }

    public void LevelSetting()
    {
        level.Text = LevelOf(Shown.Data.id);
        Widgets.SetActive("img_raise", UIPopupBuildingUpgrade.HasRefinery());
    }

    IEnumerator _Nudge()
    {
        yield return UINudgeHint.Delay;
        NudgeSetting();
    }

    // The tutorial has a finger of its own.
    void NudgeSetting()
    {
        var finished = FirstFinished;
        if (finished == null || IsTutorial) Hint.Hide();
        else Hint.Show(finished);
        // What is finished goes first: it may hold the place of what the player was sent to make.
        Recipes.ShowMark(finished == null || IsTutorial);
    }

    protected virtual IEnumerator _Unlock()
    {
        IsLockSelectRecipe = true;
        Recipes.unlockable_list.ForEach(User.me.tutorial.AddUnlockRecipe);
        // A recipe that the player was led to stays in sight.
        if (Recipes.Marked < 0) Recipes.BringIntoView(Recipes.GetItemIndex(Recipes.unlockable_list[^1]));
        SoundManager2.Instance.Play("unlock_1");
        yield return UnlockSeconds;
        IsLockSelectRecipe = false;
    }

    protected static Vector3 FlightStart(SceneObject place) => UIPosition.Instance.GetLocalPosition(place);

    protected void Collected()
    {
        SoundManager2.Instance.Play("pickup_1", "pickup_3", "pickup_4");
        NudgeSetting();
    }

    public void OnToolTipForLock(SceneObject entry)
    {
        var recipe = Recipes.RecipeOf(entry);
        string text = recipe.script != "" ? recipe.script : Localization.Format("220 Opens at level {0}.", recipe.player_rank).Trim();
        UIWidgetToolTip.Instance.Begin().AddTitle(recipe.name, recipe.player_rank, true).AddLine()
            .AddContents(text).End().Show(entry, TooltipOffset);
    }

    public void OnLockedPlace() => UIToast.Message(Localization.Get("production.one_by_one"));

    public void OnWorkInfoClose() => work_info.Close();

    public void OnUpgradeInfoOpen()
    {
        work_info.Close();
        upgrade_info.Open(Shown.Data.id);
    }

    public void OnUpgradeInfoClose() => upgrade_info.Close();
    public void OnUpgradeInfoDetail(SceneObject option) => upgrade_info.OpenDetail(option);
    public void OnUpgradeInfoDetailClose() => upgrade_info.CloseDetail();
    public void OnPrev() => Step(-1);
    public void OnNext() => Step(1);

    void Step(int way)
    {
        var kin = Kin;
        if (IsTutorial || kin.Count < 2) return;
        var next = kin[(kin.IndexOf(Shown.building) + way + kin.Count) % kin.Count];
        SceneTown.Instance.Focus(next);
        SceneTown.Instance.BuildingSelect(next);
    }

    /// <summary>The living buildings of one of the town's groups.</summary>
    protected static List<BuildingBase> MembersOf(global::ECS.ComponentGroup group) =>
        [.. group.GetComponent<ECS.Building>().Select(member => member.script).Where(one => one != null)];

    public override void Esc()
    {
        if (work_info.main.Active) OnWorkInfoClose();
        else if (upgrade_info.main.Active) OnUpgradeInfoClose();
        else OnClose();
    }

    public void OnClose()
    {
        if (IsTutorial) return;
        SceneTown.BuildingLandUnselect();
        Close();
    }

    public virtual void Close()
    {
        IsLockCollect = false;
        End(true);
    }

    public override void OnEnd()
    {
        var closed = EventOnClosed;
        EventOnClosed = null;
        DeactvieMoveArrow = false;
        // Another window that has taken its place would be closed.
        if (!UIPopupRoot.Instance.IsOpen()) closed?.Invoke();
    }
}
