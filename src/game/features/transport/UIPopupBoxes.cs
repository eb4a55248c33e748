using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// The popup of a building with boxes. Here is how a box gets filled: from the barn, after buying what is missing, by a
/// friend, or by the player as somebody's guest. What that pays, and what happens to full boxes, is each building's
/// own.
/// </summary>
public abstract class UIPopupBoxes<TWork> : UIPopupOfSelection where TWork : BuildingWorkBoxes
{
    const int HeartsForHelping = 2;

    public BoxMenu menu = null!;
    /// <summary>A cell for each box.</summary>
    public SceneObject[] recipes = [];
    /// <summary>The buffs that shorten the trip.</summary>
    public UIBuffMark.CONFIG buff_mark_config = new();

    [Runtime] public TWork work = null!;

    long _shownSecond;

    protected static long Now => SyncTimeControl.Instance.date_time_now;
    protected static GameSparksHelps Service => GameSparksContents.Instance.helps;
    protected static Vector3 OverIcon => new(0, 50, 0);

    /// <summary>What tells that a friend has filled one of the player's boxes.</summary>
    protected abstract GameEvent.BEHAVIOUR HelpArrived { get; }
    /// <summary>What missions count for any filled box, and for one filled for a clan mate.</summary>
    protected abstract GameEvent.BEHAVIOUR Filled { get; }
    protected abstract GameEvent.BEHAVIOUR HelpedClanMate { get; }
    /// <summary>The same for a box filled for any host, if they do.</summary>
    protected virtual GameEvent.BEHAVIOUR? HelpedFriend => null;
    /// <summary>How the clan's chat calls help at this building.</summary>
    protected abstract string AssistKind { get; }
    /// <summary>The key of what is said to an owner who would fill a box that a friend has filled.</summary>
    protected virtual string AlreadyHelped => "346 A friend filled this box...";
    /// <summary>The same for a guest who finds that somebody has helped before him.</summary>
    protected virtual string SomebodyHasHelped => "356 Already helped.";

    /// <summary>What filling the box pays.</summary>
    protected abstract List<Item> Earnings(BuildingWorkBoxes.ITEM order);
    /// <summary>What running events add to that.</summary>
    protected virtual List<Item> Extras(SceneTownReward events) => [];
    /// <summary>Paints the page again.</summary>
    protected abstract void Refresh();
    /// <summary>Paints what changes with time.</summary>
    protected abstract void UpdateTimer();

    protected static void Say(string key) => UIToast.Message(Localization.Get(key));

    protected override void Awake()
    {
        GameEvent.Receive(HelpArrived).Subscribe(_ => RefreshIfOpen()).AddTo(this);
        GameEvent.onProfileManagerUpdate.Subscribe(_ => RefreshIfOpen()).AddTo(this);
        // A clan mate may send goods while the player looks at the boxes, and a favour that shortens the trip may run out.
        GameEvent.onTermsChange.Where(_ => Object.Active && work != null).Subscribe(_ => ShowHeld()).AddTo(this);
        // A guest looks on while the host calls for help, and others give it.
        GameEvent.Receive(GameEvent.BEHAVIOUR.HELP_BUILDING_CHECK).Where(_ => !SceneTown.owner && Object.Active && work != null).Subscribe(_ =>
        {
            work.HelpCheck();
            Refresh();
            if (menu.Order != null) PaintMenu();
        }).AddTo(this);
    }

    void RefreshIfOpen()
    {
        if (Object.Active && work != null) Refresh();
    }

    protected override void Update()
    {
        long second = Now / TimeSpan.TicksPerSecond;
        if (work == null || second == _shownSecond) return;
        _shownSecond = second;
        UpdateTimer();
    }

    public override void Esc()
    {
        if (menu.Order != null) menu.Close();
        else OnClose();
    }

    /// <summary>Opens the menu of a box, or says why not.</summary>
    protected bool Choose(int index, bool view_help)
    {
        var order = work.Order(index);
        if (order.complete) Say("358 Nothing is needed here now.");
        else
        {
            menu.Open(order, index, view_help && SceneTown.owner);
            PaintMenu();
        }
        return !order.complete;
    }

    protected void PaintMenu() => menu.Paint(Pay(menu.Order!));

    List<Item> Pay(BuildingWorkBoxes.ITEM order) =>
        SceneTown.owner ? Earnings(order) : [.. Earnings(order), new(KZMType.Heart, HeartsForHelping)];

    public void OnRecipeUnselect() => menu.Close();

    public virtual void OnRecipeFill()
    {
        if (menu.Order is not { } order || !AssetHelper.Valide(order.id)) return;
        var goods = order.Whole;
        if (IsTutorial || UIPopupBuyProduct.CheckNonCurrencyUpdate([goods], () => FillBought(order, goods), ShowHeld)) FillRecipe(order);
    }

    /// <summary>The player holds more of the goods, or fewer.</summary>
    protected virtual void ShowHeld()
    {
        if (menu.Order != null) PaintMenu();
        Refresh();
    }

    // While the player thought about the price, a friend may have been quicker, the ship may have left, or the host may have asked for other goods.
    void FillBought(BuildingWorkBoxes.ITEM order, Item agreed)
    {
        var help = work.HelpFor(menu.Index);
        bool needed = menu.Order == order && (help == null ? SceneTown.owner : !help.IsClear());
        if (!needed)
        {
            Say("358 Nothing is needed here now.");
            menu.Close();
        }
        else if ((order.id, order.total) != (agreed.id, agreed.count)) Say("1214 This has changed. Please...");
        else FillRecipe(order);
    }

    /// <summary>What is missing is paid for when the box gets filled, not before: the game may end, or goods arrive, while the server is asked.</summary>
    protected void PayMissing(Item goods)
    {
        int cash = -UIPopupBuyProduct.GetCost([goods]);
        if (cash > 0) Cash.Spend(cash, "부족한 상품 구매", 0, this);
    }

    protected virtual void FillRecipe(BuildingWorkBoxes.ITEM order)
    {
        var help = work.HelpFor(menu.Index);
        if (!SceneTown.owner)
        {
            if (help == null) Say("884 No help was asked for here.");
            else if (help.IsClear()) Say(SomebodyHasHelped);
            else Assist(order, help);
        }
        else if (help == null) FillOwn(order);
        else if (help.IsClear()) Say(AlreadyHelped);
        else Service.Withdraw(work.building, help.id, Withdrawn, Failed);

        // The ship may have left before the answer came; the box then holds the next order.
        void Withdrawn()
        {
            if (work.TakesGoods) FillOwn(order);
        }

        void Failed()
        {
            if (!help.IsClear()) return;
            Say(AlreadyHelped);
            menu.Close();
        }
    }

    void FillOwn(BuildingWorkBoxes.ITEM order)
    {
        if (!IsTutorial)
        {
            PayMissing(order.Whole);
            HandOver(order);
            LogGoods(order.Whole, obtained: false);
        }
        Shut(order);
    }

    void Assist(BuildingWorkBoxes.ITEM order, GameSparksHelps.BASE help)
    {
        int points = GameDatabaseSearch.Recipe(order.id)!.club_activity_point * order.total;
        int cash = -UIPopupBuyProduct.GetCost([order.Whole]);
        Service.Assist(Service.current_help_data!, work.building, help.id, points, UIPopupBuyProduct.PriceOf(order.Whole), Pay(order),
            Answered);

        void Answered(int outcome)
        {
            if (outcome == GameSparksHelps.Filled)
            {
                if (cash > 0) Cash.Spend(cash, "부족한 상품 구매", 0, this);
                CountAssist(order, help);
            }
            Shut(order);
        }
    }

    void CountAssist(BuildingWorkBoxes.ITEM order, GameSparksHelps.BASE help)
    {
        help.helper = User.me.info;
        HandOver(order);
        if (HelpedFriend is { } deed) GameEvent.Publish(deed, count: 1);
        if (Acquaintance.IsClanMate(User.current.info.player_id)) GameEvent.Publish(HelpedClanMate, count: 1);
    }

    void HandOver(BuildingWorkBoxes.ITEM order)
    {
        Exchange(order, Pay(order));
        GameEvent.Publish(Filled, count: 1);
        if (SceneTownReward.Instance != null) Grant([.. Extras(SceneTownReward.Instance)]);
    }

    /// <summary>Takes the goods from the barn and lets the pay fly from the menu.</summary>
    protected void Exchange(BuildingWorkBoxes.ITEM order, List<Item> pay)
    {
        GameEvent.Use(order.id, order.total);
        Grant(pay);
    }

    void Grant(List<Item> items)
    {
        foreach (var item in items) GameEvent.Obtain(item.id, item.count, UITools.GetPosition(menu.Object));
    }

    void Shut(BuildingWorkBoxes.ITEM order)
    {
        order.Fill();
        menu.Close();
        SoundManager2.Instance.Play("crate_1");
        Changed();
    }

    /// <summary>Saves the boxes and shows them.</summary>
    protected virtual void Changed()
    {
        work.Save(false);
        Refresh();
    }

    protected void LogGoods(Item goods, bool obtained) => LogEvent.GetGameLogItem()
        .AddString("type", $"{AssetHelper.GetBehaviour(goods.id, obtained)}").AddNumber("count", goods.count)
        .AddNumber("total", AssetHelper.GetCount(goods.id)).AddClass(this).AddTimeStamp().AddID(goods.id)
        .Send(immediate: false);

    /// <summary>
    /// Takes in what a friend has put into a box. Nobody is thanked before the server has let go of it.
    /// </summary>
    /// <param name="received">How many pieces the clan is told of.</param>
    protected void Collect(GameSparksHelps.BASE help, int received, Action<Info> thank)
    {
        var order = work.Order(help.help_index);
        Service.Remove(work.building, help.id, () =>
        {
            if (!work.TakesGoods) return;
            Shut(order);
            if (help.helper is not { } helper) return;
            FirebaseChat.Instance.SendReceiveHelp(
                helper.player_id, BoxCell.HelperName(helper), received, order.id, help.be_helped_time, AssistKind);
            thank(helper);
        });
    }

    /// <summary>Leads to where the goods of the menu are made.</summary>
    public void OnQuickRecipe()
    {
        if (menu.Order is not { } order) return;
        menu.Close();
        OnClose();
        AssetHelper.QuickRecipe(order.id);
    }

    public void OnItemDetailOpen()
    {
        if (menu.Order is { } order) UIPopupItemDetail.Show(order.Whole, ShowHeld);
    }

    protected static void Describe(int id, SceneObject at) => UIWidgetToolTip.Instance.Begin()
        .AddTitleOnCenter(AssetHelper.GetName(id)).AddLine().AddContents(AssetHelper.GetInformation(id))
        .End().Show(at, OverIcon);

    /// <summary>Paints the template TripUnderWay.</summary>
    protected void PaintTrip(SceneObject page, string left, int price) => page.GetWidgetHelper()
        .SetText("txt_time", left).SetPrice("btn_finish", KZMType.BlueStone, price)
        .SetActive("wdg_buff_mark", UIBuffMark.CanActive(buff_mark_config.buff_ids));

    /// <summary>Paints the template ComingGoods.</summary>
    protected static void PaintGoods(UIRepeater row, IEnumerable<int> goods) =>
        row.Show(goods.Where(id => id > 0), (cell, id) => cell.SetAtlasImage("img_icon", AssetHelper.GetResource(id)));
}
