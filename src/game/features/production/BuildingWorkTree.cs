using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// A tree on which four fruits grow, one after the other. A new one is full.
/// </summary>
public class BuildingWorkTree : BuildingWork
{
    /// <summary>It shows two models for each fruit.</summary>
    const int Banana = 33010;

    public enum STATE { WORKING, COMPLETE }

    /// <summary>Times are ticks of the server's clock.</summary>
    public class FRUIT
    {
        public int id, max_count = 4;
        /// <summary>When the tree is full again, and how long one fruit grows.</summary>
        public long time, duration;
    }

    public readonly FRUIT Fruit = new();
    public readonly ReactiveProperty<int> fruit_count = new();
    public SceneObject[] fruit_objects = [];
    public SceneObject? finish_particle;

    static long Now => SyncTimeControl.Instance.date_time_now;
    public long Remaining => Math.Max(0, Fruit.time - Now);
    public int CashPrice => TimeControl.Instance.toCash(Remaining);
    public int HeartPrice => TimeControl.Instance.toHeart(Remaining, 1);

    public int GetCount() =>
        Remaining == 0 ? Fruit.max_count : (int)((Fruit.duration * Fruit.max_count - Remaining) / Fruit.duration);

    public STATE GetState() => GetCount() == Fruit.max_count ? STATE.COMPLETE : STATE.WORKING;
    public override bool IsSerialize() => true;
    public override void Save(IData stream) => stream.AddNumber("time", Fruit.time);
    public override void Load(IData stream) => Fruit.time = stream.GetLong("time") ?? Fruit.time;

    public override void Visit() => Load();
    public override bool HasCompletedWork() => GetCount() > 0;
    public override SceneObject? OpenPopup() => GetCount() > 0 ? null : UIPopupRoot.Instance.Open("town_tree", this);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        Fruit.id = ((BuildingProductData)b.data!).products[0];
        Fruit.duration = GameDatabaseSearch.Recipe(Fruit.id)!.make_time * TimeSpan.TicksPerSecond;
        Fruit.time = Now;
        fruit_count.Subscribe(ShowFruit).AddTo(this);
    }

    protected override void Update() => fruit_count.Value = GetCount();

    void ShowFruit(int count)
    {
        foreach (var (i, fruit) in fruit_objects.Index()) fruit.Active = i < (Fruit.id == Banana ? 2 * count : count);
        if (finish_particle != null) finish_particle.Active = count > 0;
    }

    public override void CompletedWork()
    {
        if (User.me.barn.GetCount() >= User.me.info.GetBarnCapacity())
        {
            UIToast.Message(Localization.Get("374 The barn is full."));
            return;
        }
        FullAt(Now + Remaining + Fruit.duration);
        GameEvent.Obtain(Fruit.id, 1, UITools.GetPosition(Object));
        GameEvent.Publish(GameEvent.BEHAVIOUR.GOOD_OBTAIN_IN_FACTORY, count: 1);
    }

    public void FillByCash()
    {
        if (Remaining > 0) Cash.AskToFinish(CashPrice, () =>
        {
            // It grows on while the question stands.
            if (Remaining == 0) return;
            Cash.Spend(CashPrice, "FillByCash", Fruit.id, this);
            FullAt(Now);
        });
    }

    public virtual void ReduceTime()
    {
        if (Remaining == 0) return;
        if (User.me.info.Heart < HeartPrice)
        {
            UIToast.Message(Localization.Get("486 Not enough hearts."));
            return;
        }
        GameEvent.Use(KZMType.Heart, HeartPrice);
        FullAt(Now);
    }

    void FullAt(long time)
    {
        Fruit.time = time;
        Save(true);
    }
}

/// <summary>A small card over a bare tree, which fills it for cash or hearts.</summary>
public class UIPopupTree : UIPopupOfSelection
{
    const float OverTheGround = 1.5f;
    static readonly System.Numerics.Vector2 Margin = new(16);

    public Engine.Widget card = null!;

    BuildingWorkTree? work;
    long _secondShown;

    public void Open(BuildingWorkTree tree)
    {
        work = tree;
        _secondShown = -1;
        Widgets.SetText("txt_title", tree.building.data!.name);
        Begin();
    }

    /// <summary>The card stays over its tree, and wholly on the screen, also when the window changes its size.</summary>
    protected override void LateUpdate()
    {
        if (work == null) return;
        var at = UITools.GetPosition(work.Object, new(0, OverTheGround, 0));
        var half = card.Size / 2 + Margin;
        var middle = System.Numerics.Vector2.Clamp(new(at.X, at.Y + half.Y), half, UITools.Size - half);
        card.Object.Position = new(middle - UITools.Half, 0);
    }

    protected override void Update()
    {
        if (work == null || work.Remaining / TimeSpan.TicksPerSecond == _secondShown && work.Remaining > 0) return;
        _secondShown = work.Remaining / TimeSpan.TicksPerSecond;
        if (work.GetState() == BuildingWorkTree.STATE.COMPLETE)
        {
            OnClose();
            return;
        }
        Widgets.SetText("txt_desc", Localization.Format("tree.all", work.Fruit.max_count))
            .SetText("txt_time", StringUtility.toUtcTimeWatch(work.Remaining / TimeSpan.TicksPerSecond))
            .SetText("txt_good", Figures.Number(work.CashPrice)).SetText("txt_heart", Figures.Number(work.HeartPrice))
            .SetButtonEnable("img_heart", User.me.info.Heart >= work.HeartPrice);
    }

    public void OnReduceTime() => work!.ReduceTime();

    public void OnFillTreeByCash() => work!.FillByCash();
}
