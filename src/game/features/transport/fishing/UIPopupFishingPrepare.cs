using Engine;
using R3;

namespace TOWN;

/// <summary>The choice of bait before a boat leaves. Nothing of it is spent here.</summary>
public class UIPopupFishingPrepare : UIPopupFishingDialog
{
    const float FlightSeconds = .42f, FlightEndScale = .5f, FlightEndAlpha = .4f;

    /// <summary>The ids of the bait on offer.</summary>
    public int[] materials = [];
    /// <summary>A button for each of those, a gauge for each catch, and the strip of what has been chosen.</summary>
    public UIRepeater buttons = null!, rewards = null!, current_material = null!;
    /// <summary>The icon of which copies fly to the strip.</summary>
    public SceneObject move_item = null!;
    public UIBuffMark.CONFIG buff_mark_config = new();

    FishingData point = null!;
    Action<FishingData, List<Item>>? onComplete;
    /// <summary>Each piece that has been chosen, and those of them that have reached the strip.</summary>
    readonly List<Item> chosen = [], landed = [];
    readonly List<SceneObject> move_list = [];

    List<Item> buff_items => Item.Merge(chosen);

    int Chosen(int id) => chosen.Count(piece => piece.id == id);

    // Bait may come while the player chooses, and a new day may bring a better catch.
    protected override void Start() => GameEvent.onTermsChange.Where(_ => Running).Subscribe(_ => UpdateMaterials()).AddTo(this);

    public UIPopupFishingPrepare SetPoint(FishingData value)
    {
        point = value;
        return this;
    }

    public UIPopupFishingPrepare SetComplete(Action<FishingData, List<Item>> value)
    {
        onComplete = value;
        return this;
    }

    public void Open()
    {
        Show();
        Widgets.SetText("txt_coin", UIPopupBase.IsTutorial ? 0 : point.costCount)
            .SetAtlasImage("img_cost", AssetHelper.GetResource(point.costItemID));
        OnReset();
    }

    public void OnReset()
    {
        foreach (var flying in move_list)
        {
            flying.KillTweens();
            flying.Destroy();
        }
        move_list.Clear();
        chosen.Clear();
        landed.Clear();
        PaintStrip();
        UpdateMaterials();
    }

    void UpdateMaterials()
    {
        buttons.Show(materials, (button, id) => button.SetAtlasImage("img_icon", AssetHelper.GetResource(id))
            .SetText("txt_name", AssetHelper.GetName(id)).SetText("txt_count", Figures.Number(AssetHelper.GetCount(id) - Chosen(id)))
            .SetActive("img_select", Chosen(id) > 0).SetText("txt_use_count", Chosen(id)));
        var bait = buff_items;
        bool buffed = UIBuffMark.CanActive(buff_mark_config.buff_ids);
        rewards.Show(point.items.Index(), (gauge, place) => FishingCatch
            .Paint(gauge, place.Item.id, FishingCatch.Chance(point, place.Index, bait), fromZero: false)
            .SetActive("img_buff", buffed).SetActive("img_double", FishingCatch.IsDoubled(point, place.Index, bait)));
        Widgets.SetButtonEnable("btn_reset", chosen.Count > 0);
    }

    void PaintStrip()
    {
        current_material.Show(Item.Merge(landed), (entry, item) => entry.SetItem(item.id, item.count));
        Widgets.SetActive("txt_no_bait", landed.Count == 0);
    }

    public void OnIngot(SceneObject button)
    {
        int id = materials[button.Parent!.SiblingIndex];
        if (FishingCatch.IsSaturated(point, materials.Select(kind => new Item(kind, Chosen(kind)))))
        {
            UIToast.Message(Localization.Get("708 Nothing more can be added."));
            BoxCell.Shake(button);
        }
        else if (AssetHelper.GetCount(id) <= Chosen(id)) OfferOne(id);
        else
        {
            chosen.Add(new(id, 1));
            AddMaterialEffect(id, button);
            UpdateMaterials();
        }
    }

    void OfferOne(int id)
    {
        var price = new CostData(KZMType.BlueStone, AssetHelper.GetCash(id));
        UIPopupMessageCurrencySystem.Set(Localization.Get("14 Buy items"), AssetHelper.GetResource(id), Localization.Get("15 Pay with cash?"),
            price, Buy, showMainUIOnClose: false);

        void Buy()
        {
            if (!AssetHelper.CheckCurrency(price)) return;
            GameEvent.Obtain(id, 1);
            Cash.Spend(price.count, "낚싯배 주괴 구매", id, this);
            UpdateMaterials();
        }
    }

    void AddMaterialEffect(int id, SceneObject from)
    {
        int place = Item.Merge(landed).FindIndex(item => item.id == id);
        var target = place < 0 ? current_material.Object : current_material.Object.Children[place];
        var flying = move_item.Copy(move_item.Parent, active: true);
        var icon = flying.Get<Sprite>()!;
        move_list.Add(flying);
        UIAtlasManager.Instance.Set(icon, AssetHelper.GetResource(id));
        flying.WorldPosition = from.WorldPosition;
        flying.ScaleTo(FlightEndScale, FlightSeconds);
        icon.FadeTo(FlightEndAlpha, FlightSeconds);
        flying.MoveTo(target.WorldPosition, FlightSeconds).OnFinished(() =>
        {
            move_list.Remove(flying);
            flying.Destroy();
            landed.Add(new(id, 1));
            PaintStrip();
        });
    }

    public void OnStart()
    {
        if (!UIPopupBase.IsTutorial && !AssetHelper.CheckCurrency(point.costItemID, point.costCount)) return;
        Close();
        UIPopupMessageSystem.Set(Localization.Get("231 Set sail"), null, Localization.Get("232 Send the boat out?"),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () =>
            {
                var send = onComplete;
                onComplete = null;
                send?.Invoke(point, buff_items);
            });
    }
}
