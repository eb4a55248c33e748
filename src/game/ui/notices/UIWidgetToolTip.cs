using System.Numerics;
using Engine;
using TOWN;

/// <summary>
/// The one tooltip, seen while the pointer is held, and after a short click long enough to be read: <c>Begin()</c>, some lines,
/// <c>End()</c>, <c>Show(target, offset)</c>. Its lines are copies of the children of <see cref="lines"/>.
/// </summary>
public partial class UIWidgetToolTip : Component
{
    const float TopMargin = 44;

    /// <summary>Holding on until the gauge is full leads to where the goods are made.</summary>
    public class RECIPE_SHORTCUTS
    {
        const long gauge_interval = 15_000_000;

        public int recipe_id;
        long end_time;

        public float Progress => MathF.Min(1, (TimeControl.Now + gauge_interval - end_time) / (float)gauge_interval);
        public void SetEndTime() => end_time = TimeControl.Now + gauge_interval;
    }

    public static UIWidgetToolTip Instance { get; private set; } = null!;

    public Sprite board = null!;
    public SceneObject lines = null!;
    public Slider gauge = null!;
    public readonly RECIPE_SHORTCUTS recipe_shortcuts = new();

    readonly List<SceneObject> contents = [];
    readonly List<UIWidgetHelper> withoutIcon = [];
    bool hasIcons;

    protected override void Awake() => Instance = this;

    public UIWidgetToolTip Begin()
    {
        foreach (var line in contents) line.DestroyNow();
        contents.Clear();
        withoutIcon.Clear();
        hasIcons = false;
        ActiveGauge(false);
        return BoardColorChange(false);
    }

    UIWidgetToolTip Add(string template, Action<UIWidgetHelper>? fill = null)
    {
        var line = Widget.AddChild(board.Object, lines.Find(template)!);
        line.SiblingIndex = contents.Count;
        contents.Add(line);
        fill?.Invoke(line.GetWidgetHelper());
        return this;
    }

    public UIWidgetToolTip AddLine() => Add("line");
    public UIWidgetToolTip AddTitleOnCenter(string title) => AddTitle(title, false);
    public UIWidgetToolTip AddTitle(string title, bool @lock) => AddTitle(title, 0, @lock);

    public UIWidgetToolTip AddTitle(string title, int level, bool @lock) => BoardColorChange(@lock).Add("title", line =>
        line.SetText("txt_title", title).SetActive("img_lock", @lock).SetActive("wdg_level", level > 0).SetText("txt_level", level));

    public UIWidgetToolTip AddDescription(string desc) => Add("desc", line => line.SetText("txt_desc", desc));
    public UIWidgetToolTip AddContents(string text) => AddDescription(text);

    UIWidgetToolTip AddValue(string icon, string name, string value, bool buff = false) => Add("value", line =>
    {
        line.SetActive("img_icon", icon != "").SetAtlasImage("img_icon", icon).SetText("txt_name", name).SetText("txt_value", value)
            .SetActive("wdg_buff_mark", buff);
        if (icon == "") withoutIcon.Add(line);
        else hasIcons = true;
    });

    public UIWidgetToolTip AddTime(string label, long ticks, bool buff = false) => AddValue("clock", label, StringUtility.toTime(ticks), buff);

    public UIWidgetToolTip AddMakeTimeForEpoch(int seconds, bool factory, bool buff = false) =>
        AddValue("clock", Localization.Get(factory ? "21 Production time" : "25 Production time"), StringUtility.toTime(seconds), buff);

    public UIWidgetToolTip AddProductStorage(int count) => AddValue("storage", Localization.Get("tooltip.stored"), $"{count:N0}");
    public UIWidgetToolTip AddStatusValueRate(string name, int value) => AddValue("", name, $"{value}%");
    public UIWidgetToolTip AddBuff(string key, string value) => AddValue("", key, value);

    public UIWidgetToolTip AddWhereRecipe(int id) => GameDatabaseSearch.Maker(id) is { } maker && GameDatabaseSearch.Recipe(id) is { } recipe
        ? AddValue(maker.resource, maker.name, StringUtility.toTime(recipe.make_time))
        : this;

    public UIWidgetToolTip AddLimitObtain(int id) => AddValue(AssetHelper.GetResource(id), Localization.Get("tooltip.today"),
        $"{USER.User.me.barn2.GetObtainedCount(id)}/{USER.User.me.barn2.GetObtainLimitCount(id)}");

    public UIWidgetToolTip AddSource(string icon, int count, int total) => AddSource([icon], [count], [total]);

    public UIWidgetToolTip AddSource(IReadOnlyList<string> icon, IReadOnlyList<int> count, IReadOnlyList<int> total) => Add("source", line =>
    {
        for (int i = 0; i < icon.Count; i++)
            line.SetActive("wdg_source_", i, true).SetAtlasImage("img_source_", i, icon[i])
                .SetText("txt_source_", i, StringUtility.toPossibleCount2(count[i], total[i]));
    });

    public UIWidgetToolTip End()
    {
        foreach (var line in withoutIcon) line.SetActive("wdg_no_icon", hasIcons);      // all names begin at the same place
        board.Object.Active = true;
        Get<Widget>()!.TouchLayout();
        board.Canvas!.LayoutNow();
        board.Object.Active = false;
        return this;
    }

    public UIWidgetToolTip BoardColorChange(bool locked)
    {
        board.Color = locked ? new(.75f, .75f, .75f) : Color.White;
        return this;
    }

    /// <summary>Shows the board above the target, or above a point counted from the lower left corner, and wholly on the screen.</summary>
    public void Show(SceneObject target, Vector3 offset = default, Vector2? pointer = null)
    {
        var at = (pointer is { } point ? new Vector3(point, 0) : UITools.GetPosition(target)) + offset;
        float half = board.Width / 2f;
        Object.Position = new(Math.Clamp(at.X, half, UITools.Width - half), MathF.Min(at.Y, UITools.Height - TopMargin - board.Height), 0);
        board.Object.Active = true;
    }

    /// <summary>What is said of goods while they are pressed: where they are made, or what a found material is.</summary>
    public void ShowRecipe(int id, SceneObject target)
    {
        if (GameDatabaseSearch.Recipe(id) is not { } recipe)
        {
            if (GameDatabaseSearch.Material(id) is { } material)
                Begin().AddTitleOnCenter(material.name).AddLine().AddContents(material.information).End().Show(target, new(0, 80, 0));
            return;
        }
        Begin();
        if (IDHelper.IsEventGoods(id))
        {
            AddTitleOnCenter(recipe.name).AddLine();
            (GameDatabaseSearch.Maker(id) != null ? AddWhereRecipe(id) : AddContents(recipe.information)).End().Show(target, new(0, 50, 0));
            return;
        }
        AddTitle(recipe.name, recipe.player_rank, false).AddWhereRecipe(id).ActiveGauge(UIWidgetMission.Leads(UIWidgetMission.WayToGoods(id)));
        recipe_shortcuts.recipe_id = id;
        recipe_shortcuts.SetEndTime();
        End().Show(target, new(0, 80, 0));
    }

    public void Hide() => board.Object.Active = false;
    public void ActiveGauge(bool active) => gauge.Object.Active = active;
    public void SetGaugeValue(float value) => gauge.Value = value;

    protected override void LateUpdate()
    {
        if (!gauge.Running) return;
        SetGaugeValue(board.Get<UIExplanation>()!.Held ? recipe_shortcuts.Progress : 0);
        if (gauge.Value < 1) return;
        Hide();
        AssetHelper.QuickRecipe(recipe_shortcuts.recipe_id);
    }
}
