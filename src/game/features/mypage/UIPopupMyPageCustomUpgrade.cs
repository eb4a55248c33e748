using Engine;

namespace TOWN;

/// <summary>Takes materials and gold for the next step of the lobby, or for opening the lobby of a map.</summary>
public class UIPopupMyPageCustomUpgrade : UIPopup
{
    const string Layout = "town_my_page_custom_upgrade";
    const int BoughtRank = 1;

    public UIMaterialList materials = null!;
    /// <summary>The two needs that are no things.</summary>
    public UIMaterialSlot item_rank = null!, item_level = null!;

    /// <summary>Runs when all is paid.</summary>
    [Runtime] public Action? OnCustomUpgradeEvent;
    /// <summary>Runs whenever the popup closes.</summary>
    [Runtime] public Action? OnCustomUpgradeEnd;

    CostData price = new();

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    /// <summary>The step that follows the finest style that the lobby has had. Its id is that of its own style.</summary>
    public static LobbyUpgradeData? NextStep() => SceneTown.Instance.FindBuildingWorkResort() is { } lobby
        ? Tables.lobby_upgrades.Find(row => row.group == SceneTown.map_id && row.id == lobby.finest + 1)
        : null;

    /// <summary>What the lobby of this map asks before it opens; null where it always was.</summary>
    public static BuildingLobbyUnlockData? Opening => Tables.building_lobby_unlocks.Find(row => row.map == SceneTown.map_id);

    public static void OfferNextStep()
    {
        if (SceneTown.Instance.FindBuildingWorkResort() is { IsClosed: true } closed) OfferOpening(closed);
        else if (NextStep() is { } step) Offer(SceneTown.Instance.FindBuildingWorkResort()!, step.id, popup => popup.Setting(step));
    }

    public static SceneObject? OfferOpening(BuildingWorkResort lobby) =>
        Offer(lobby, BuildingWorkResort.FirstStyle, popup => popup.Setting(Opening!));

    static SceneObject? Offer(BuildingWorkResort lobby, int style, Action<UIPopupMyPageCustomUpgrade> fill)
    {
        if (UIPopupRoot.Activate<UIPopupMyPageCustomUpgrade>(Layout) is not { } popup) return null;
        fill(popup);
        popup.OnCustomUpgradeEvent = () =>
        {
            GameEvent.Publish(GameEvent.BEHAVIOUR.LOBBY_UNLOCK, style, 1);
            // With the payment, so that neither can be saved without the other.
            lobby.Save(true);
            lobby.StartRoutine(lobby.Unveil());
        };
        popup.Open();
        return popup.Object;
    }

    public void Setting(LobbyUpgradeData step)
    {
        bool rankIsBought = UserHelper.GetLand().HasMaterial(step.id, BoughtRank);
        string look = Localization.Get($"lobby.step.{BuildingWorkResort.StyleOf(step.id)?.resource}");
        Show(step.material, step.upgrade_currency, step.townrank, rankIsBought, level: 0);
        Widgets.SetText("txt_title", Localization.Get("lobby.upgrade")).SetText("txt_label", Localization.Get("47 Upgrade"))
            .SetActive("wdg_lobbies", true).SetText("txt_gold", $"{look}\n{Localization.Get("lobby.looks")}");
        ShowLobby("current", step.id - 1);
        ShowLobby("next", step.id);
    }

    public void Setting(BuildingLobbyUnlockData unlock)
    {
        Show(unlock.materials, new(KZMType.Gold, unlock.coin), unlock.town_rank, rankIsBought: false, unlock.rank);
        Widgets.SetText("txt_title", Localization.Get("lobby.open")).SetText("txt_label", Localization.Get("lobby.open.start"))
            .SetActive("wdg_lobbies", false).SetText("txt_gold", Localization.Get("lobby.unlock"));
    }

    void ShowLobby(string side, int id) => Widgets
        .SetAtlasImage($"img_{side}", BuildingWorkResort.StyleOf(id)?.resource).SetText($"txt_{side}", id);

    void Show(List<Item> needs, CostData cost, int townRank, bool rankIsBought, int level)
    {
        price = cost;
        Widgets.SetPrice("btn_start", cost);
        var rank = Tables.deco_scores.Find(row => row.rank == townRank);
        ShowNeed(item_rank, townRank, UserHelper.GetTownRank() >= townRank || rankIsBought, rank?.back_resource,
            rank?.name);
        item_rank.Widgets.SetActive("img_icon_front", true).SetAtlasImage("img_icon_front", rank?.front_resource);
        ShowNeed(item_level, level, UserHelper.GetRank() >= level, "star", Localization.Format("land.level", level));
        materials.purpose = "OnBuyMaterial";
        materials.onChange = () => Widgets.SetImageGray("btn_start", !materials.IsComplete);
        materials.Show(needs);
    }

    static void ShowNeed(UIMaterialSlot slot, int needed, bool met, string? icon, string? name)
    {
        slot.Object.Active = needed > 0;
        slot.Set(icon ?? "", name ?? "", met ? Localization.Get("156 Done") : "", lacks: !met, price: 0, buy: () => { });
        slot.Widgets.SetActive("btn_missing", false).SetActive("wdg_locked", !met).SetText("txt_rank", needed);
    }

    public void OnCustomUpgrade()
    {
        if (!materials.Check() || !AssetHelper.CheckCurrency(price)) return;
        materials.Spend();
        GameEvent.Use(price);
        OnCustomUpgradeEvent?.Invoke();
        Close();
    }

    public void OnTownRank()
    {
        Close();
        UIPopupRoot.Instance.Open(UIPopupTownRank.Layout);
    }

    public override void Close()
    {
        base.Close();
        OnCustomUpgradeEnd?.Invoke();
    }
}
