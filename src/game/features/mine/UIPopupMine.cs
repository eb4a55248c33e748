using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The window of the dig game, with its fuel, depth and items.</summary>
public class UIPopupMine : UIPopupBase
{
    const int MineGuide = 6, ItemGuide = 101, ItemAmounts = 0, FuelAmounts = 1;
    /// <summary>Texts of those guides: what fuel is, and what the first of the items does.</summary>
    const int AboutFuel = 2020028, AboutItems = 2020113;

    public MineGame game = null!;
    public UIPopupMineStorage storage = null!;
    /// <summary>The buttons of the items, each named by its number.</summary>
    public SceneObject[] items = [];
    public SceneObject charge = null!, debugRoot = null!, fogRoot = null!;

    BuildingWorkMine? work;
    int amountOfFuel = -1, _shownSeconds;
    bool initailize;

    public void Open(BuildingWorkMine work)
    {
        // A town that is loaded anew has a new building, and a game that was cut short starts from its record.
        bool begins = this.work != work || game.IsPlay;
        this.work = game.work = work;
        Widgets.SetText("txt_title", AssetHelper.GetName(work.building.ID));
        if (!initailize) Listen();
        if (begins) game.Begin();
        else game.map.Open();
        Refresh(work.Fuel);
        ShowDistance(game.player.highest_record_y);
        ShowItems();
        storage.Close();
        game.OnCancelItem();
        GameEvent.Publish(POPUP_MINE_OPEN, count: 1);
        GameEvent.Publish(POPUP_MINE_OPEN_ITEM_CHECK, count: 1);
        Begin();
    }

    protected override void OnEnable() => Camera.Covered = true;
    protected override void OnDisable() => Camera.Covered = false;

    void Listen()
    {
        // At once, so that the shaft and what it has paid reach the back end together.
        game.serialize.Subscribe(_ =>
        {
            work!.Save(true);
            work.ChangeState();
        }).AddTo(this);
        game.onUseOxygen.Subscribe(_ =>
        {
            Refresh(work!.Fuel);
            work.ChangeState();
        }).AddTo(this);
        game.onMoved.Subscribe(ShowDistance).AddTo(this);
        game.onUseItem.Subscribe(_ => ShowItems()).AddTo(this);
        GameEvent.Receive(MINE_BLOCK_BREAK, GOODS_COUNT).Where(_ => Running).Subscribe(_ => ShowItems()).AddTo(this);
        debugRoot.Active = false;
        initailize = true;
    }

    public void Refresh(int _fuel)
    {
        amountOfFuel = _fuel;
        Widgets.SetText("txt_fuel", $"{_fuel}/{work!.maxFuel}").SetSlider("slider_fuel", _fuel, work.maxFuel)
            .SetText("txt_amount", "1").SetActive("wdg_next", _fuel < work.maxFuel);
        game.player.Refresh(game);
    }

    void ShowDistance(int record) => Widgets.SetText("txt_distance", Figures.Metres(record));

    public void ShowItems()
    {
        foreach (var (button, id) in items.Zip(MineGame.ITEM_IDS))
            button.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(id))
                .SetText("txt_count", Figures.Number(AssetHelper.GetCount(id)));
    }

    protected override void Update()
    {
        if (work == null) return;
        if (work.Fuel != amountOfFuel) Refresh(work.Fuel);
        if (!charge.Active || work.SecondsToNextFuel == _shownSeconds) return;
        _shownSeconds = work.SecondsToNextFuel;
        Widgets.SetText("txt_remain", $"{_shownSeconds / 60:00}:{_shownSeconds % 60:00}");
    }

    public void OnRecharge() => Buy(MineGame.FUEL_ID, FuelAmounts, work!.ChangeState, AboutFuel);

    public void OnAddItem(SceneObject obj)
    {
        int index = StringUtility.GetID(obj.Name);
        Buy(MineGame.ITEM_IDS[index], ItemAmounts, () => game.AddItem(index), AboutItems + index);
    }

    static void Buy(int id, int amounts, Action bought, int about) => UIPopupRoot.Activate<UIPopupBuyItemAmount>("town_buy_item_amount")!
        .Open(id, amounts, bought, about: GameDatabase.Instance.language[about]);

    public void OnOpenMineStorage()
    {
        if (game.IsPlay || storage.IsOpen()) return;
        game.OnCancelItem();
        storage.Open();
    }

    public void OnToggleFog() => fogRoot.Active = !fogRoot.Active;
    public void OnGuide() => ShowGuide(MineGuide);
    public void OnItemGuide() => ShowGuide(ItemGuide);
    static void ShowGuide(int id) => UIPopupRoot.Activate<UIPopupGuide>(Guide.Popup)!.OpenNotInMaine(id);

    public void OnDisplayChargeUI() => charge.Active = true;
    public void OnUndisplayChargeUI() => charge.Active = false;

    public void OnClose()
    {
        if (game.IsPlay) return;
        OnUndisplayChargeUI();
        SceneTown.BuildingLandUnselect();
        Close();
    }

    public void Close()
    {
        if (game.IsPlay || !Object.Active) return;
        End(true);
        GameEvent.Publish(ADV_INTERSTITIAL_CHECK);
    }

    public override void Esc()
    {
        if (game.skill.SKILL.isUseWait) game.OnCancelItem();
        else if (storage.IsOpen()) storage.Close();
        else OnClose();
    }
}
