using Engine;

namespace TOWN;

/// <summary>
/// The reform of one stored building, in its first form: a count, a price, and a look at before and after.
/// </summary>
public class UIPopupItemUpgrade : UIPopup
{
    const float CountUpAfter = .33f, CountUpSeconds = 2.5f;

    public enum TYPE { DEFAULT, SPECIAL }

    public Slider count_slider = null!;
    public SceneObject main_page = null!, upgrade_view = null!, ok_button = null!;

    Shelf _shelf;
    BuildingData prev_data = null!, next_data = null!;
    /// <summary>Of one piece. The first price is the one that the popup counts by.</summary>
    List<CostData> costs = [];
    Action? onUpgrade;
    Tweener? _countUp;
    int value;

    int Held => _shelf.Count(prev_data.id);
    CostData Total => Totals[0];
    List<CostData> Totals => costs.ConvertAll(cost => new CostData(cost.type, cost.count * value));

    public static void Open(Shelf shelf, BuildingData data, Action done)
    {
        if (data.next < 1) return;
        UIPopupRoot.Activate<UIPopupItemUpgrade>("town_item_upgrade")!
            .SetType(shelf.IsNormal ? TYPE.DEFAULT : TYPE.SPECIAL, shelf.Key)
            .SetPrev(data.id).SetNext(data.next).SetUpgrade(done).Open();
    }

    public UIPopupItemUpgrade SetType(TYPE type, string key)
    {
        _shelf = type == TYPE.SPECIAL ? new(key) : Shelf.Normal;
        return this;
    }

    public UIPopupItemUpgrade SetPrev(int id)
    {
        prev_data = GameDatabaseSearch.Building(id)!;
        return this;
    }

    public UIPopupItemUpgrade SetNext(int id)
    {
        next_data = GameDatabaseSearch.Building(id)!;
        return this;
    }

    public UIPopupItemUpgrade SetUpgrade(Action action)
    {
        onUpgrade = action;
        return this;
    }

    public override void Open()
    {
        ShowPage(done: false);
        var priced = GameDatabaseSearch.Building(prev_data.Last) ?? prev_data;
        costs = priced.next_costs.Count > 0 ? priced.next_costs : [new(KZMType.Gold, 0)];
        Widgets.SetAtlasImage("img_icon", prev_data.resource).SetText("txt_name", prev_data.name)
            .SetText("txt_rank", prev_data.level).SetText("txt_score", Figures.Number(prev_data.town_exp));
        Choose(IsTutorial || costs[0].count < 1 ? 1 : AssetHelper.GetCount(KZMType.VipCoin) / costs[0].count);
        Begin();
    }

    public override void Close()
    {
        _countUp?.Kill();
        // The list behind it is out of date after a reform, by whichever way this is left.
        if (upgrade_view.Active) onUpgrade?.Invoke();
        onUpgrade = null;
        End(false);
    }

    void ShowPage(bool done)
    {
        upgrade_view.Active = done;
        main_page.Active = !done;
    }

    public void OnMinusCount() => Choose(value - 1);
    public void OnPlusCount() => Choose(value + 1);

    public void OnSelectSlice()
    {
        if (prev_data == null) return;
        value = (int)(1 + Math.Max(0, Held - 1) * count_slider.Value);
        Refresh();
    }

    void Choose(int count)
    {
        value = Math.Max(1, Math.Min(count, Held));
        count_slider.Set(Held > 1 ? (value - 1f) / (Held - 1) : 0, notify: false);
        Refresh();
    }

    public void Refresh()
    {
        Widgets.SetText("txt_count", Figures.Count(value)).SetText("txt_count_offset", value).SetPrice("btn_ok", Total)
            .SetActive("wdg_more", costs.Count > 1);
        if (costs.Count > 1)
            Widgets.SetAtlasImage("img_more", AssetHelper.GetResource((int)costs[1].type)).SetText("txt_more", $"{Totals[1].count:N0}");
    }

    public void OnUpgrade()
    {
        // What is paid beside the VIP coins cannot be had for cash.
        if (!Totals.Skip(1).All(AssetHelper.CheckCurrency)) return;
        if (AssetHelper.CheckCurrency(Total))
        {
            Upgrade(Total);
            return;
        }
        if (costs[0].type == KZMType.VipCoin) UIPopupDecoPurchase.Offer(Total.count, Upgrade);
        ok_button.ShakeSideways();
    }

    void Upgrade(CostData price)
    {
        if (Held < value) return;
        foreach (var cost in (CostData[])[price, .. Totals.Skip(1)]) GameEvent.Use(cost);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_REFORM, prev_data.id, value);
        _shelf.Add(prev_data.id, -value);
        if (_shelf.IsNormal || USER.User.me.building_storage.IsFull(_shelf.Key)) GameEvent.Obtain(next_data.id, value);
        else
        {
            _shelf.Add(next_data.id, value);
            GameSparksContents.Instance.item_book.Obtain(next_data.id, true);
        }
        ShowResult();
    }

    void ShowResult()
    {
        ShowPage(done: true);
        var view = upgrade_view.GetWidgetHelper().SetAtlasImage("img_result", next_data.resource);
        foreach (var (index, data) in new[] { prev_data, next_data }.Index())
            view.SetText("txt_name_", index, data.name).SetText("txt_rank_", index, data.level)
                .SetText("txt_score_", index, Figures.Number(data.town_exp));
        // The new score counts up from the old.
        view.SetText("txt_score_1", Figures.Number(prev_data.town_exp));
        _countUp = Tweens.Sequence(upgrade_view).Wait(CountUpAfter).Append(Tweens.Number(
            prev_data.town_exp, next_data.town_exp, CountUpSeconds, score => view.SetText("txt_score_1", Figures.Number((int)score))));
    }

    public void OnUpgradeComplete() => Close();
}

/// <summary>Shows a prize or a material of the building that the running event lets the player raise.</summary>
public class UIWidgetUpgradableIcon : Component
{
    const int UpgradableEvent = 1, FirstPrizeGroup = 2;

    public enum TYPE { RECIPE, BUILDING }

    public Sprite? sprite;
    public TYPE type;
    /// <summary>Which of them, from 0.</summary>
    public int value;

    protected override void OnEnable()
    {
        if (sprite == null) sprite = Object.Get<Sprite>();
        var calendar = EventManager.Instace;
        long now = SyncTimeControl.Calendar.DateTimeUtc;
        calendar.SetActive(now, UserHelper.GetRank());
        int id = calendar.GetLatestActiveEvent(UpgradableEvent);
        if (sprite == null || !calendar.CheckEvent(id, now, UserHelper.GetRank())) return;
        var steps = GameDatabase.Instance.event_upgradablebuildings.FindAll(step => step.event_id == id);
        int? shown = type == TYPE.BUILDING
            ? steps.Find(step => step.group == value + FirstPrizeGroup)?.reward_building
            : steps.LastOrDefault()?.materials.ElementAtOrDefault(value)?.id;
        if (shown > 0) sprite.Image = AssetHelper.GetResource(shown.Value);
    }
}
