using System.Collections;
using System.Numerics;
using Engine;
using static GameEvent;

namespace UI;

/// <summary>A point of the interface: in the space of what flies there (Self), or where a widget stands in the world.</summary>
public readonly record struct POSITION(Vector3 value, Space space = Space.Self)
{
    public Vector3 Get(SceneObject parent) => space == Space.World ? parent.ToLocal(value) : value;
}

/// <summary>
/// An icon that flies from where something was obtained to its place in the HUD. The gain is booked already; the counters hear of it when
/// the icon lands.
/// </summary>
public class BaseObjectMovement : Component
{
    const float Stagger = .8f, Swing = 300;
    const string Stars = "ui_obtain_complete";

    /// <summary>Cleared, the next flight of goods leaves the barn button still, and sets it again.</summary>
    public static bool BARN_ANIM_USE = true;
    /// <summary>
    /// Seconds that the next flight waits for those before it; 0 begins a new batch. So does every frame: what one deed brings is sent in one.
    /// </summary>
    public static float delay { get => _frame == Time.Frame ? _delay : 0; set => (_frame, _delay) = (Time.Frame, value); }
    /// <summary>The hop of what has no place in the HUD.</summary>
    public static readonly Vector3 barn2_offset = new(0, 80, 0);

    static int _frame;
    static float _delay;

    /// <summary>Fades by <see cref="CalcAlpha"/>.</summary>
    public Widget? widget;
    public Vector3 start_scale = new(1.1f, 1.1f, 1);
    /// <summary>Seconds of the flight.</summary>
    public float speed = 1;

    static BaseObjectMovement() => World.Emptied += static () => delay = 0;

    protected virtual void OnStart(string value, int count) { }
    protected virtual void OnComplete() { }
    protected virtual float CalcAlpha(float amount) => 1;
    protected virtual Vector3 CalcPosition(Vector3 start, Vector3 middle, Vector3 end, float amount) =>
        MathUtility.Bezier(start, middle, end, amount);

    /// <summary>Begins a new batch.</summary>
    public static void Reset(int count = 0) => delay = 0;

    public static Vector3 GetLocalPosition(Vector3 point, Space space, SceneObject parent) => new POSITION(point, space).Get(parent);

    /// <summary>The flight of an obtained asset. Without a start (zero) nothing flies, and the counters hear of it at once.</summary>
    public static void rewardCreate(KZMType type, int count, int value, Vector3 start, Space start_space)
    {
        if (RouteOf(type, count, value) is not var (template, place, arrive)) return;
        if (start == Vector3.Zero || UIPosition.Instance == null)
        {
            arrive?.Invoke();
            return;
        }
        var item = GameObjectPool.Instance == null ? null : GameObjectPool.Instance.Create("ui_obtain_" + template);
        if (item == null) arrive?.Invoke();
        else Send(item, type < KZMType.Exp ? AssetHelper.GetResource(value) : "", count, new(start, start_space), End, arrive, place);

        Vector3 End()
        {
            var places = UIPosition.Instance;
            return place is null ? GetLocalPosition(start, start_space, places.pivot) + barn2_offset : places.GetLocalPosition(places[place]);
        }
    }

    static (string Template, string? Place, Action? Arrive)? RouteOf(KZMType type, int count, int id)
    {
        var goods = type switch
        {
            KZMType.Recipe => GameDatabaseSearch.Recipe(id),
            KZMType.Material => GameDatabaseSearch.Material(id),
            KZMType.Crop => GameDatabaseSearch.Item(id),
            _ => null,
        };
        bool stored = goods is { storage: true };
        var plus = id >= 1 ? "_plus" : "";
        return type switch
        {
            KZMType.Recipe when IDHelper.IsEventGoods(id) && goods is RecipeData recipe && recipe.attribute.Contains(1) =>
                ("island", "island_event", Tell(stored ? BEHAVIOUR.STORAGE_UPDATE : BEHAVIOUR.STORAGE_UPDATE_2)),
            _ when stored => ("object", "barn", Tell(BEHAVIOUR.STORAGE_UPDATE)),
            KZMType.Recipe or KZMType.Material or KZMType.Crop or KZMType.Scroll => ("object_2", null, Tell(BEHAVIOUR.STORAGE_UPDATE_2)),
            KZMType.Building => ("object_3", "build", Tell(BEHAVIOUR.BUILDING_STORAGE)),
            KZMType.Shard => ("object_shard_2", "build", Tell(BEHAVIOUR.STORAGE_UPDATE_2)),
            KZMType.Buff => ("object_2", null, null),
            KZMType.Exp => ("exp" + plus, "exp", Raise),
            KZMType.BlueStone => ("cash", "cash", Raise),
            KZMType.Gold => ("gold" + plus, "coin", Raise),
            KZMType.Bell => ("bell", "exp", Raise),
            KZMType.Heart => ("heart", "heart", Raise),
            KZMType.Clover => ("clover", "clover", Raise),
            KZMType.VipCoin => ("vip" + plus, "cash", Raise),
            _ => null,
        };

        Action Tell(BEHAVIOUR kind) => () => Publish(kind, id, count);
        void Raise() => EarnManager.RaiseCounter(type, count);
    }

    /// <summary>The flight of a template of the interface's pool.</summary>
    public static void Create(string resource, string icon, int count, Vector3 start, Space start_space, Vector3 end, Space end_space,
        Action? onComplete = null)
    {
        var item = start == Vector3.Zero || GameObjectPool.Instance == null ? null : GameObjectPool.Instance.Create(resource);
        if (item == null) onComplete?.Invoke();
        else Create(item, icon, count, start, start_space, end, end_space, onComplete);
    }

    public static void Create(SceneObject? item, string icon, int count, Vector3 start, Space start_space, Vector3 end, Space end_space,
        Action? onComplete = null)
    {
        if (item == null) return;
        if (start == Vector3.Zero)
        {
            onComplete?.Invoke();
            item.Destroy();
            return;
        }
        Send(item, icon, count, new(start, start_space), () => GetLocalPosition(end, end_space, UIPosition.Instance.pivot), onComplete);
    }

    /// <param name="end">Asked when the flight begins: the window from which it comes may have closed by then, and its purse with it.</param>
    /// <param name="place">That of the HUD at its end, if there is one: it glitters unless a popup hides it.</param>
    static void Send(SceneObject item, string icon, int count, POSITION start, Func<Vector3> end, Action? onComplete, string? place = null)
    {
        item.PutInto(UIPosition.Instance.pivot);
        if (item.Get<BaseObjectMovement>() is not { } flight) return;
        flight.OnStart(icon, count);
        flight.StopRoutines();
        flight.StartRoutine(flight.DoUpdate(start, end, place, delay, onComplete));
        delay += Stagger;
    }

    IEnumerator DoUpdate(POSITION start, Func<Vector3> end, string? place, float wait, Action? onComplete)
    {
        var pivot = Object.Parent!;
        Object.Position = start.Get(pivot);
        Object.Scale = start_scale;
        if (widget != null) widget.Alpha = 1;
        if (wait > 0) yield return wait;

        // It dips towards the side of its target before it swings up to it.
        var (from, to) = (start.Get(pivot), end());
        var middle = from + Swing * Vector3.Normalize(new(to.X < from.X ? -1 : 1, -1, 0));
        Object.Scale = new(.9f, .9f, 1);
        yield return Progress.Over(speed, p =>
        {
            if (widget != null) widget.Alpha = CalcAlpha(p);
            Object.Position = CalcPosition(from, middle, to, Ease.InCubic.At(p));
        });

        OnComplete();
        if (onComplete != null) Guard.Run(onComplete);
        SoundManager2.Instance.Play("pickup_5");
        if (place == null || UIPosition.Instance.Shows(place)) Sparkle(pivot, to);
        GameObjectPool.Instance.Destroy(Object);
    }

    /// <summary>What arrives in the HUD glitters.</summary>
    internal static void Sparkle(SceneObject pivot, Vector3 at)
    {
        if (GameObjectPool.Instance.Create(Stars) is not { } sparkle) return;
        sparkle.PutInto(pivot);
        sparkle.Position = at;
    }

    /// <summary>A popup opens over the counters: what glittered there ends.</summary>
    internal static void EndSparkles()
    {
        if (UIPosition.Instance == null) return;
        foreach (var flying in UIPosition.Instance.pivot.Children) if (flying.Name == Stars) flying.Active = false;
    }
}

static class Progress
{
    /// <summary>A routine that shows each frame's step from above 0 to exactly 1, and ends a frame later.</summary>
    public static IEnumerator Over(float seconds, Action<float> show)
    {
        for (float t = 0; t < seconds;)
        {
            t = Math.Min(t + Time.Delta, seconds);
            show(t / seconds);
            yield return null;
        }
    }
}
