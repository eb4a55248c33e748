using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>A bubble in the town. It follows its pivot, keeps a readable size, and leaves when its target is destroyed.</summary>
public class NPCWidget : Component
{
    public Sound? sound;
    /// <summary>A click is ignored while the pointer is over the HUD.</summary>
    public bool IsCheckOverUI = true;
    /// <summary>How high over its pivot it stands, in tiles: a bubble on a seat must clear the head of who sits there.</summary>
    public float lift;
    /// <summary>How far it stands to the right of its pivot, in its own units, to leave room for a neighbour.</summary>
    [Runtime] public float aside;

    /// <summary>The template that it is a copy of.</summary>
    [Runtime] public SceneObject? prefabs;
    [Runtime] public SceneObject? target, pivot;
    [Runtime] public Action<NPCWidget>? onClick;

    protected override void LateUpdate()
    {
        if (target == null && !ReferenceEquals(target, null)) Dispose();
        else Follow();
    }

    public virtual void Follow()
    {
        Object.Scale = SceneTownWidget.Instance.Scale;
        if (pivot == null) return;
        Object.Position = pivot.WorldPosition + Vector3.UnitY * lift;
        if (aside != 0) Object.Position += SceneTown.Instance.camera.child.Right * (aside * Object.Scale.X);
    }

    public virtual void OnClick()
    {
        if (!SceneTown.done || Chapter.IsBlocking || Chapter.IsWidgetLock) return;
        if (UIPopupRoot.Instance.IsOpen() || IsCheckOverUI && CommonUtility.IsOverUI()) return;
        SoundManager2.Instance.Play(sound);
        onClick?.Invoke(this);
    }

    public virtual void Dispose()
    {
        if (SceneTownWidget.Instance != null && prefabs != null) SceneTownWidget.Instance.Return(prefabs, this);
        else Object.Destroy();
    }

    /// <summary>Makes one that was used before look new.</summary>
    public virtual void Reset() { }
}

/// <summary>How far a timed work has come, and how long it still takes.</summary>
public class NPCWidgetTimer : NPCWidget
{
    public Sprite bar = null!;
    public Label label = null!;
    /// <summary>Its end and its length, in ticks of the server's clock.</summary>
    [Runtime] public long time, duration;

    long _secondsShown = -1;

    public override void Reset() => _secondsShown = -1;

    protected override void LateUpdate()
    {
        base.LateUpdate();
        long left = Math.Max(0, time - SyncTimeControl.Instance.date_time_now);
        long seconds = (left + TimeSpan.TicksPerSecond - 1) / TimeSpan.TicksPerSecond;
        if (seconds == _secondsShown) return;
        _secondsShown = seconds;
        bar.Amount = duration > 0 ? 1 - Math.Clamp((float)left / duration, 0, 1) : 1;
        label.Text = StringUtility.toTime(seconds * TimeSpan.TicksPerSecond);
    }
}

/// <summary>A reward that waits, with the picture of its kind.</summary>
public class NPCWidgetReward : NPCWidget
{
    public Sprite image = null!;
    public ITEM[] items = [];

    [Record]
    public class ITEM
    {
        public int id;
        public string icon = "";
    }

    public void Set(int id)
    {
        if (Array.Find(items, item => item.id == id) is { } known) UIAtlasManager.Instance.Set(image, known.icon);
    }
}

/// <summary>The button of a finished work. Its owner hears of the click once the ring has filled.</summary>
public class NPCServiceComplete : NPCWidget
{
    public Sprite icon = null!, bar = null!;
    public float duration = 1;
    /// <summary>It has not been clicked yet.</summary>
    [Runtime] public bool click = true;

    public override void Reset() => (click, bar.Amount) = (true, 0);

    public override void OnClick()
    {
        if (click && !UIPopupRoot.Instance.IsOpen()) Execute();
    }

    public void Execute()
    {
        SoundManager2.Instance.Play(sound);
        click = false;
        StartRoutine(_DoUpdate());
    }

    System.Collections.IEnumerator _DoUpdate()
    {
        for (float passed = 0; passed < duration; passed += TimeControl.deltaTime)
        {
            bar.Amount = passed / duration;
            yield return null;
        }
        // Given back first: the owner may well want another bubble for the same target.
        var collect = onClick;
        Dispose();
        collect?.Invoke(this);
    }
}

/// <summary>Hides a layer of bubbles while something in the town is selected.</summary>
public class NPCUI : Component
{
    public static NPCUI Instance { get; private set; } = null!;

    public Widget canvas = null!;

    protected override void Awake()
    {
        Instance = this;
        SceneTown.objectSelected.Subscribe(selected => canvas.Alpha = selected != null ? 0 : 1).AddTo(this);
    }

    /// <summary>A bubble of the caller's own, outside the pool.</summary>
    public NPCWidget Add(SceneObject template, SceneObject target)
    {
        var widget = template.Copy(Object, active: true).Get<NPCWidget>()!;
        widget.pivot = target;
        widget.Follow();
        return widget;
    }

    public void Dispose(ref NPCWidget? widget) => SceneTownWidget.Instance.Dispose(ref widget);
}
