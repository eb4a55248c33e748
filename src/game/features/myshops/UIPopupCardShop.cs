using AzureClient;
using Engine;

namespace TOWN;

/// <summary>
/// A page of the event shop with three cards, drawn for this player and kept by the back end. Nothing is paid and no
/// card changes before the back end has agreed.
/// </summary>
public abstract class UIPopupCardShop : UIPopupEventBase
{
    protected const int Service = 2, Decoration = 4;

    public UIWidgetEventEnd event_end = null!;
    public UIShopCard[] items = [];

    long _secondShown;

    /// <summary>A slot as all three shops have it.</summary>
    protected readonly record struct Card(int Id, bool Open, bool SoldOut, bool Unique);

    protected abstract UIPopupEventShop.TYPE Tab { get; }
    protected abstract IReadOnlyList<Card> Cards { get; }
    protected abstract bool NeedsNewList { get; }
    protected abstract string TimeLeft { get; }

    /// <summary>Draws a list, lays it face down, and sends it.</summary>
    protected abstract void Generate();
    /// <param name="price">The cash that <paramref name="stored"/> takes.</param>
    /// <param name="bought">What it hands over.</param>
    protected abstract void Send(AZRequestData value, Action? stored = null, Action? refused = null, int price = 0, int bought = 0);
    protected abstract void MarkOpen(int index);
    protected abstract void FillData(UIWidgetHelper card, int index);
    /// <summary>Puts the tab's mark out until the list ends.</summary>
    protected abstract void NoteSeen();

    /// <summary>Null for the page that the older store holds.</summary>
    UIPopupEventShop? Window => Object.GetInParents<UIPopupEventShop>();

    protected static BuildingData BuildingOf(int id) => UIPopupShelfShop.BuildingOf(id)!;

    /// <summary>The list has an end, and the tab's mark goes out, only when the back end has dated it.</summary>
    protected void SendNewList(AZRequestData value) => Send(value, () =>
    {
        if (this == null) return;
        event_end.Object.Active = true;
        ShowTimeLeft();
        if (Window != null) Window.UpdateBadges();
    });

    public override void Open()
    {
        base.Open();
        _secondShown = 0;
        bool fresh = NeedsNewList;
        if (fresh) Generate();
        Refresh();
        if (fresh) ItemAllOpen();
        NoteSeen();
    }

    protected override void Update()
    {
        long second = SyncTimeControl.Instance.EpochSeconds;
        if (second == _secondShown || !event_end.Object.Active) return;
        _secondShown = second;
        if (NeedsNewList && Shop.IsWait() && !IsCovered) Renew();
        else ShowTimeLeft();
    }

    /// <summary>While a question or a reward lies over the cards, they stay as they are.</summary>
    bool IsCovered => Window != null && UIPopupRoot.Instance.GetOpenList() != Window;

    /// <summary>Opens the page anew, with its tab, which tells when the list ends.</summary>
    protected void Renew()
    {
        if (Window != null) Window.SelectTab(Tab);
        else Open();
    }

    /// <summary>What new cards are paid with. Once the list has ended, they come for nothing.</summary>
    protected Action UnlessOver(Action pay) => () =>
    {
        if (!RenewIfOver()) pay();
    };

    /// <summary>Before anything is paid: where the back end has not taken these cards, it would change those that it still has.</summary>
    protected bool RenewIfOver()
    {
        if (!NeedsNewList) return false;
        Renew();
        return true;
    }

    void ShowTimeLeft() => event_end.SetByEndTimeString(true, TimeLeft, Localization.Get("904 Renews in"));

    public virtual void Refresh()
    {
        Widgets.SetActive("wdg_no_cards", Cards.Count == 0).SetActive("wdg_tools", Cards.Count > 0);
        event_end.Object.Active = Cards.Count > 0 && !NeedsNewList;
        foreach (var (index, card) in items.Index())
        {
            card.Object.Active = index < Cards.Count;
            if (index >= Cards.Count) continue;
            FillData(index);
            card.Show(Cards[index].Open);
        }
    }

    protected void FillData(int index)
    {
        var card = Cards[index];
        var building = BuildingOf(card.Id);
        var view = items[index].Object.GetWidgetHelper()
            .SetAtlasImage("img_icon", AssetHelper.GetLastResource(building.id)).SetText("txt_name", building.name)
            .SetImageColor("img_infor", ColorPool.Instance.grade.list.Get(building.grade - 1, Color.White))
            .SetActive("tex_effect1", card.Unique).SetImageGray("img_icon", card.SoldOut)
            .SetActive("wdg_purchase", !card.SoldOut).SetActive("wdg_soldout", card.SoldOut);
        FillData(view, index);
    }

    /// <summary>How many the player has of those that its building takes.</summary>
    protected static void ShowShards(UIWidgetHelper card, int shard)
    {
        int held = AssetHelper.GetCount(shard), needed = GameDatabaseSearch.BuildingShard(shard)!.count;
        card.SetText("txt_value", $"{held}/{needed}").SetSlider("slider_gauge", Math.Min(held, needed), needed)
            .SetActive("wdg_max", held >= needed);
    }

    protected void ItemAllOpen()
    {
        for (int index = 0; index < Math.Min(Cards.Count, items.Length); index++) TurnUp(index);
    }

    void TurnUp(int index)
    {
        MarkOpen(index);
        PlayTurnOverAnimation(index, forceNormal: false);
    }

    protected void PlayTurnOverAnimation(int index, bool forceNormal)
    {
        FillData(index);
        items[index].TurnOver(Cards[index].Unique && !forceNormal);
    }

    /// <summary>Shows a list that the back end has just stored.</summary>
    protected void Reveal()
    {
        Refresh();
        ItemAllOpen();
    }

    protected void Apologise()
    {
        UIToast.Message(Localization.Get("862 This does not work right now."));
        Refresh();
    }

    protected int IndexOf(SceneObject button) => Array.IndexOf(items, button.GetInParents<UIShopCard>());

    protected static AZRequestData Operation(string op, int index) =>
        new AZRequestData().AddString("op", op).AddNumber("index", index);
    protected static AZRequestData NewList(string op, AZRequestData stock) =>
        new AZRequestData().AddString("op", op).AddObject("value", stock);

    public virtual void OnOpenItem(SceneObject button)
    {
        int index = IndexOf(button);
        if (Cards[index].Open) return;
        TurnUp(index);
        Send(Operation("open", index), refused: Refresh);
    }

    /// <summary>Leads to where a full set of shards is put together.</summary>
    public void OnBuild(SceneObject button)
    {
        int shard = Cards[IndexOf(button)].Id;
        if (Window != null) Window.Close(false);
        UIPopupRoot.Instance.Open("town_shop")!.Get<UIPopupShop>()!.GoShard(shard);
    }

    public void OnViewBack(SceneObject button) => OnViewPreview(button);

    public void OnViewPreview(SceneObject button)
    {
        if (Cards[IndexOf(button)] is not { Open: true, Id: var id }) return;
        if (Window == null)
        {
            BuildingCard.Preview(id);
            return;
        }
        var tab = Tab;
        Window.Close(false);
        UIBuildingModelViewer.Instance.OpenPreviewPopup(id, false).ActiveEsc()
            .SetOnClosed(() => UIPopupEventShop.OpenAt(tab));
    }
}
