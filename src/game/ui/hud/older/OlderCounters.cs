using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A centred row of stars.</summary>
public class UIWidgetRare : Component
{
    const float Step = 26;

    public SceneObject[] stars = [];

    public void Set(int rare)
    {
        foreach (var (index, star) in stars.Index())
        {
            star.Active = index < rare;
            if (star.Active) star.Position = star.Position with { X = (index - (rare - 1) / 2f) * Step };
        }
    }
}

/// <summary>A bar of five counters, of which those not wanted wait above the screen.</summary>
public class UIWidgetResource : Component
{
    const float Parked = 100;

    public SceneObject coin = null!, cash = null!, stamina = null!, clover = null!, redstone = null!;

    public void Set(bool[] show)
    {
        foreach (var (counter, shown) in new[] { coin, cash, stamina, clover, redstone }.Zip(show))
            counter.Position = counter.Position with { Y = shown ? 0 : Parked };
    }

    public void Show() => Restart("UI_Common_Resource_Enter");
    public void Hide() => Restart("UI_Common_Resource_Exit");

    void Restart(string clip)
    {
        var player = Object.GetOrAdd<ClipPlayer>();
        player.Stop();
        player.Play(clip);
    }
}

/// <summary>Counts the coins and the things of one round.</summary>
public class UIWidgetItemBox : Component
{
    [Record]
    public class ITEM
    {
        public SceneObject @object = null!;
        public Label count = null!;

        int value;

        public void Start() => count.Text = "0";

        public void Add(int amount)
        {
            value += amount;
            count.Text = $"{value}";
            @object.KillTweens();
            @object.Scale = Vector3.One;
            @object.ScaleTo(1.2f, .1f).Loops(2, backAndForth: true);
        }
    }

    public ITEM coin = new(), item = new();

    protected override void Start()
    {
        coin.Start();
        item.Start();
    }

    public void OnGameEventNotify(string tag, int id, int count, int[] args)
    {
        if (tag == "get_coin") coin.Add(count);
        else if (tag is "obtain_sushi" or "get_material" or "get_cash" or "get_token") item.Add(1);
    }
}

/// <summary>"+5", which jumps up and flies into a corner of the screen.</summary>
public abstract class UIWidgetEarnResource : Component
{
    public enum PIVOT { TopLeft, Top, TopRight }

    const float Flight = 2;

    public PIVOT pivot;
    /// <summary>From the corner.</summary>
    public Vector3 offset;
    public Label label = null!;
    public Sprite icon = null!;
    /// <summary>Of its first jump, in degrees.</summary>
    public float angle = 90;
    public string pre_fix = "";

    Vector3 Corner => pivot switch
    {
        PIVOT.TopLeft => new(offset.X, UITools.Height - offset.Y, 0),
        PIVOT.TopRight => new(UITools.Width - offset.X, UITools.Height - offset.Y, 0),
        _ => default,
    };

    public static void Create(string name, Vector3 position, int value) => Create(Template(name), position, value);
    public static void Create(SceneObject template, Vector3 position, int value) => Copy(template).Set(position, value);
    public static void Create(string name, Vector3 position, string image, int count) =>
        Create(Template(name), position, image, count);
    public static void Create(SceneObject template, Vector3 position, string image, int count) =>
        Copy(template).Set(position, image, count);

    public void Set(Vector3 position, string image, int count)
    {
        UIAtlasManager.Instance.Set(icon, image, makePixelPerfect: true);
        Set(position, count);
    }

    public void Set(Vector3 position, int value)
    {
        label.Text = $"{pre_fix}+{value}";
        Fly(position, Ease.OutQuart);
    }

    /// <summary>Rests a second before it flies, evenly.</summary>
    public IEnumerator _Update(Vector3 position)
    {
        Object.Position = position;
        yield return 1f;
        Fly(position, Ease.Linear);
    }

    public IEnumerator _Move(Vector3 start, Vector3 end, float duration)
    {
        for (float time = 0; time < duration;)
        {
            time = MathF.Min(time + TimeControl.deltaTime, duration);
            Object.Position = Vector3.Lerp(start, end, Ease.OutCirc.At(time / duration));
            yield return null;
        }
    }

    protected virtual void OnFinish() { }

    void Fly(Vector3 from, Ease ease)
    {
        var (up, right) = float.SinCos(float.DegreesToRadians(angle));
        Vector3[] path = [from, from + new Vector3(right, up, 0) * Dice.Range(90f, 100f), Corner];
        Object.Position = from;
        Tweens.Number(0, 1, Flight, t => Object.Position = Spline.At(path, t)).For(Object).Eased(ease)
            .OnFinished(OnComplete);
    }

    void OnComplete()
    {
        OnFinish();
        Object.Destroy();
    }

    static SceneObject Template(string name) =>
        Resources.Load<SceneObject>(name) ?? throw new FileNotFoundException($"no template '{name}'");

    static UIWidgetEarnResource Copy(SceneObject template) =>
        template.Copy(UIPosition.Instance.pivot, active: true).Get<UIWidgetEarnResource>()!;
}

public class UIWidgetEarnCoin : UIWidgetEarnResource;
public class UIWidgetEarnExp : UIWidgetEarnResource;
public class UIWidgetEarnMaterial : UIWidgetEarnResource;
