using System.Collections;
using Engine;

/// <summary>The banners at the top of the screen, one at a time in the order of their coming.</summary>
public class UIPanelNotification : Component
{
    public static UIPanelNotification Instance { get; private set; } = null!;

    /// <summary>Templates, each with a <see cref="UINotifyBanner"/>.</summary>
    public SceneObject complete = null!, success = null!, shard = null!, clan_goods_assistor = null!, town_rank = null!;

    /// <summary>What waits to be shown. A banner is made when its turn comes, for a burst of events may bring many.</summary>
    readonly Queue<(SceneObject Template, Action<UIWidgetHelper> Fill)> list = [];
    /// <summary>How far the town has come by now, for each of its banners that still waits.</summary>
    readonly Dictionary<int, int> _reached = [];
    /// <summary>The titles of successes that still wait, and of what each is. Several at once are celebrated together, without a name.</summary>
    readonly Dictionary<string, string?> _successes = [];
    SceneObject? current;
    bool isStop;
    /// <summary>Banners that were waiting when the queue was held; they still show.</summary>
    int stop_prev_count;

    protected override void Awake() => Instance = this;

    public void Register(string title) => Queue(complete, banner => banner.SetText("txt_name", title));

    public void RegisterSuccess(string title, string? of = null)
    {
        if (!_successes.TryAdd(title, of)) _successes[title] = null;
        else Queue(success, banner =>
        {
            _successes.Remove(title, out string? name);
            banner.SetText("txt_name", title);
            if (name != null) banner.SetText("txt_head", name);
        });
    }

    public void RegisterShard(int id) =>
        Queue(shard, banner => banner.SetAtlasImage("img_icon", AssetHelper.GetResource(id)).SetText("txt_name", AssetHelper.GetName(id)));

    public void RegisterClanGoodsAssistor(int item_id, int item_count, string user_name) => Queue(clan_goods_assistor, banner =>
        banner.SetAtlasImage("img_icon", AssetHelper.GetResource(item_id)).SetText("txt_count", "x", item_count).SetText("txt_name", user_name));

    /// <summary>How far the town has come towards something. A banner of that id that still waits takes the newer count.</summary>
    public void RegisterTownRank2(int id, string title, int prev_count, int next_count, int total)
    {
        bool waits = _reached.ContainsKey(id);
        _reached[id] = next_count;
        if (!waits) Queue(town_rank, banner =>
        {
            _reached.Remove(id, out int reached);
            banner.SetText("txt_name", title);
            var rank = banner.Object.Get<UINotifyTownRank>()!;
            rank.id = id;
            rank.prev_count = prev_count;
            rank.next_count = reached;
            rank.total = total;
        });
    }

    void Queue(SceneObject template, Action<UIWidgetHelper> fill)
    {
        list.Enqueue((template, fill));
        if (!isStop && current == null) Next();
    }

    public void Next()
    {
        if (current != null) current.Destroy();
        current = null;
        if (list.Count == 0 || isStop && stop_prev_count < 1) return;
        if (isStop) stop_prev_count--;
        var (template, fill) = list.Dequeue();
        current = template.Copy(Object, active: false);
        fill(current.GetWidgetHelper());
        current.Active = true;
    }

    /// <summary>Holds back the banners that come from now on.</summary>
    public void Stop() => (isStop, stop_prev_count) = (true, list.Count);

    /// <summary>They show again from the next <see cref="Next"/> on.</summary>
    public void StopRelease() => isStop = false;
}

/// <summary>The gauge of a banner, which runs while the banner is seen.</summary>
public class UINotifyTownRank : Component
{
    const float Seconds = 1;

    public Slider slider = null!;
    public Label percent = null!;
    [Runtime] public int id, prev_count, next_count, total;

    protected override void Start() => Tweens.Count(prev_count, next_count, Seconds, Show).For(Object);

    void Show(long count)
    {
        slider.Value = Math.Clamp(count / (float)total, 0, 1);
        percent.Text = $"{(int)(slider.Value * 100)}%";
    }
}

/// <summary>
/// A banner: it slides in from above the screen, stays, leaves and calls the next. Over open windows it is smaller, and leaves their titles free.
/// </summary>
public class UINotifyBanner : Component
{
    const float Hidden = 60, Shown = -116, AtEdge = -15, EdgeScale = .58f;

    public SceneObject root = null!;
    public float tween_speed = .5f, stay = 3;

    double wait_time;

    protected override void Start() => StartRoutine(Play());

    IEnumerator Play()
    {
        root.Position = new(0, Hidden, 0);
        wait_time = Time.Now + MathF.Max(stay, tween_speed + Reading.Seconds(Object));
        bool? at_edge = null;
        while (Time.Now < wait_time)
        {
            bool windows = UIPopupRoot.Instance.IsOpen();
            if (at_edge != windows) Show(windows);
            at_edge = windows;
            yield return null;
        }
        TweenPosition.Begin(root, tween_speed, new(0, Hidden, 0), Ease.InBack);
        yield return tween_speed;
        UIPanelNotification.Instance.Next();
    }

    void Show(bool at_edge)
    {
        root.Scale = new(at_edge ? EdgeScale : 1);
        TweenPosition.Begin(root, tween_speed, new(0, at_edge ? AtEdge : Shown, 0), at_edge ? Ease.OutCubic : Ease.OutBack);
    }

    public void OnSkip() => wait_time = 0;
}
