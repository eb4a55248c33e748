using System.Collections;
using Engine;
using R3;
using TOWN;

/// <summary>The card of the visited town's owner. It also fetches what is known only after the town stands.</summary>
public class UIWidgetVisitInfo : Component
{
    public LIKE like = new();
    public FOLLOW follow = new();

    /// <summary>The choice of a grade, which files the town among the favourites.</summary>
    [Record]
    public class LIKE
    {
        public SceneObject main = null!, btn_like = null!;

        public void Show(bool choosing)
        {
            main.Active = choosing;
            btn_like.Active = !choosing;
            main.GetWidgetHelper().SetRating(Grades.StarsOf(GameSparksVisit.like_index));
        }
    }

    [Record]
    public class FOLLOW
    {
        public Label count = null!;

        public void Setting() => count.Text = $"{GameSparksVisit.follow_count}";
    }

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksVisit.VISIT Owner => GameSparksVisit.data;

    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    protected override void Start()
    {
        // Only the back end knows whether the new vote takes the place of an older one.
        GameEvent.Receive(GameEvent.BEHAVIOUR.USER_LIKE).Where(_ => GameSparksVisit.IsVisit()).Subscribe(_ =>
        {
            RefreshLike();
            Services.visit.VISIT_LOAD_LIKE2(RefreshLike, again: true);
        }).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ => OnArrival()).AddTo(this);
        GameEvent.onProfileManagerUpdate.Where(_ => Object.ActiveInTree).Subscribe(_ => Setting()).AddTo(this);
    }

    void OnArrival()
    {
        Setting();
        like.Show(choosing: false);
        Widgets.SetActive("img_wait", true).SetActive("txt_score", false).SetActive("btn_score", false);
        if (SceneTown.owner) return;
        Services.visit.VISIT_LOAD_LIKE2(RefreshLike);
        // The town's own routine goes on while a window hides this card.
        SceneTown.Instance.StartRoutine(LookAgain());
    }

    /// <summary>Stars are given, boxes are asked for and filled while the visitor looks around, and he may become a friend or be one no longer.</summary>
    IEnumerator LookAgain()
    {
        const float Pause = 25;
        string host = Owner.id;
        bool isGone = false;
        if (Acquaintance.IsClose(host)) Services.helps.LOAD_HelpCurrentTown(host);
        while (true)
        {
            yield return Pause;
            if (isGone || SceneTown.owner || Owner.id != host) yield break;
            Services.visit.VISIT_LOAD_LIKE2(RefreshLike, again: true, gone: () =>
            {
                isGone = true;
                TakeLeave();
            });
            if (Acquaintance.IsClose(host)) Services.helps.RenewCurrentTown(host);
            else Services.helps.ForgetCurrentTown();
        }
    }

    /// <summary>Nothing can be done any more in the town of a player who has deleted his account.</summary>
    static void TakeLeave() => UIPopupMessageSystem.Set(Owner.name, null, Localization.Get("visit.owner_gone"),
        UIPopupMessageSystem.BUTTON_TYPE.CONFIRM, cancel: UIPageFriend.Instance.OnTownReturn);

    public void Setting()
    {
        if (Owner.IsEmpty()) return;
        int place = (Owner.clan?.activity_ranker ?? -1) + 1;
        var honour = place > 0 ? GameDatabase.Instance.club_activity.Find(row => row.id == place) : null;
        Widgets.SetTownOwner().SetClanMark("wdg_clan_mark", Owner.clan?.icons)
            .SetActive("img_clan_ranker", honour != null).SetAtlasImage("img_clan_ranker", honour?.resource)
            .SetActive("btn_report", !TownRichFriend.Exists(Owner.id));
    }

    public void RefreshLike()
    {
        like.Show(like.main.Active);
        Widgets.SetActive("img_wait", false).SetActive("txt_score", true)
            .SetText("txt_score", Figures.Number(GameSparksVisit.like_score)).SetActive("btn_score", GameSparksVisit.IsLikeSendable)
            .SetActive("wdg_bonus", GameSparksVisit.state == GameSparksVisit.STATE.PROMOTION)
            .SetText("txt_bonus", Figures.Count(UIPopupLikeSetting.PromotionHearts));
    }

    public void OnLikeOpen() => like.Show(choosing: true);

    /// <summary>The star's name ends in its grade.</summary>
    public void OnLike(SceneObject mark)
    {
        int grade = StringUtility.GetIndex(mark.Name);
        if (grade != GameSparksVisit.like_index) Services.like.LIKE_SEND(Owner.id, grade);
    }

    public void OnLikePopupOpen() => UIPopupRoot.Instance.Open("town_like");
    public void OnReport() => UIPopupUserReport.OpenAboutTown();
}
