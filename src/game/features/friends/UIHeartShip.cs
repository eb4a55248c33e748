using System.Collections;
using System.Numerics;
using Engine;
using SimpleObjectPool;
using USER;

namespace TOWN;

/// <summary>The hearts of all waiting presents drop into a pile, and burst away when they are taken.</summary>
public class UIHeartShip : Component
{
    const int HeartId = (int)KZMType.Heart, InLargeHeart = 10;
    /// <summary>Stands after the count; it limits nothing.</summary>
    const int ShownCapacity = 100;

    public SPAWN_POSITION spawn_positions = new();
    /// <summary>Has the <see cref="Basin"/>; the drop points and the explosion are its children.</summary>
    public SceneObject heart_root = null!;
    public SceneObject heart_small = null!, heart_large = null!, explosion_position = null!, heart_count_root = null!;
    public RangeSingle spawn_interval = new(.3f, .7f), despawn_pop_power = new(5, 10);
    public float despawn_pop_time = 1, despawn_pop_ani_time = .75f, explosion_upwards_modifier;
    public Disc.Push explosion_force_mode;
    public Button heart_receive_button = null!;

    readonly List<string> item_ids = [];
    int heart_count;

    static GameSparksFriendPresents Presents => GameSparksContents.Instance.friend_presents;

    SPAWNER heart_small_spawner => field ??= new(heart_root, heart_small);
    SPAWNER heart_large_spawner => field ??= new(heart_root, heart_large);

    /// <summary>The hearts of one size, used again.</summary>
    class SPAWNER(SceneObject root, SceneObject template)
    {
        readonly ObjectPool<SceneObject> pool = new(() => template.Copy(root));

        public List<SceneObject> List { get; } = [];

        public void Spawn(Vector3 position)
        {
            var heart = pool.Get();
            var tween = heart.Get<TweenScale>()!;
            heart.Active = true;
            heart.Position = position;
            tween.Reset();
            tween.Enabled = false;
            List.Add(heart);
        }

        public void Clear()
        {
            foreach (var heart in List.Where(heart => heart != null))
            {
                heart.Active = false;
                pool.Put(heart);
            }
            List.Clear();
        }
    }

    /// <summary>Deals the drop points like cards, each as often as its weight says.</summary>
    [Record]
    public class SPAWN_POSITION
    {
        public List<POSITION> positions = [];
        public RangeSingle spawn_error = new(-10, 10);

        int offset;

        [Record]
        public class POSITION
        {
            public int weight = 1;
            public SceneObject? position;
        }

        List<SceneObject> queue => field ??= [.. positions.Where(IsUsable).SelectMany(Copies)];

        static bool IsUsable(POSITION point) => point.position != null && point.weight > 0;
        static int GetGCD(int x, int y) => y == 0 ? x : GetGCD(y, x % y);

        int GetTotalWieght() => positions.Sum(point => point.weight);

        int GetLength() =>
            positions.Where(IsUsable)
                .Aggregate(1, (length, point) => length * point.weight / GetGCD(length, point.weight));

        IEnumerable<SceneObject> Copies(POSITION point)
        {
            float share = (float)point.weight / GetTotalWieght();
            return Enumerable.Repeat(
                point.position!, (int)MathF.Round(share * Math.Max(GetLength(), GetTotalWieght())));
        }

        public void Shuffle()
        {
            offset = 0;
            queue.Shuffle();
        }

        public Vector3 Get()
        {
            if (offset >= queue.Count) Shuffle();
            return queue[offset++].Position + Vector3.UnitX * spawn_error.GetShuffle();
        }
    }

    public void Open()
    {
        Close();
        StopRoutines();
        var waiting = Presents.receive_list.FindAll(present => present.ContainsKey("data"));
        heart_count = waiting.SelectMany(GameSparksFriendPresents.HeartsIn)
            .Sum(hearts => hearts.GetIntOrDefault("count"));
        item_ids.Clear();
        item_ids.AddRange(waiting.Select(present => present.GetString("id") ?? ""));
        Paint();
        if (heart_count > 0) StartRoutine(Drop(heart_count / InLargeHeart, heart_count % InLargeHeart));
    }

    public void Close()
    {
        heart_small_spawner.Clear();
        heart_large_spawner.Clear();
    }

    void Paint()
    {
        heart_count_root.GetWidgetHelper().SetText("txt_heart_count", $"{heart_count}/{ShownCapacity}");
        heart_receive_button.ButtonEnable(heart_count > 0);
    }

    IEnumerator Drop(int large, int small)
    {
        spawn_positions.Shuffle();
        while (large + small > 0)
        {
            bool isLarge = small < large;
            (isLarge ? heart_large_spawner : heart_small_spawner).Spawn(spawn_positions.Get());
            if (isLarge) large--;
            else small--;
            yield return spawn_interval.GetShuffle();
        }
    }

    public void OnReceive()
    {
        if (heart_count > 0) Presents.FRIENDSHIP_RECEIVE_LIST([.. item_ids], Credit);
    }

    void Credit(int count)
    {
        float luck = BuffHelper.GetBuffRateValue(
            User.me, target: 0, BuildingUpgradeBuff.HEART_ADD, SyncTimeControl.Instance.date_time_now);
        if (count > 0) count += item_ids.Count(_ => Dice.Range(0f, 1f) < luck);
        GameEvent.Publish(GameEvent.BEHAVIOUR.HEART_OBTAIN, HeartId, count, heart_root.WorldPosition, Space.World);
        LogEvent.GetGameLogItem().AddString("type", "HEART_OBTAIN").AddNumber("count", count)
            .AddNumber("total", User.me.info.Heart).AddClass(this).AddTimeStamp().AddID(HeartId).Send(immediate: false);
        heart_count = 0;
        Paint();
        StopRoutines();
        if (Running) StartRoutine(Pop());
    }

    IEnumerator Pop()
    {
        List<SceneObject> hearts = [.. heart_large_spawner.List, .. heart_small_spawner.List];
        float step = MathF.Max(0, (despawn_pop_time - despawn_pop_ani_time) / Math.Max(1, hearts.Count));
        foreach (var (place, heart) in hearts.Index())
        {
            var tween = heart.Get<TweenScale>()!;
            tween.Delay = place * step;
            tween.Duration = despawn_pop_ani_time;
            tween.PlayFromStart();
            AddExplosionForce(heart.Get<Disc>()!, despawn_pop_power.GetShuffle());
        }
        yield return despawn_pop_time;
        Close();
    }

    /// <summary>The push fades to nothing at one of the basin's metres from the explosion.</summary>
    void AddExplosionForce(Disc body, float force)
    {
        var away = (body.Object.Position - explosion_position.Position).AsVector2() / heart_root.Get<Basin>()!.Metre;
        float strength = force * Math.Clamp(1 - away.Length(), 0, 1);
        away.Y += explosion_upwards_modifier;
        body.AddForce(
            strength * (away == Vector2.Zero ? Vector2.UnitY : Vector2.Normalize(away)), explosion_force_mode);
    }
}
