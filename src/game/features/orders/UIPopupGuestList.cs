using System.Collections;
using System.Numerics;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// All that the guests of a map want, a line each: the advert's offer, the orders, the waits. It is built from the
/// player's record, so the other map's guests are served here too.
/// </summary>
public partial class UIPopupGuestList : UIPopupBase
{
    public enum TYPE { NONE, ORDER, ADVERTISEMENT, KICK }

    const int BonusSlot = 999;
    const float LeavingSeconds = .16f;
    /// <summary>Rows have moved, and the hand is still on its way to one where it was.</summary>
    const float UnseenSeconds = .3f;

    /// <summary>A tab for each map.</summary>
    public UITabs tab = null!;
    public LIST list = new();
    /// <summary>Shows a chosen line at full size.</summary>
    public UIPopupGuest popup = null!;
    public SceneObject empty_menu = null!, aspect = null!;
    /// <summary>Takes all presses while a line leaves.</summary>
    public SceneObject screen_lock = null!;

    /// <summary>The guests, and the heights in the window at which their rows lay before the last one left.</summary>
    List<(float Height, int? Guest)> _lay = [];
    double _unseenUntil;

    /// <summary>Where what is earned here flies from.</summary>
    public Vector3 Middle => UITools.GetPosition(aspect);

    protected override void Start()
    {
        Heard(GUEST_REQUEST_ADD).Where(_ => !screen_lock.Active).Subscribe(_ => list.Rebuild()).AddTo(this);
        Heard(GUEST_ADVERTISMENT_ADD).Subscribe(_ => list.AdsRefresh()).AddTo(this);
        GameEvent.onTermsChange.Where(_ => Running && !screen_lock.Active).Subscribe(_ => list.Refresh()).AddTo(this);

        Observable<GameEvent> Heard(GameEvent.BEHAVIOUR kind) =>
            GameEvent.Receive(kind).Where(happening => Running && happening.id == list.current_map_id);
    }

    protected override void Update()
    {
        if (!screen_lock.Active) list.KickUpdate();
    }

    /// <summary>For the marks: at the map where an order can be served.</summary>
    public static SceneObject? OpenAtNews()
    {
        if (UIPopupRoot.Instance.Open("town_guest_list") is not { } popup) return null;
        if (GuestOrder.MapWithReady is { } map && map != SceneTown.map_id) popup.Get<UIPopupGuestList>()!.SelectMap(map);
        return popup;
    }

    public void Open()
    {
        StopRoutines();
        screen_lock.Active = false;
        empty_menu.Active = false;
        popup.Object.Active = false;
        for (int map = 0; map < tab.Tabs.Count; map++)
            tab.SetLock(map, UserHelper.GetMapStates().IsOpen(map) ? null : UIPageCenter.WhyNoSecondMap ?? Localization.Get("1574 This island is not open yet."));
        tab.onSelect = SelectMap;
        SelectMap(SceneTown.map_id);
        Begin();
        GameEvent.Publish(POPUP_GUEST_LIST_OPEN, count: 1);
    }

    public void Close()
    {
        if (!screen_lock.Active) End(true);
    }

    public void OnClose()
    {
        if (screen_lock.Active) return;
        SceneTown.BuildingLandUnselect();
        Close();
    }

    public override void Esc()
    {
        if (popup.Object.Active) popup.Esc();
        else OnClose();
    }


    public void SelectMap(int map)
    {
        tab.Show(map);
        list.Build(map, keep: false);
    }

    public void OnSelectItem(SceneObject? item)
    {
        if (item != null) SelectItem(item);
    }

    public void SelectItem(SceneObject item)
    {
        int map = list.current_map_id;
        switch (list.GetData(item))
        {
            case { type: TYPE.ORDER, order: { } order }:
                popup.OpenForGuestList(map, order.GuestId);
                popup.ShowOrder(order);
                break;
            case { type: TYPE.KICK, data: { } wait }:
                popup.OpenForGuestList(map, wait.id);
                popup.ShowWait(map, wait.id);
                break;
            case { type: TYPE.ADVERTISEMENT } when Offer is { } offer:
                popup.OpenForGuestList(map, offer.guest.ID);
                popup.ShowOffer(offer);
                break;
            case { type: TYPE.NONE }:
                empty_menu.Active = true;
                break;
        }
    }

    public void OnRequest(SceneObject item)
    {
        if (Meant(item)?.order is { } order) OrderDelivery.Check(order, () => Request(order), list.Rebuild);
    }

    // By the order and not by its line: a new order may have dealt the lines anew while the price of missing goods was
    // asked.
    void Request(GuestOrder order)
    {
        if (OrderDelivery.List.Serve(order, Middle)) Dismiss(order.GuestId);
    }

    public void OnRequestCancel(SceneObject item)
    {
        if (Meant(item)?.order is not { } order || !order.Refuse()) return;
        Dismiss(order.GuestId);
        ActionGuestKick.Announce();
    }

    public void OnQuickRecipe(SceneObject item, SceneObject slot)
    {
        if (list.GetData(item)?.GetRecipes()?.Get(StringUtility.GetIndex(slot.Name)) is { } good)
            UIPopupItemDetail.Show(good, list.Rebuild);
    }

    public void OnKickQuickComplete(SceneObject item)
    {
        if (list.GetData(item) is not { type: TYPE.KICK, data: { } wait } line) return;
        int map = list.current_map_id;
        long end = ActionGuestKick.EndOf(wait);
        ActionGuestKick.SellRest(end, line.GetKickCash(), "게시판 손님 대기시간 즉시완료", this, () =>
        {
            ActionGuestKick.Instance.EndWait(map, wait.id);
            Dismiss(wait.id);
        });
    }

    void Dismiss(int guest)
    {
        if (Running) StartRoutine(_Dismiss(guest));
    }

    IEnumerator _Dismiss(int guest)
    {
        screen_lock.Active = true;
        _lay = list.datas.ConvertAll(line => (HeightOf(line.item.Get<Widget>()!), line.data?.id));
        if (list.datas.Find(line => line.data?.id == guest) is { } leaving)
        {
            Pointer.Renew(leaving.item);
            LIST.HideTween(leaving.item);
        }
        yield return LeavingSeconds;
        list.Rebuild();
        _unseenUntil = Time.Now + UnseenSeconds;
        screen_lock.Active = false;
    }

    /// <summary>The line of a row. Whoever clicks just after the rows have moved means the one that lay there before.</summary>
    LIST.DATA? Meant(SceneObject row)
    {
        if (Time.Now >= _unseenUntil || Pointer.Ui.Current is not { } hand) return list.GetData(row);
        var (_, guest) = _lay.OrderBy(row => Math.Abs(row.Height - hand.Position.Y)).FirstOrDefault();
        return list.datas.Find(line => line.data != null && line.data.id == guest);
    }

    static float HeightOf(Widget row) => row.Canvas!.MiddleOf(row).Y;

    static ActionGuestAdvertisment.ITEM? Offer => ActionGuestAdvertisment.Instance.list.FirstOrDefault();

    public void OnAdsShow()
    {
        var viewer = new ActionGuestAdvertisment.Viewer(this, "주문게시판 광고 보상", list.AdsRefresh);
        if (!ActionGuestAdvertisment.Instance.Watch(Offer, viewer)) OnAdsShowDisableMessage();
    }

    public void OnAdsShowDisableMessage() => UIToast.Message(Localization.Get("1582 No postcard just now."));

    public void OnAdsRewardTooltip(SceneObject slot)
    {
        int round = StringUtility.GetIndex(slot.Name);
        var adv = GameSparksContents.Instance.purchase.adv;
        var reward = round == BonusSlot ? adv.GetReward() : RewardsOfTheDay.Get(round);
        if (reward != null) OrderPainter.TellName(slot, reward.id);
    }

    static List<Item> RewardsOfTheDay =>
        (Offer?.data ?? ActionGuestAdvertisment.RowOfTheDay)?.list ?? [];
}
