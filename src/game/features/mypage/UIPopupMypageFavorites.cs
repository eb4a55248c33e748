using Engine;
using Favourite = GameSparksLike.FAVORITE;

namespace TOWN;

/// <summary>The towns that the player has graded, a tab for each grade.</summary>
public class UIPopupMypageFavorites : UIMyPageMenu
{
    public UITabs tab = null!;
    public ReuseGrid grid = null!;

    TypedList<Favourite> Rows => field ??= new(grid, Fill)
    {
        Order = all => all.OrderByDescending(town => town.town_rank),
    };

    /// <summary>Their owners may call themselves otherwise by now.</summary>
    readonly NextLook others = new();

    protected override void Awake() => tab.onSelect = SelectTab;

    public override void Open()
    {
        SelectTab(0);
        others.Hurry();
    }

    protected override void Update()
    {
        if (!others.TakeTurn(Services.like)) return;
        Services.like.LOAD_LikeList(() =>
        {
            if (Object.ActiveInTree) Rows.Update(Services.like.favorites[tab.Current].list);
        });
    }

    public void SelectTab(int grade)
    {
        tab.Show(grade);
        Rows.Show(Services.like.favorites[grade].list);
    }

    static void Fill(UIWidgetHelper row, Favourite town) => row
        .SetPlayer("wdg_player", new(OtherPlayer.NameOf(town.name), town.level, town.photo, town.photo_url, town.town_rank))
        .SetText("txt_time", TownRichFriend.Exists(town.id) ? Localization.Get("91 Always here")
            : Acquaintance.Ago("92 {0} ago", town.time / TimeSpan.MillisecondsPerSecond));

    public void OnVisit(SceneObject row)
    {
        UIPageFriend.Instance.quick.LikeRankingIndex = tab.Current;
        Services.visit.VISIT_TOWN(Rows.ItemOf(row).id, isVisitToLikeRanking: true);
    }

    public void OnRelease(SceneObject row)
    {
        string id = Rows.ItemOf(row).id;
        if (!Services.like.HasLikeList(id))
        {
            UIToast.Message(Localization.Get("435 This is not possible now."));
            return;
        }
        UIPopupMessageSystem.Set(Localization.Get("favourites.remove"), null, Localization.Get("favourites.confirm"),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL,
            () => Services.like.LIKE_RELEASE(id, () => SelectTab(tab.Current)));
    }
}
