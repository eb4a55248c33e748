using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>
/// How full a storage of goods is, or how many there are of one. Goods count here when their flight lands.
/// </summary>
public class UIWidgetStorage : Component
{
    const string Opening = "barn_open", Closing = "barn_close";
    const float OpenFor = 2;

    public enum COUNT_DISPLAY_TYPE { TOTAL_COUNT, ITEM_COUNT }

    public SceneObject icon = null!;
    /// <summary>Starts anew with every count.</summary>
    public SceneObject? fx;
    public Label count = null!;
    public Slider? slider;
    /// <summary>"barn", "barn2" or "silo", which has the stored buildings' slots.</summary>
    public string type = "silo";
    public COUNT_DISPLAY_TYPE count_display_type;
    public GameEvent.BEHAVIOUR update_behaviour = STORAGE_UPDATE, goods_move_behaviour = GOODS_MOVE;
    /// <summary>An event whose count replaces the value, to be seen with the next update.</summary>
    public GameEvent.BEHAVIOUR init_storage_count_behaviour = NONE;

    int item_id, value;
    ClipPlayer? _animation;
    /// <summary>The icon has opened, and not begun to close.</summary>
    bool _open;

    int Stored => count_display_type == COUNT_DISPLAY_TYPE.ITEM_COUNT ? AssetHelper.GetCount(item_id) : type switch
    {
        "barn" => User.me.barn.GetCount(),
        "barn2" => User.me.barn2.GetCount(),
        "silo" => BuildingHelper.GetBuildingStorageCount(User.me.building.data),
        _ => 0,
    };

    int Capacity => type switch
    {
        "barn" => User.me.info.GetBarnCapacity(),
        "barn2" => int.MaxValue,
        "silo" => User.me.info.GetSiloCapacity(),
        _ => 0,
    };

    protected override void Awake()
    {
        _animation = Object.Get<ClipPlayer>();
        GameEvent.onLoadComplete.Subscribe(_ => Recount()).AddTo(this);
        GameEvent.Receive(update_behaviour).Subscribe(Add).AddTo(this);
        GameEvent.Receive(goods_move_behaviour).Subscribe(_ => OpenIcon()).AddTo(this);
        if (init_storage_count_behaviour != NONE)
            GameEvent.Receive(init_storage_count_behaviour).Subscribe(given => value = given.count).AddTo(this);
    }

    protected override void OnEnable()
    {
        Recount();
        CloseIconSoon();
    }

    void Recount() => Show(Stored);

    void Add(GameEvent landed)
    {
        item_id = landed.id;
        // A count made while goods were in the air has them already.
        Show(landed.count == 0 ? Stored : Math.Min(value + landed.count, Stored));
        CloseIconSoon();
        UIWidgetCurrency.Pulse(icon);
        if (fx == null) return;
        fx.Active = false;
        fx.Active = true;
    }

    void Show(int goods)
    {
        value = goods;
        bool total = count_display_type == COUNT_DISPLAY_TYPE.TOTAL_COUNT;
        count.Text = total ? $"{goods}/{Capacity}" : $"{goods}";
        if (!total || slider == null) return;
        slider.Value = Capacity > 0 ? goods / (float)Capacity : 0;
        slider.Bar!.Image = goods < Capacity ? "bar_green" : "bar_gold";
    }

    void OpenIcon()
    {
        if (_animation == null) return;
        StopRoutines();
        if (_open) return;
        _open = true;
        _animation[Opening]!.Wrap = ClipWrap.Hold;
        _animation.Play(Opening);
    }

    void CloseIconSoon()
    {
        if (!_open || !Running) return;
        StopRoutines();
        StartRoutine(_Close());
    }

    IEnumerator _Close()
    {
        yield return OpenFor;
        _open = false;
        _animation!.Play(Closing);
    }

    public void OpenStorage() => UIPopupRoot.Instance.Open("town_storage", 0);
}
