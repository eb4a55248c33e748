using Engine;
using R3;
using static GameSparksClans;

namespace TOWN;

/// <summary>What each member has done for the clan's quests, and a member's deeds one by one.</summary>
public class UIPopupClans_Quest_Log : UIPopupClans_Quest.PANEL
{
    public ReuseGrid stat = null!, detail = null!;
    public SceneObject sort_view = null!, sort_popup = null!, back = null!;
    /// <summary>The grounds of a deed that helps the clan, and of one that does not.</summary>
    public Color[] colors = [];

    public enum SORT { TIME, TASK_COMPLETE, REGIST_SCROLL, TASK_GIVE_UP, REMOVE_SCROLL }

    /// <summary>How a choice reads and looks, and the deed that it stands for.</summary>
    sealed record Choice(SORT Sort, string Key, string Icon, LOG_STATE? State);

    static readonly Choice[] Choices =
    [
        new(SORT.TIME, "1222 Newest", "clock", null),
        new(SORT.TASK_COMPLETE, "1129 Done", "icon_club_mission_infor1", LOG_STATE.finish),
        new(SORT.REGIST_SCROLL, "1108 Scrolls added", "icon_club_mission_infor4", LOG_STATE.add),
        new(SORT.TASK_GIVE_UP, "1130 Given up", "icon_club_mission_infor2", LOG_STATE.cancel),
        new(SORT.REMOVE_SCROLL, "1131 Remove scroll", "icon_club_mission_infor3", LOG_STATE.remove),
    ];

    SORT stats_sort = SORT.TASK_COMPLETE, detail_sort = SORT.TIME;
    LOG? _member;

    static string Me => GameSparksHelpers.GetPlayerID();

    TypedList<LOG> Members => field ??= new(stat, PaintMember)
    {
        Order = all => ChoiceOf(stats_sort).State is { } state ? all.OrderByDescending(member => member.CountOf(state)) : all,
    };

    TypedList<LOG.DETAIL> Deeds => field ??= new(detail, PaintDeed) { Order = all => all.OrderByDescending(deed => deed.time) };

    bool IsDetail => _member != null;

    static Choice ChoiceOf(SORT sort) => Choices[(int)sort];

    // Whoever has just joined is listed before the game has heard of him.
    protected override void Awake() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLAN_UPDATE).Where(_ => IsOpen && !IsDetail).Subscribe(_ => Members.Refresh()).AddTo(this);

    public override void Open()
    {
        stats_sort = SORT.TASK_COMPLETE;
        detail_sort = SORT.TIME;
        _member = null;
        base.Open();
        sort_popup.Active = false;
        ShowLists(members: false, deeds: false);
        ShowSort();
        Members.Show([]);
        Clans.LOAD_LOG(() =>
        {
            if (IsOpen && !IsDetail) ShowMembers();
        });
    }

    void ShowLists(bool members, bool deeds)
    {
        var widgets = Object.GetWidgetHelper().SetActive("wdg_stats", members).SetActive("wdg_deeds", deeds).SetActive("btn_back", deeds);
        if (!deeds) widgets.SetText("txt_title", Localization.Get("1138 Task log"));
    }

    void ShowMembers()
    {
        ShowLists(members: true, deeds: false);
        // Without a clan there are only the player's own deeds.
        Members.Update(Clans.log.Where(member => Clans.IsJoinClan() || member.token == Me));
    }

    void PaintMember(UIWidgetHelper row, LOG member)
    {
        var known = Clans.clan_info.FindMember(member.token);
        row.SetPlayer("wdg_player", member.token == Me
            ? new(UserHelper.GetName(), UserHelper.GetRank(), USER.User.me.info.photo, USER.User.me.info.photo_url, UserHelper.GetTownRank())
            : new(known?.name ?? Localization.Get("quest.left_clan"), known?.level ?? 0, known?.photo ?? 0, known?.photo_url ?? "", known?.town_rank ?? 0));
        foreach (var state in Enum.GetValues<LOG_STATE>()) row.SetText("txt_count_", (int)state, member.CountOf(state));
    }

    public void OnSelectUser(SceneObject row)
    {
        var member = Members.ItemOf(row);
        if (SyncTimeControl.Instance.epoch_now < member.time) ShowDeeds(member);
        else Clans.LOAD_LOG_DETAIL(member.token, () => ShowDeeds(member));
    }

    void ShowDeeds(LOG member)
    {
        _member = member;
        string name = member.token == Me ? UserHelper.GetName() : Clans.clan_info.FindMember(member.token)?.name ?? "";
        if (name != "") Object.GetWidgetHelper().SetText("txt_title", name);
        ShowSort();
        ShowLists(members: false, deeds: true);
        ListDeeds();
    }

    void ListDeeds() => Deeds.Show(_member!.details.Where(deed => ChoiceOf(detail_sort).State is not { } state || deed.state == state));

    void PaintDeed(UIWidgetHelper row, LOG.DETAIL deed)
    {
        var kind = Array.Find(Choices, choice => choice.State == deed.state)!;
        if (deed.state is LOG_STATE.add or LOG_STATE.remove)
        {
            int score = GameDatabase.Instance.club_scrolls.Find(scroll => scroll.id == deed.id)?.score ?? 0;
            row.SetAtlasImage("img_icon", ScrollIcon(deed.id, open: false)).SetActive("img_coin", true)
                .SetText("txt_count", Figures.Number(score)).SetText("txt_desc", Clans.GetScrollName(deed.id));
        }
        else
        {
            var subject = GameDatabaseSearch.Mission(deed.id)?.subjects[0];
            row.SetAtlasImage("img_icon", subject?.icon).SetActive("img_coin", false)
                .SetText("txt_count", Figures.Count(subject?.count ?? 0)).SetText("txt_desc", subject?.title);
        }
        row.SetImageColor("img_background", colors[deed.state is LOG_STATE.add or LOG_STATE.finish ? 0 : 1]);
        long ago = (SyncTimeControl.Instance.epoch_now - deed.time) / 1000;
        row.SetAtlasImage("img_state", kind.Icon).SetText("txt_state", Localization.Get(kind.Key))
            .SetText("txt_time", Localization.Format("544 {0} ago", StringUtility.toTimeSimpleUtc(Math.Max(0, ago))));
    }

    public void OnBack()
    {
        _member = null;
        ShowSort();
        ShowMembers();
    }

    public void OnClose() => Close();

    public override bool Esc()
    {
        if (sort_popup.Active) OnSortClose();
        else if (IsDetail) OnBack();
        else return true;
        return false;
    }

    SORT Sort => IsDetail ? detail_sort : stats_sort;

    void ShowSort()
    {
        var choice = ChoiceOf(Sort);
        sort_view.GetWidgetHelper().SetAtlasImage("img_sort", choice.Icon).SetText("txt_desc", Localization.Get(choice.Key));
    }

    /// <summary>Members have no time to be sorted by.</summary>
    public void OnSortOpen()
    {
        sort_popup.Active = true;
        sort_popup.GetBelow<UIRepeater>(inactive: true)!.Show(Choices.Skip(IsDetail ? 0 : 1), (cell, choice) =>
        {
            cell.Object.Name = $"sort_{(int)choice.Sort}";
            cell.SetAtlasImage("img_sort", choice.Icon).SetText("txt_desc", Localization.Get(choice.Key))
                .SetImageVisible("img_check", choice.Sort == Sort);
        });
    }

    public void OnSortClose() => sort_popup.Active = false;

    public void OnSelectSort(SceneObject cell)
    {
        var chosen = (SORT)StringUtility.GetIndex(cell.Name);
        OnSortClose();
        if (chosen == Sort) return;
        if (IsDetail) detail_sort = chosen;
        else stats_sort = chosen;
        ShowSort();
        if (IsDetail) ListDeeds();
        else Members.Refresh();
    }
}
