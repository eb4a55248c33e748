using Engine;
using USER;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkAirport;

namespace TOWN;

/// <summary>The popup of the older airport: a rail for each container.</summary>
public class UIPopupAirportDelivery2 : UIPopupOfSelection
{
    /// <summary>From a box to its menu, so that both are seen; and how far that moves towards the middle rail.</summary>
    const float MenuBeside = 200, MenuInwards = 50;

    public AirportRail[] rails = [];
    public BoxMenu menu = null!;

    /// <summary>A lesson may hold the rewards back, or the popup open.</summary>
    [Runtime] public bool IsRewardCollectLock, IsCloseLock;

    BuildingWorkAirport work = null!;

    static GameSparksHelp Service => GameSparksContents.Instance.help;

    /// <summary>The box of the menu, whose index is that of its container.</summary>
    ITEM? Chosen => (ITEM?)menu.Order;

    static void Say(string key) => UIToast.Message(Localization.Get(key));
    static int IndexOf(SceneObject widget) => StringUtility.GetIndex(widget.Name);

    public void Open(BuildingWorkAirport work)
    {
        Widgets.SetText("txt_title", work.building.data!.name);
        Refresh(work);
        Begin();
        menu.Close();
        GameEvent.Publish(POPUP_AIRPORT_OPEN);
    }

    public void Refresh(BuildingWorkAirport work)
    {
        this.work = work;
        foreach (var (rail, container) in rails.Zip(work.container)) rail.Build(container);
    }

    public override void Close()
    {
        if (IsCloseLock || !Object.Active) return;
        IsRewardCollectLock = false;
        GameEvent.Publish(POPUP_AIRPORT_CLOSE);
        base.Close();
    }

    public override void Esc()
    {
        if (Chosen != null) menu.Close();
        else OnClose();
    }

    void Changed()
    {
        menu.Close();
        foreach (var rail in rails) rail.Refresh();
        work.ShowContainers();
        work.Save(false);
    }

    public void OnSelectBox(SceneObject parent, SceneObject box)
    {
        var container = work.container[IndexOf(parent)];
        var item = container.requests[IndexOf(box)];
        var help = item.Help;
        if (Chosen == item) menu.Close();
        else if (help?.IsEmpty() == false) Say("356 Already helped.");
        else if (help == null && !SceneTown.owner) return;
        else if (item.complete) Say("358 Nothing is needed here now.");
        else
        {
            menu.Open(item, IndexOf(parent), view_help: help == null && container.help > 0);
            menu.Paint([Experience(item.Missing)]);
            menu.PlaceAt(box, right: MenuBeside, up: MenuInwards * (menu.Index - 1));
        }
    }

    static Item Experience(Item goods) => new((int)KZMType.Exp,
        (int)(AssetHelper.GetEXP(goods.id) * goods.count * TownGlobalSetting.Instance.airport.reward_exp_coefficient));

    public void OnUnSelectBox() => menu.Close();

    /// <summary>Missing goods are paid for only when the box does get filled.</summary>
    public void OnFillBox()
    {
        if (Chosen is not { } box) return;
        if (IsTutorial || UIPopupBuyProduct.CheckNonCurrencyUpdate([box.Missing], () => FillMaterial(box)))
            FillMaterial(box);
    }

    void FillMaterial(ITEM box)
    {
        if (box.Help?.IsEmpty() == true && TownRichFriend.Exists(User.current.info.player_id)) HelpRichFriend(box);
        else Withdraw(box, box.Missing, () => BoxCompleteProcess(box));
    }

    /// <summary>A box for which help has been asked is filled through the server, which knows who was first.</summary>
    static void Withdraw(ITEM box, Item goods, Action fill)
    {
        if (box.Help is not { } help) fill();
        else if (help.IsEmpty()) Service.Help_Request_helper(box.help_id, UIPopupBuyProduct.PriceOf(goods), fill);
    }

    void HelpRichFriend(ITEM box)
    {
        string me = User.me.info.player_id;
        int hearts = TownGlobalSetting.Instance.heart.airport_help_count;
        GameSparksContents.Instance.social.HEART_SEND(User.current.info.player_id, me, hearts);
        var wish = User.me.rich_friend.airport.items[work.container[menu.Index].requests.IndexOf(box)];
        wish.helper = me;
        wish.count = wish.total;
        User.me.rich_friend.isChanged = true;
        Service.current.data.Remove(box.help_id);
        BoxCompleteProcess(box);
    }

    void BoxCompleteProcess(ITEM box)
    {
        var goods = box.Missing;
        if (!IsTutorial)
        {
            int cash = -UIPopupBuyProduct.GetCost([goods]);
            if (cash > 0) Cash.Spend(cash, "부족한 상품 구매", 0, this);
            GameEvent.Use(goods.id, goods.count);
        }
        GameEvent.Publish(AIRPORT_FILL, count: 1);
        Put(box, goods.count, Experience(goods).count);
    }

    public void OnFillOneBox()
    {
        if (Chosen is not { } box) return;
        if (AssetHelper.GetCount(box.id) < 1) Say("38 Not enough items.");
        else Withdraw(box, new(box.id, 1), () =>
        {
            GameEvent.Use(box.id, 1);
            Put(box, 1, AssetHelper.GetEXP(box.id));
        });
    }

    void Put(ITEM box, int pieces, int experience)
    {
        if (experience > 0) GameEvent.Obtain(KZMType.Exp, experience, UITools.GetPosition(menu.Object));
        box.count += pieces;
        box.help_id = 0;
        Changed();
    }

    public void OnHelp()
    {
        if (Chosen is not { } box) return;
        var container = work.container[menu.Index];
        if (box.help_id > 0) Say("357 Help already requested.");
        else if (container.requests.Exists(other => other.help_id > 0)) Say("887 One help request at a time.");
        else
        {
            var call = new GameSparksHelp.AIRPORT
            {
                line = menu.Index,
                box = container.requests.IndexOf(box),
                time = TimeControl.GetUtcNow(),
            };
            Service.Help_Request(call.type, call.Serialize(), () =>
            {
                container.help--;
                box.help_id = call.time;
                Changed();
            });
        }
    }

    public void OnConfirm(SceneObject parent, SceneObject box)
    {
        var item = work.container[IndexOf(parent)].requests[IndexOf(box)];
        if (SceneTown.owner)
            Service.HELP_Request_confirm(item.help_id, () => Put(item, item.Missing.count, experience: 0));
    }

    public void OnSend(SceneObject parent)
    {
        var container = work.container[IndexOf(parent)];
        if (IsTutorial) OnClose();
        else if (!work.IsIdle) Say("885 The plane is not back yet.");
        else if (!container.IsComplete) Say("886 Fill every box first.");
        else
        {
            work.Delivery(IndexOf(parent), container.delivery);
            OnClose();
            LogEvent.SendAction("airport_use");
        }
    }

    public void OnWaitComplete(SceneObject parent)
    {
        var container = work.container[IndexOf(parent)];
        long left = container.time - TimeControl.Now;
        if (container.state != STATE.DELIVERY || left < 1) return;
        int price = TimeControl.Instance.toCash(left, 1);
        if (!AssetHelper.CheckCurrency(KZMType.BlueStone, price)) return;
        container.time = 0;
        Cash.Spend(price, nameof(OnWaitComplete), 0, this);
        work.Save(false);
    }

    public void OnOpenContainer(SceneObject parent)
    {
        var container = work.container[IndexOf(parent)];
        if (container.open) UIToast.Message("Already Open");
        else if (AssetHelper.CheckCurrency(KZMType.Gold, container.cost))
        {
            container.open = true;
            GameEvent.Publish(GOLD_USE, count: container.cost);
            work.Save(false);
        }
    }

    public void OnRewardBox(SceneObject parent, SceneObject box)
    {
        var container = work.container[IndexOf(parent)];
        if (IsRewardCollectLock || container.state != STATE.REWARD) return;
        if (container.rewards.ElementAtOrDefault(IndexOf(box)) is not { complete: false } reward) return;
        bool needsRoom = !IsTutorial && GameDatabaseSearch.Material(reward.id) is { type: not ItemData.TYPE.MINE };
        if (needsRoom && !AssetHelper.CheckBarn(reward.total)) return;
        GameEvent.Obtain(reward.id, reward.total, UITools.GetPosition(box));
        if (reward.id.IsCurrency(KZMType.BlueStone))
            Cash.Gain(reward.total, nameof(OnRewardBox), this).AddNumber("index", IndexOf(box)).Send(immediate: true);
        reward.Fill();
        Changed();
        if (container.rewards.TrueForAll(one => one.complete)) Pause(IndexOf(parent));
        GameEvent.Publish(AIRPORT_REWARD, count: 1);
    }

    void Pause(int index)
    {
        var container = work.container[index];
        container.Clear();
        container.state = STATE.CLOSE;
        container.time = TimeControl.Instance.AddSecond(container.close);
        work.model[index].Wait();
    }
}
