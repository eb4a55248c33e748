using System.Collections;
using AzureClient;
using Engine;
using R3;

namespace TOWN;

/// <summary>The player's own post, over the gauge of the week's stars.</summary>
public class UIPopupResortSocial_Promotion : UIPopupResortSocial.MENU
{
    const float PROMOTION_LOAD_DELAY = 30;

    public UIPopupResortSocial_Popular popular = null!;

    /// <summary>Whether a post, and a free one, was allowed when the page was last drawn.</summary>
    (bool Any, bool Free) _allowed;

    protected static GameSparksPromotion Promotion => Services.promotion;

    public override string? Badge => popular.Badge;

    public override void Open()
    {
        base.Open();
        SetState();
        popular.Open();
        Promotion.LOAD_PROMOTION(() =>
        {
            if (Object.ActiveInTree) StartRoutine(UpdateStart());
        });
    }

    IEnumerator UpdateStart()
    {
        SetState();
        while (true)
        {
            yield return PROMOTION_LOAD_DELAY;
            Promotion.SEND_UPDATE(SetState);
        }
    }

    public override void Close()
    {
        StopRoutines();
        popular.Close();
        base.Close();
    }

    public override bool Esc() => popular.Esc();
    public override void UpdateProfile() => SetState();

    protected override void Update()
    {
        if (_allowed != (Promotion.AvailablePromotion, Promotion.AvailableFree)) SetState();
    }

    public void SetState()
    {
        _allowed = (Promotion.AvailablePromotion, Promotion.AvailableFree);
        bool finished = Promotion.IsFinished, running = Promotion.IsRunning && !finished;
        var price = UIPopupMakePromotion.Price;
        Widgets.SetText("txt_state", Localization.Get(finished ? "564 Promotion finished" : running ? "board.running" : "board.invite"))
            .SetActive("btn_promotion", Promotion.CanPost && !finished).SetActive("btn_confirm", finished)
            .SetActive("wdg_remain", !finished && (!Promotion.AvailablePromotion || Promotion.CanPost && !Promotion.AvailableFree))
            .SetPrice("btn_promotion", price.currency, Promotion.AvailableFree ? 0 : price.value, "board.free");
        if (!Promotion.AvailablePromotion) ShowTimeLeft(Promotion.refresh_time, "907 Next one in");
        else ShowTimeLeft(Promotion.NextFree, "837 Free again in");
        ShowAnswers(Promotion.promo_cap > 0 ? Promotion.promo_cap : price.count);
    }

    protected virtual void ShowAnswers(int places) => Widgets.Get<UIRepeater>("wdg_answers")!.Show(
        Enumerable.Range(0, places).Select(place => Promotion.completeList.Get(place)), (cell, answer) =>
        {
            var visitor = OtherPlayer.Read(answer?.GetGSData("data"));
            cell.SetActive("img_on", answer != null).SetText("txt_name", visitor.name);
            if (answer != null) cell.SetPhoto("tex_profile", visitor);
        });

    public void OnPromotion()
    {
        if (UIPopupBase.IsTutorial) return;
        if (!Promotion.AvailablePromotion) UIToast.Message(Localization.Get("705 Not yet."));
        else UIPopupRoot.Activate<UIPopupMakePromotion>("town_make_promotion")!.OpenFor(this);
    }

    public virtual void OnConfirm() => Promotion.SEND_PROMOTION_COMPLETE(ShowEnded);

    /// <summary>The stars that the post has brought are shown at once.</summary>
    protected void ShowEnded() => Promotion.LOAD_PROMOTION(() =>
    {
        SetState();
        Services.promotion_league.Expire();
        Services.popular_resort.Expire();
        popular.Open();
    }, force: true);
}

/// <summary>Where the post is written. A paid one is charged when the back end has taken it.</summary>
public class UIPopupMakePromotion : UIPopup
{
    public UIMessageField input = null!;
    public UIPhrasePanel macro = null!;
    public Label txt_price = null!;

    UIPopupResortSocial_Promotion? popup_promotion;
    /// <summary>The ready-made sentence that the field holds; 0 for the player's own words.</summary>
    int auto_id;
    /// <summary>Chosen with the count buttons of the older page. From 1 on a free post is asked about like a paid one.</summary>
    int gauge_current;

    static GameSparksPromotion Promotion => GameSparksContents.Instance.promotion;

    /// <summary>What a post of the player's tier costs, and how many it reaches.</summary>
    public static JsonData.SOCIAL.PRICE Price
    {
        get
        {
            var prices = GameDatabase.Instance.json_data.social.prices;
            int tier = GameSparksContents.Instance.promotion_league.GetTier();
            return prices.Find(price => price.id == tier) ?? prices[0];
        }
    }

    static int Cost => Promotion.AvailableFree ? 0 : Price.value;
    bool IsFree => Promotion.AvailableFree && gauge_current < 1;

    public void OpenFor(UIPopupResortSocial_Promotion page)
    {
        popup_promotion = page;
        Open();
    }

    public override void Open()
    {
        input.onChange = () => auto_id = 0;
        input.Text = "";
        gauge_current = 0;
        ShowPrice();
        Begin();
    }

    void ShowPrice()
    {
        bool counts = popup_promotion is UIPopupResortSocial_PromotionPrev;
        int last = GameDatabase.Instance.json_data.social.prices.Count - 1;
        Widgets.SetText("txt_count", $"x {Price.count}").SetPrice("btn_post", Price.currency, Cost, "board.free")
            .SetActive("btn_count_down", counts && gauge_current > 0).SetActive("btn_count_up", counts && gauge_current < last);
        if (Promotion.AvailableFree && !IsFree) txt_price.Text = "0";
    }

    public void OnAdd() => Step(1);
    public void OnRevert() => Step(-1);

    void Step(int by)
    {
        gauge_current = Math.Max(0, gauge_current + by);
        ShowPrice();
    }

    public override void Close()
    {
        macro.OnCloseAutoWrite();
        base.Close();
    }

    public override void Esc()
    {
        if (macro.IsOpen) macro.OnCloseAutoWrite();
        else Close();
    }

    public void OnShowMacro() => macro.Open(Phrases.ForPosts, phrase =>
    {
        input.Text = phrase.Text;
        auto_id = phrase.Number;
        macro.OnCloseAutoWrite();
    });

    public void OnPromotion()
    {
        if (input.Text == "") UIToast.Message(Localization.Get("574 Write something first."));
        if (!input.CheckInput()) return;
        var cost = new CostData((KZMType)Price.currency, Cost);
        if (IsFree) StartPromotion(cost);
        else UIPopupMessageCurrencySystem.Set(Localization.Get("563 Promote"), "megaphone", Localization.Get("643 Post this promotion?"), cost, () =>
        {
            if (AssetHelper.CheckCurrency(cost)) StartPromotion(cost);
        });
    }

    void StartPromotion(CostData cost) =>
        Promotion.SEND_PROMOTION(input.Text, auto_id, Price.count, cost, () => Posted(cost), ShowLeague);

    void Posted(CostData cost)
    {
        if (cost.count > 0) GameEvent.Use(cost);
        GameEvent.Publish(GameEvent.BEHAVIOUR.TOWN_PROMOTION, count: 1);
        GameSparksContents.Instance.save.SaveNow();
        if (popup_promotion != null) popup_promotion.SetState();
        Close();
    }

    void ShowLeague()
    {
        UIToast.Message(Localization.Get("board.reward_first"));
        GameSparksContents.Instance.promotion_league.Expire();
        Close();
        if (popup_promotion != null) popup_promotion.root.SelectTab(UIPopupResortSocial.LeagueTab);
    }
}

/// <summary>The posts of other towns, each with the way to it (the template Posts).</summary>
public class UIPromotionPosts : Component
{
    public ReuseGrid grid = null!;

    static GameSparksContents Services => GameSparksContents.Instance;

    TypedList<AZData> Rows => field ??= new(grid, Paint);

    public void Build()
    {
        Rows.SayWhyEmpty("board.no_posts");
        if (Services.promotion.promotionList.Count > 0) Rows.Show(Services.promotion.promotionList);
        else Rows.Await();
    }

    public void Fail(LogEventResponse? reply)
    {
        Rows.SayWhyEmpty(SocialService.Unreachable);
        Rows.Refresh();
        if (reply != null) SocialService.Apologise(reply);
    }

    public void Renew() => Rows.Update(Services.promotion.promotionList);
    public void Clear() => Rows.Show([]);
    public void RePaint() => Rows.Refresh();

    static void Paint(UIWidgetHelper row, AZData post)
    {
        var poster = OtherPlayer.Read(post.GetGSData("data")?.GetGSData("Data"));
        bool scored = Services.promotion.IsScored(post);
        row.Object.Name = $"promotion_btn_{Services.promotion.promotionList.IndexOf(post)}";
        row.SetPhoto("tex_profile", poster).SetText("txt_name", poster.name).SetText("txt_rank", poster.rank)
            .SetTownRank("wdg_town_rank", poster.town_rank).SetText("txt_message", GameSparksPromotion.GetMessage(post))
            .SetActive("img_check", scored).SetActive("wdg_heart", !scored)
            .SetText("txt_heart", Figures.Count(UIPopupLikeSetting.PromotionHearts));
    }

    public void OnVisit(SceneObject button) => Services.visit.VISIT_TOWN(
        Rows.ItemOf(button).GetString("playerId") ?? "", state: GameSparksVisit.STATE.PROMOTION);
}

public class UIPopupResortSocial_PromotionList : UIPopupResortSocial.MENU
{
    public UIPromotionPosts list = null!;

    static GameSparksPromotion Promotion => Services.promotion;

    public override string? Badge =>
        Promotion.IsNewListDue ? "N" : Promotion.HasTownsToScore ? $"{Promotion.GetPromotionListWaitCount()}" : null;

    public override void Open()
    {
        base.Open();
        // What is known stands there until the answer comes, and also if none does.
        list.Build();
        Promotion.RefreshList(() => Show(list.Renew), () => Show(list.Clear), list.Fail);
    }

    void Show(Action rows)
    {
        rows();
        long end = Promotion.GetPromotionListEndTime();
        bool isOver = SyncTimeControl.Instance.date_time_now >= end;
        Widgets.SetText("txt_time_is", Localization.Get(isOver ? "904 Renews in" : "903 Ends in"))
            .SetCountdown("txt_time", Deadline.ServerTicks(isOver ? Promotion.GetPromotionListNextTime() : end, null), OpenAgain);
    }

    public override void UpdateProfile() => list.RePaint();
}

/// <summary>The same posts as a window of their own, for the buttons of the HUD.</summary>
public class UIPopupShowPromotions : UIPopup
{
    public UIPromotionPosts list = null!;

    protected override void Start() =>
        GameEvent.onProfileManagerUpdate.Where(_ => Object.ActiveInTree).Subscribe(_ => list.RePaint()).AddTo(this);

    public override void Open()
    {
        Begin();
        list.Build();
        GameSparksContents.Instance.promotion.RefreshList(list.Renew, over: () =>
        {
            UIToast.Message(Localization.Get("board.no_posts"));
            Close();
        }, list.Fail);
    }
}
