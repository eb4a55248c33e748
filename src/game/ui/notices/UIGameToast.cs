using Engine;

/// <summary>
/// Lines such as "+3" with an icon, one after the other at an object: <c>Begin()</c>, <c>Add</c> for each,
/// <c>End()</c>. Gains rise, and what is spent sinks.
/// </summary>
public class UIGameToast : Component
{
    sealed class TOAST
    {
        public readonly Queue<Item> list = [];
        public SceneObject? parent;
        public double due;
    }

    public static UIGameToast Instance { get; private set; } = null!;

    public SceneObject item = null!;
    /// <summary>Seconds between the lines of one batch.</summary>
    public float time_interval = .5f;

    readonly List<TOAST> list = [];
    TOAST? temp;

    protected override void Awake() => Instance = this;

    public void Begin() => temp = new();

    /// <summary>The parent may be a thing of the town or a widget; all lines of a batch rise over that of the last.</summary>
    public void Add(int id, int count, SceneObject? parent = null)
    {
        if (temp == null) return;
        temp.parent = parent;
        temp.list.Enqueue(new(id, count));
    }

    public void End()
    {
        if (temp != null && !list.Contains(temp)) list.Add(temp);
    }

    // Over a building that has just been paid for stands its timer.
    static void Sink(TweenPosition motion)
    {
        motion.From *= -1;
        motion.To *= -.5f;
    }

    protected override void Update()
    {
        foreach (var batch in list)
        {
            if (Time.RealNow < batch.due || !batch.list.TryDequeue(out var line)) continue;
            batch.due = Time.RealNow + time_interval - 1e-6;
            var copy = Widget.AddChild(Object, item);
            copy.Get<UIToastItem>()!.parent = batch.parent;
            if (line.count < 0) Sink(copy.GetBelow<TweenPosition>()!);
            copy.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(line.id)).SetText("txt_count", $"{line.count:+#,0;-#,0;0}");
        }
        list.RemoveAll(static batch => batch.list.Count == 0);
    }
}
