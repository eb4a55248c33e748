using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The clan house. It bears the clan's mark and tells of news.</summary>
public class BuildingWorkClan : BuildingWorkFeature
{
    public SceneObject crest = null!;

    NPCWidget? _mark;

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksClans Clans => Services.clans;

    public override SceneObject? OpenPopup() => HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_club");

    protected override void Start()
    {
        GameEvent.onPostLoadComplete.Subscribe(_ => CheckBadge()).AddTo(this);
        GameEvent.Receive(CLAN_JOIN, CLAN_UPDATE, CLAN_KICK_OFF, CLAN_LEAVE, REFRESH_CLUB_LEAGUE).Where(_ => SceneTown.owner)
            .Subscribe(_ => ShowMark()).AddTo(this);
        GameEvent.Receive(CLUB_MARK_OBTAIN_NOTICE, CLAN_MESSAGE_UPDATE, CLAN_JOIN, CLAN_UPDATE, CLAN_KICK_OFF, CLAN_LEAVE)
            .Subscribe(_ => CheckBadge()).AddTo(this);
    }

    public override void Load()
    {
        ShowMark();
        base.Load();
    }

    protected override void OnDestroy() => HideMark();

    public void ShowMark()
    {
        HideMark();
        if (!Clans.IsJoinClan()) return;
        _mark = SceneTownWidget.Instance.Add("clan_mark")!;
        _mark.target = Object;
        _mark.pivot = crest;
        _mark.Object.GetWidgetHelper().SetClanMark("wdg_clan_mark", Clans.clan_info.icon);
    }

    void HideMark()
    {
        if (SceneTownWidget.Instance != null) SceneTownWidget.Instance.Dispose(ref _mark);
    }

    /// <summary>News of the clan go before a new style of its mark.</summary>
    public void CheckBadge()
    {
        SceneTownWidget.Instance.Remove(Object);
        if (!SceneTown.owner || HasCompletedWork()) return;
        var news = Clans.message_management;
        bool mayChangeMark = Clans.IsJoinClan() && Clans.ClanEditable(Clans.clan_info.MyGrade());
        string? badge = news.IsNew ? "clan_news"
            : mayChangeMark && Services.clans_league.news.IsClubMarkStyleNew ? "clan_new_mark" : null;
        if (badge != null)
            SceneTownWidget.Instance.Add(badge, Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }
}

/// <summary>A clan's mark on a building: it has its size in the world, and not on the screen.</summary>
public class UIBuildingClanMark : NPCWidget
{
    /// <summary>Units of the world for one of its own.</summary>
    public float size = .01f;

    public override void Follow()
    {
        base.Follow();
        Object.Scale = new(size);
    }
}
