using Engine;
using Liked = GameSparksRanking.LIKE_USER;
using Ranked = GameSparksRanking.RANKED;
using Stylish = GameSparksRanking.TOWNRANK_USER;

namespace TOWN;

/// <summary>
/// The best hundred towns: by the visitors' votes among towns of about one rank, or by style on one map.
/// </summary>
public class UIPopupMypageRanking : UIMyPageMenu
{
    const int LikeTab = 0, TownTab = 1, Listed = 100, Medals = 3, LastNumbered = 999, Groups = 6, HoursIfUnknown = 24;

    /// <summary>Between the two rankings, the two maps, and the groups with the highest first.</summary>
    public UITabs tab = null!, map_tab = null!, group_tab = null!;
    public ReuseGrid town_grid = null!, like_grid = null!;
    public SceneObject town_oneself = null!, like_oneself = null!;

    static GameSparksRanking Ranking => Services.ranking;

    /// <summary>The tab of the player's own group; -1 without one.</summary>
    static int OwnGroupTab => Ranking.like_ranking.me?.GetGroup() is > 0 and var group ? Groups - group : UITabs.None;

    TypedList<Stylish> Towns => field ??= new(town_grid, FillData)
    {
        Order = all => all.OrderByDescending(town => town.deco_score).ThenByDescending(town => town.level),
    };

    TypedList<Liked> Likes => field ??= new(like_grid, FillData)
    {
        Order = all => all.OrderByDescending(town => town.value).ThenByDescending(town => town.count)
            .ThenByDescending(town => town.level),
    };

    protected override void Awake()
    {
        tab.onSelect = SelectTab;
        map_tab.onSelect = Build;
        group_tab.onSelect = SelectLikeTab;
        // The ladder of town ranks may end before the last groups begin.
        foreach (var (index, group) in group_tab.Tabs.Index())
            group.Object.Active = (Groups - 1 - index) * LeagueRules.TownRanksInGroup < UserHelper.GetTownRankMax(Maps.Sunmere);
    }

    public override void Open() => SelectTab(tab.Current == LikeTab ? LikeTab : TownTab);

    public void SelectTab(int index)
    {
        tab.Show(index);
        if (index == TownTab) Build(SceneTown.map_id);
        else if (group_tab.Current == UITabs.None) SelectLikeTab(FirstGroupTab());
        else Ranking.VERSION_CHECK_AFTER_UPDATE(Groups - group_tab.Current, () => SelectLikeTab(group_tab.Current));
    }

    static int FirstGroupTab() => Ranking.like_ranking.me == null ? Groups - 1 : Math.Max(0, OwnGroupTab);

    public void Build(int map)
    {
        map_tab.Show(map);
        Towns.Await();
        town_oneself.Active = false;
        Ranking.LOAD_Ranking2(map, () =>
        {
            if (map_tab.Current == map) ShowTowns(map);
        });
    }

    void ShowTowns(int map)
    {
        var ranking = Ranking.GetRankingData(map);
        Towns.SayWhyEmpty(ranking == null ? SocialService.Unreachable : "ranking.none");
        Towns.Update(Best(ranking?.users ?? [], ranking?.me));
        town_oneself.Active = ranking?.me != null;
        if (ranking?.me is { } me) FillData(town_oneself.GetWidgetHelper(), me);
        ShowInterval(ranking?.interval_hour ?? HoursIfUnknown);
    }

    public void SelectLikeTab(int index)
    {
        group_tab.Show(index);
        Ranking.LOAD_LikeRanking(Groups - index, () => ShowLikes(index));
    }

    void ShowLikes(int index)
    {
        var ranking = Ranking.like_ranking;
        var me = index == OwnGroupTab ? ranking.me : null;
        like_oneself.Active = me != null;
        if (me != null) FillData(like_oneself.GetWidgetHelper(), me);
        ShowOwnVotes();
        var listed = ranking.Find(Groups - index);
        Likes.SayWhyEmpty(listed == null ? SocialService.Unreachable : "ranking.none");
        Likes.Show(Best(listed?.users ?? [], me));
        for (int group = 0; group < Groups; group++) group_tab.SetMark(group, group == OwnGroupTab);
        ShowInterval(ranking.interval_hour);
    }

    /// <summary>As the page's header has them: the ranking's own count may be an hour old.</summary>
    public void ShowOwnVotes() =>
        like_oneself.GetWidgetHelper().SetVotes(Services.like.GetLike(), Services.like.GetLikeCount());

    void ShowInterval(int hours) => Widgets.SetText("txt_interval", Figures.UpdatedEvery(hours));

    static IEnumerable<T> Best<T>(List<T> others, T? me) where T : Ranked =>
        others.Append(me).OfType<T>().Where(town => town.rank <= Listed).DistinctBy(town => town.id);

    void FillData(UIWidgetHelper row, Stylish town) => FillPlace(row, town)
        .SetTownRank("wdg_town_rank", town.deco_level, map_tab.Current).SetText("txt_count", $"{town.deco_score:N0}");

    static void FillData(UIWidgetHelper row, Liked town) => FillPlace(row, town).SetVotes(town.value, town.count);

    static UIWidgetHelper FillPlace(UIWidgetHelper row, Ranked town) => row
        .SetAtlasImage("img_icon", town.rank <= Medals ? $"top_rank_{town.rank}" : null)
        .SetText("txt_rank", town.rank > LastNumbered ? "···" : $"{town.rank}")
        .SetActive("img_up", town.change > 0).SetActive("img_down", town.change < 0)
        .SetActive("wdg_equal", town.change == 0)
        .SetText("txt_level", town.level).SetText("txt_name", town.name).SetTownRank("wdg_town_rank", town.deco_level)
        .SetActive("btn_visit", town.id != GameSparksHelpers.GetPlayerID());

    public void OnVisit(SceneObject row)
    {
        if (tab.Current == TownTab) Services.visit.VISIT_TOWN5(Towns.ItemOf(row).id, map_tab.Current);
        else Services.visit.VISIT_TOWN(Likes.ItemOf(row).id);
    }
}
