using System.Collections;
using Engine;

/// <summary>Keeps the pointer from the game while an answer is awaited, and shows that when it takes a while.</summary>
public class NetBlock : Component
{
    const float Worrying = 5;

    public static NetBlock Instance { get; private set; } = null!;

    public SceneObject main = null!, progress = null!, wifi = null!;
    public Sprite back = null!;

    protected override void Awake()
    {
        Instance = this;
        BackKey.Locks.Add(() => main.Active);
    }

    /// <param name="type">0 blocks unseen until the mark shows; any other dims the screen at once.</param>
    /// <param name="delay">Seconds before the mark shows.</param>
    /// <param name="expire">Seconds after which it hides by itself, if above 0.</param>
    public void Show(int type, float delay, float expire)
    {
        Hide();
        main.Active = true;
        back.Object.Active = type != 0;
        StartRoutine(Indicate(delay));
        if (expire > 0) StartRoutine(Expire(expire));
    }

    public void Hide()
    {
        StopRoutines();
        main.Active = progress.Active = wifi.Active = false;
    }

    IEnumerator Indicate(float delay)
    {
        yield return delay;
        progress.Active = back.Object.Active = true;
        yield return Math.Max(0, Worrying - delay);
        wifi.Active = true;
    }

    IEnumerator Expire(float seconds)
    {
        yield return seconds;
        Hide();
    }
}

/// <summary>Two small marks that block nothing: a request is under way, and the back end is away.</summary>
public class NetWait : Component
{
    /// <summary>Seconds of waiting that are not worth a mark.</summary>
    public const float Unnoticed = .4f;

    public static NetWait Instance { get; private set; } = null!;

    public SceneObject main = null!, main2 = null!;

    float time;

    protected override void Awake() => Instance = this;

    public bool IsShow() => main.Active;

    public void Show(float delay)
    {
        main.Active = true;
        time = delay;
        ShowSprite(delay <= 0);
    }

    public void Hide() => (main.Active, time) = (false, 0);
    public void Show2() => main2.Active = true;
    /// <summary>What the mark of <see cref="Show2"/> says.</summary>
    public void Explain(string textKey) => main2.GetWidgetHelper().SetTextKey("txt_offline", textKey);
    public void Hide2() => main2.Active = false;
    public void ShowSprite(bool show) => main.Get<Widget>()!.Alpha = show ? 1 : 0;

    protected override void Update()
    {
        if (time > 0) time -= Time.Delta;
        // While the screen is blocked, the larger mark in its middle says the same.
        if (main.Active) ShowSprite(time <= 0 && !NetBlock.Instance.progress.Active);
    }
}

/// <summary>The band on which the back end's notices pass by, one after the other.</summary>
public class NetNotice : Component
{
    public static NetNotice Instance { get; private set; } = null!;

    public SceneObject main = null!;
    public Widget scroll = null!;
    public Label label = null!;
    /// <summary>Units a second.</summary>
    public float speed = 110;

    readonly Queue<(string Message, int Count, float Interval)> list = [];

    protected override void Awake() => Instance = this;

    /// <param name="count">How often it passes.</param>
    /// <param name="interval">Seconds of rest after each pass.</param>
    public void Add(string message, int count, float interval)
    {
        list.Enqueue((message, count, interval));
        if (!main.Active) StartRoutine(Play());
    }

    public void Clear() => list.Clear();

    IEnumerator Play()
    {
        main.Active = true;
        while (list.TryDequeue(out var notice))
        {
            label.Text = notice.Message;
            for (int pass = 0; pass < notice.Count; pass++)
            {
                float edge = (scroll.Width + label.Width) / 2f;
                for (float x = edge; x > -edge; x -= speed * Time.Delta)
                {
                    label.Object.Position = new(x, 0, 0);
                    yield return null;
                }
                yield return notice.Interval;
            }
        }
        main.Active = false;
    }
}
