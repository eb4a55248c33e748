using System.Numerics;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The shows of the fireworks tower: those that run, and those that fireworks or a ticket can start.</summary>
public class UIPopupFireworks : UIPopupOfSelection
{
    /// <summary>The counters of the fireworks, each named by its item.</summary>
    public SceneObject[] fireworks_displayer = [];
    /// <summary>The places of the running buffs.</summary>
    public SceneObject[] buff_displayer = [];
    public ReuseGrid shop = null!;
    public SceneObject confirm_popup = null!;
    public UIPopupFireworksRefundPopup refund_popup = null!;
    /// <summary>The band of a running buff, by the place of its firework in <see cref="fireworks_displayer"/>.</summary>
    public Color[] color_items = [];

    BuildingWorkFireworks work = null!;
    List<FireworksShopItem> offers = [];
    List<Buff.ITEM> running = [];
    FireworksShopItem? chosen;
    /// <summary>A buff was started during this visit.</summary>
    bool add;

    static long Now => SyncTimeControl.Instance.date_time_now;

    public static List<FireworksShopItem> Offers() => GameDatabase.Instance.fireworks_shop
        .FindAll(offer => BuildingWorkFireworks.IsViewable(offer.buff_id) && AssetHelper.GetRank(offer.buff_id) <= UserHelper.GetRank());

    /// <summary>A ticket always pays first.</summary>
    public static Item PriceOf(FireworksShopItem offer) =>
        AssetHelper.GetCount(offer.ticket_id) > 0 ? new(offer.ticket_id, 1) : new(offer.cost.id, offer.cost.count);

    protected override void Awake()
    {
        Observable.Interval(TimeSpan.FromSeconds(1)).Where(_ => Running).Subscribe(_ => UpdateIcons()).AddTo(this);
        GameEvent.Receive(GOODS_USE, GOODS_OBTAIN).Where(_ => Running).Subscribe(_ => UpdateCounts()).AddTo(this);
    }

    public void Open(BuildingWorkFireworks _work)
    {
        (work, add, offers, confirm_popup.Active) = (_work, false, Offers(), false);
        shop.Init(offers.Count, FillOffer);
        UpdateIcons();
        UpdateCounts();
        CheckRefund();
        GameEvent.Publish(POPUP_FIREWORKS_OPEN, count: 1);
        Begin();
    }

    public override void Esc()
    {
        if (refund_popup.Object.Active) refund_popup.OnClose();
        else if (confirm_popup.Active) ConfirmCancel();
        else OnClose();
    }

    public override void Close()
    {
        base.Close();
        if (add) work.BeginParticle();
        add = false;
    }

    public void CheckRefund()
    {
        refund_popup.Init();
        foreach (var retired in GameDatabase.Instance.fireworks_shop.Where(offer => !BuildingWorkFireworks.IsViewable(offer.buff_id)))
            if (AssetHelper.GetCount(retired.ticket_id) is > 0 and var tickets) refund_popup.AddItem(retired, tickets);
        if (refund_popup.Count > 0) refund_popup.Open();
    }

    void UpdateCounts()
    {
        foreach (var counter in fireworks_displayer)
        {
            int id = StringUtility.GetID(counter.Name);
            counter.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(id))
                .SetText("txt_count", Figures.Number(AssetHelper.GetCount(id)));
        }
        shop.Refresh();
    }

    static UIWidgetHelper Describe(SceneObject card, BuffData buff)
    {
        var widgets = card.GetWidgetHelper();
        widgets.Optional.SetText("txt_desc", buff.desc);
        return widgets.SetAtlasImage("img_icon", buff.resource).SetText("txt_title", buff.name);
    }

    static void ShowPrice(UIWidgetHelper card, FireworksShopItem offer)
    {
        var price = PriceOf(offer);
        card.SetItemImage("img_cost_icon", price.id)
            .SetText("txt_cost", StringUtility.toPossibleCount3(AssetHelper.GetCount(price.id), price.count, need_interval: true))
            .SetText("txt_time", StringUtility.toTime(BuffHelper.Find(offer.buff_id)!.duration * TimeSpan.TicksPerMinute));
    }

    void FillOffer(SceneObject cell, int index) => ShowPrice(Describe(cell, BuffHelper.Find(offers[index].buff_id)!), offers[index]);

    void UpdateIcons()
    {
        running = [.. BuffHelper.GetActivedBuffList()];
        foreach (var (i, place) in buff_displayer.Index())
        {
            place.GetWidgetHelper().SetActive("wdg_running", i < running.Count).SetActive("txt_free", i >= running.Count);
            if (running.Get(i)?.Data is not { } buff) continue;
            int kind = Array.FindIndex(fireworks_displayer, counter => counter.Name == $"{BuffHelper.FindShopDataWithBuffId(buff.id)?.cost.id}");
            Describe(place, buff).SetText("txt_time", StringUtility.toTime(running[i].time - Now)).SetText("txt_effect", $"+{buff.value}%")
                .SetImageColor("img_title_bg", color_items.Get(kind, Color.White));
        }
    }

    public void ShowFireworksTooltip(SceneObject _obj) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(StringUtility.GetID(_obj.Name))).End().Show(_obj, new(0, 28, 0));

    public void ShowTooltip(SceneObject _obj)
    {
        var offer = offers[StringUtility.GetIndex(_obj.Name)];
        var (buff, price) = (BuffHelper.Find(offer.buff_id)!, PriceOf(offer));
        BuffDisplayer.Tooltip(buff, buff.duration * TimeSpan.TicksPerMinute).AddLine()
            .AddSource(AssetHelper.GetResource(price.id), AssetHelper.GetCount(price.id), price.count).End().Show(_obj, Vector3.UnitY * 120);
    }

    public void BuyBuff(SceneObject _obj)
    {
        var offer = offers[StringUtility.GetIndex(_obj.Name)];
        if (!MayStart(offer)) return;
        chosen = offer;
        confirm_popup.Active = true;
        ShowPrice(Describe(confirm_popup, BuffHelper.Find(offer.buff_id)!), offer);
    }

    static bool MayStart(FireworksShopItem offer)
    {
        if (BuffHelper.GetActivedBuffList().Count >= BuildingWorkFireworks.MostBuffs) UIToast.Message(Localization.Get("1113 No free place."));
        else if (BuffHelper.IsActive(offer.buff_id)) UIToast.Message(Localization.Get("1202 Already running."));
        else return true;
        return false;
    }

    public void ConfirmCancel() => (chosen, confirm_popup.Active) = (null, false);

    public void ConfirmOk()
    {
        var offer = chosen;
        ConfirmCancel();
        if (offer == null || !MayStart(offer)) return;
        var price = PriceOf(offer);
        if (UIPopupBuyProduct.Check([price], () => Light(offer, price), UpdateCounts)) Light(offer, price);
    }

    void Light(FireworksShopItem offer, Item price)
    {
        GameEvent.Use(price.id, price.count);
        BuffHelper.Remove(User.me, Now);
        BuffHelper.Apply(User.me, offer.buff_id, Now);
        add = true;
        Changed(BUFF_ACTIVE, BuffHelper.Find(offer.buff_id)!);
        GameEvent.Publish(FIREWORKS_USE, offer.buff_id, 1);
        buff_displayer[running.Count - 1].PunchScale(new(.12f), .5f);
        SoundManager2.Instance.Play("good_1");
        LogEvent.GetGameLogItem().AddString("type", "GOODS_USE").AddNumber("count", price.count).AddNumber("total", AssetHelper.GetCount(price.id))
            .AddNumber("buff", offer.buff_id).AddClass(this).AddTimeStamp().AddID(price.id).Send(false);
    }

    /// <summary>Nothing is given back.</summary>
    public void DeactiveBuff(SceneObject _obj)
    {
        if (running.Get(StringUtility.GetIndex(_obj.Name))?.Data is not { } buff) return;
        UIPopupMessageSystem.Set(buff.name, null, Localization.Get("1200 Stop this buff?"), UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () =>
        {
            BuffHelper.Remove(User.me, buff.id);
            Changed(BUFF_DEACTIVE, buff);
        });
    }

    void Changed(GameEvent.BEHAVIOUR how, BuffData buff)
    {
        UpdateIcons();
        GameEvent.Publish(how, buff.id, 1);
        GameEvent.onBuffUpdate.OnNext(buff);
    }
}

/// <summary>Exchanges the tickets of shows that are no longer given for their fireworks.</summary>
public class UIPopupFireworksRefundPopup : Component
{
    /// <summary>Rows whose first child is the template of their entries.</summary>
    public SceneObject refund_items = null!, reward_items = null!;
    /// <summary>What appears, one after the other.</summary>
    public SceneObject[] animate_list = [];

    readonly List<(FireworksShopItem item, int count)> retund_targets = [];
    bool is_finished = true;

    public int Count => retund_targets.Count;

    List<Item> Given => Item.Merge(retund_targets.ConvertAll(held => new Item(held.item.cost.id, held.item.cost.count * held.count)));

    public void Init()
    {
        retund_targets.Clear();
        is_finished = true;
        Object.Active = false;
    }

    public void AddItem(FireworksShopItem _item, int _count) => retund_targets.Add((_item, _count));

    public void Open()
    {
        is_finished = false;
        Object.Active = true;
        Fill(refund_items, retund_targets.ConvertAll(held => new Item(held.item.ticket_id, held.count)));
        Fill(reward_items, Given);
        var steps = Tweens.Sequence(Object);
        foreach (var part in animate_list)
        {
            part.Scale = Vector3.Zero;
            steps.Append(part.ScaleTo(1, .35f).Eased(Ease.OutBounce));
        }
        steps.Call(() => is_finished = true);
    }

    static void Fill(SceneObject row, List<Item> items)
    {
        foreach (var old in row.Children.Skip(1).ToList()) old.DestroyNow();
        foreach (var item in items)
            row.Children[0].Copy(row, active: true).GetWidgetHelper()
                .SetItemImage("img_icon", item.id).SetText("txt_count", Figures.Number(item.count));
    }

    public void OnClose()
    {
        if (!is_finished) return;
        Refund();
        Init();
    }

    public void Refund()
    {
        foreach (var (item, _) in retund_targets) AssetHelper.SetCount(item.ticket_id, 0);
        foreach (var item in Given)
            GameEvent.Obtain(item.id, item.count, UITools.GetPosition(reward_items));
    }
}
