using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>How full the barn is. Goods count here when their flight lands.</summary>
public class UIWidgetStorage : Component
{
    public SceneObject icon = null!;
    public Label count = null!;
    public Slider slider = null!;

    int value;

    protected override void Awake()
    {
        GameEvent.onLoadComplete.Subscribe(_ => Recount()).AddTo(this);
        GameEvent.Receive(STORAGE_UPDATE).Subscribe(update => Add(update.count)).AddTo(this);
    }

    protected override void OnEnable() => Recount();

    void Recount() => Show(User.me.barn.GetCount());

    void Add(int landed)
    {
        // A count made while goods were in the air has them already.
        int stored = User.me.barn.GetCount();
        Show(landed == 0 ? stored : Math.Min(value + landed, stored));
        UIWidgetCurrency.Pulse(icon);
    }

    void Show(int goods)
    {
        int capacity = User.me.info.GetBarnCapacity();
        value = goods;
        count.Text = $"{goods}/{capacity}";
        slider.Value = capacity > 0 ? goods / (float)capacity : 0;
        slider.Bar!.Image = goods < capacity ? "bar_green" : "bar_gold";
    }

    public void OpenStorage() => UIPopupRoot.Instance.Open("town_storage", 0);
}
