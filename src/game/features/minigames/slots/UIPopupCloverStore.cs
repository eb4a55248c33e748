using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>Where tips are spent: the two slot machines and a shop of boxes, each a page.</summary>
public class UIPopupCloverStore : UIPopupOfSelection
{
    /// <summary>
    /// The counter of tips. It is told when to show a win, which is booked while the reels still turn.
    /// </summary>
    [Record]
    public class CURRENCY
    {
        public Label main = null!;
        /// <summary>The label of a gain.</summary>
        public SceneObject item = null!;
        /// <summary>The price of a play, and the unit of its wins.</summary>
        public int use_value = 5;

        public void Update() => main.Text = $"{User.me.info.Clover:N0}";

        public void use()
        {
            Add(-use_value);
            Update();
        }

        public void success(int multiple) => Add(multiple * use_value);

        static void Add(int tips)
        {
            AssetHelper.AddCount(KZMType.Clover, tips);
            SceneTownCurrency.Instance.Add(KZMType.Clover, tips);
            GameEvent.Publish(GameEvent.BEHAVIOUR.CLOVER_UPDATE);
        }

        public void move(Vector3 world, int value)
        {
            item.WorldPosition = world;
            item.Get<Engine.Widget>()!.Alpha = 1;
            item.GetWidgetHelper().SetText("txt_count", Figures.Gain(value));
            item.PunchScale(new(.3f, .3f, 0), .5f);
        }

        public void MoveHide() => item.Get<Engine.Widget>()!.Alpha = 0;
    }

    public CURRENCY currency = new();
    /// <summary>The pages, and their tabs; a tab's name ends in the number of its page.</summary>
    public SceneObject[] popup = [];
    public Toggle[] tab = [];
    public UIPopupSlotMachine machine = null!;
    public UIPopupSlotMachine2 prize_machine = null!;

    int select_tab = -1;

    bool IsBusy => machine.isPlaying.Value || prize_machine.isPlaying.Value;

    protected override void Awake()
    {
        machine.isPlaying.Merge(prize_machine.isPlaying).Subscribe(_ =>
        {
            foreach (var one in tab) one.Get<HitArea>()!.Enabled = !IsBusy;
        }).AddTo(this);
        // Tips that are bought over the store.
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLOVER_UPDATE).Where(_ => Running && !IsBusy)
            .Subscribe(_ => currency.Update()).AddTo(this);
    }

    public void Open()
    {
        tab[0].Value = true;
        SelectTab(0);
        Begin();
    }

    public void SelectTab(int index)
    {
        if (IsBusy) return;
        if (select_tab >= 0) popup[select_tab].Send("Close");
        select_tab = index;
        popup[index].Active = true;
        popup[index].Send("Open");
        currency.Update();
        currency.MoveHide();
    }

    public void OnSelectTab(Toggle toggle)
    {
        int index = StringUtility.GetIndex(toggle.Name);
        if (toggle.Value && index != select_tab) SelectTab(index);
    }

    public override void Close()
    {
        if (!IsBusy) base.Close();
    }

    public override void OnClose()
    {
        if (!IsBusy)
        {
            base.OnClose();
            return;
        }
        machine.SetAutoPlay(false);     // or whoever waits as he is told would play on
        UIToast.Message(Localization.Get("slots.busy"));
    }
}

/// <summary>The store's page of boxes, each of which holds one draw.</summary>
public class UIPopupCloverShop : Component
{
    const int FirstBox = 60000, BoxesInCategory = 100;

    public UIRepeater list = null!;
    public UIPopupCloverStore store = null!;

    public void Open() =>
        list.Show(GameDatabase.Instance.clover_shop.GroupBy(row => (row.id - FirstBox) / BoxesInCategory),
        (category, rows) => category.SetText("txt_title", Localization.Get(rows.First().group))
            .Get<UIRepeater>("grid_boxes").Show(rows, MakeBuyItem));

    public void Close() => Object.Active = false;

    static GachaData? ContentOf(CloverShopData row) => GameDatabase.Instance.gachas.Find(gacha => gacha.id == row.id);
    static int PriceOf(CloverShopData row) => row.id == SceneTown.free_object ? 0 : row.cost;

    static void MakeBuyItem(UIWidgetHelper entry, CloverShopData row)
    {
        entry.Name = $"{row.number}";
        entry.SetText("txt_title", Localization.Get(row.name)).SetAtlasImage("img_icon", row.resource)
            .SetPrice("btn_buy", KZMType.Clover, PriceOf(row))
            .SetRewards("wdg_rewards", ContentOf(row)?.materials.Select(one => new Item(one.item, one.count)) ?? []);
    }

    public void OnBuy(SceneObject entry)
    {
        var row = GameDatabase.Instance.clover_shop.Find(row => row.number == StringUtility.GetID(entry.Name))!;
        if (User.me.info.Clover < PriceOf(row))
        {
            UIToast.Message(Localization.Get("847 Not enough tips."));
            return;
        }
        if (ContentOf(row)?.materials is not { } content) return;
        var drawn = content[Weights.Draw(content.Select(one => one.rate))];
        GameEvent.Obtain(drawn.item, drawn.count, UIPosition.Instance.GetLocalPosition(entry));
        GameEvent.Use(KZMType.Clover, PriceOf(row));
        store.currency.Update();
        SoundManager2.Instance.Play("open_10");
        UIToast.Message($"{AssetHelper.GetName(drawn.item)} x{drawn.count}");
        Pointer.Renew(entry);
    }
}

/// <summary>The fruit machine in the town. Its reels turn while the player has tips to play with.</summary>
public class BuildingWorkSlotMachine : BuildingWorkFeature
{
    const int TipsToTempt = 2;

    Animator? _animator;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        if (b.OnceLanded) _animator = Get<Animator>();
    }

    protected override void Update()
    {
        if (_animator != null) _animator.SetBool("play", User.current.info.Clover > TipsToTempt);
    }

    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_tip_mini_game");
}
