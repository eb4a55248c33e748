using AzureClient;
using Engine;
using R3;

namespace TOWN;

/// <summary>The post's page as it was: a gauge instead of faces, and a list of those who have answered.</summary>
public class UIPopupResortSocial_PromotionPrev : UIPopupResortSocial_Promotion
{
    public override string? Badge => null;

    protected override void ShowAnswers(int places)
    {
        int answered = Promotion.promo_cap - Promotion.promo_count;
        Widgets.SetSlider("slider_progress", answered, places).SetText("txt_value", $"{answered}/{places}")
            .SetActive("btn_history", Promotion.IsRunning)
            .SetActive("txt_ready", Promotion.IsRunning && Promotion.AvailablePromotion);
    }

    public override void OnConfirm() => OnCompleteList();

    public void OnCompleteList() =>
        UIPopupRoot.Activate<UIPopupPromotionList>("town_promotion_list")!.OpenThen(ShowEnded);
}

/// <summary>Those who have answered the player's post, the last first. It closes a post that has ended.</summary>
public class UIPopupPromotionList : UIPopup
{
    public ReuseGrid grid = null!;

    static GameSparksPromotion Promotion => GameSparksContents.Instance.promotion;

    TypedList<AZData> Rows => field ??= new(grid, Paint);

    protected override void Start() =>
        GameEvent.onProfileManagerUpdate.Where(_ => Object.ActiveInTree).Subscribe(_ => Rows.Refresh()).AddTo(this);

    public override void Open() => OpenThen(() => Promotion.LOAD_PROMOTION(force: true));

    public void OpenThen(Action closed)
    {
        Begin();
        if (Promotion.promo_count != 0) Promotion.SEND_LOAD_HISTORY(Build);
        else Promotion.SEND_PROMOTION_COMPLETE(() =>
        {
            Build();
            closed();
        });
    }

    void Build() => Rows.Show(Enumerable.Reverse(Promotion.completeList));

    static void Paint(UIWidgetHelper row, AZData answer)
    {
        var visitor = OtherPlayer.Read(answer.GetGSData("data"));
        row.SetPhoto("tex_profile", visitor).SetText("txt_name", visitor.name).SetText("txt_rank", visitor.rank)
            .SetTownRank("wdg_town_rank", visitor.town_rank)
            .SetText("txt_time", StringUtility.ToYYMMDDHHMM(answer.GetLongOrDefault("ts")));
    }
}

/// <summary>The trending towns as a window of their own.</summary>
public class UIPopupTrendingUp : UIPopupOfSelection
{
    public UITrendingTowns list = null!;

    protected override void Start() =>
        GameEvent.onProfileManagerUpdate.Where(_ => Object.ActiveInTree).Subscribe(_ => list.Setting()).AddTo(this);

    public void Open()
    {
        Begin();
        list.Load();
    }
}
