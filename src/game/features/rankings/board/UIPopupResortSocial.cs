using System.Collections;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The window of the score board: a page for each tab, and two pages that explain the league.</summary>
public class UIPopupResortSocial : UIPopupOfSelection
{
    public const int PromotionTab = 0, PostsTab = 1, LeagueTab = 2, MonthTab = 4;

    public UITabs tabs = null!;
    public UITabPage[] menus = [];
    public UILeagueGuide info = null!;
    public UIPodium last_league = null!;

    UITabPage? current_menu;

    static GameSparksContents Services => GameSparksContents.Instance;

    public abstract class MENU : UITabPage
    {
        const float BackEndBehind = 3;

        public UIPopupResortSocial root => Object.GetInParents<UIPopupResortSocial>()!;

        /// <summary>Once its list has run out. The back end may think so a moment later.</summary>
        protected void OpenAgain() => StartRoutine(OpenSoon());

        IEnumerator OpenSoon()
        {
            yield return BackEndBehind;
            if (Object.ActiveInTree) Open();
        }
    }

    protected override void Start()
    {
        GameEvent.onProfileManagerUpdate.Where(_ => Object.ActiveInTree && current_menu != null)
            .Subscribe(_ => current_menu!.UpdateProfile()).AddTo(this);
        GameEvent.Receive(GET_LIKE_RANKING_REWARD, GET_WEEKLY_POPULAR_REWARD, REFRESH_MONTH_RESORT,
            REFRESH_POPULAR_RESORT, REFRESH_PROMOTION_LEAGUE, PROMOTION_NOTICE_CHECK)
            .Where(_ => Object.ActiveInTree).Subscribe(_ => TabNewSetting()).AddTo(this);
    }

    public void Open()
    {
        GameEvent.Publish(POPUP_SCORE_BOARD_OPEN);
        tabs.onSelect = SelectTab;
        Begin();
        SelectTab(FirstTab());
    }

    static int FirstTab()
    {
        var promotion = Services.promotion;
        if (Services.promotion_league.reward != null) return LeagueTab;
        if (BuildingWorkResortSocial.CheckLikeWeeklyReward()) return PromotionTab;
        if (Services.month_resort.reward != null) return MonthTab;
        if (promotion.IsFinished || promotion.CanPost && promotion.AvailableFree) return PromotionTab;
        return promotion.IsNewListDue || promotion.HasTownsToScore ? PostsTab : PromotionTab;
    }

    public void SelectTab(int index)
    {
        tabs.Show(index);
        CloseMenu();
        current_menu = menus[index];
        current_menu.Open();
        TabNewSetting();
    }

    void CloseMenu()
    {
        if (current_menu != null) current_menu.Close();
        current_menu = null;
    }

    public void TabNewSetting()
    {
        foreach (var (index, tab) in tabs.Tabs.Index())
            tab.Object.GetWidgetHelper().SetActive("img_badge", menus[index].Badge != null)
                .SetText("txt_badge", menus[index].Badge);
        string cup = Leagues.Towns.Of(Services.promotion_league.GetTier()).resource;
        tabs.Tabs[LeagueTab].Object.GetWidgetHelper().SetAtlasImage("img_tab_icon", cup);
    }

    public override void Close()
    {
        CloseMenu();
        OnInfoClose();
        OnLastLeagueClose();
        base.Close();
    }

    public override void Esc()
    {
        if (last_league.Object.Active) OnLastLeagueClose();
        else if (info.Object.Active) OnInfoClose();
        else if (current_menu == null || current_menu.Esc()) OnClose();
    }

    public void OnLeagueInfoOpen() => info.Open(Services.promotion_league.GetTier());
    public void OnInfoClose() => info.Object.Active = false;
    public void OnLastLeagueClose() => last_league.Object.Active = false;

    public void OnLastLeagueOpen()
    {
        var week = Services.promotion_league.last_league;
        last_league.Object.Active = true;
        last_league.Object.GetWidgetHelper().SetActive("wdg_podium", week != null).SetActive("txt_none", week == null);
        if (week != null) last_league.Show(week, Leagues.Towns.Of(week.tier));
    }
}
