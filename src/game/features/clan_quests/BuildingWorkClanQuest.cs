using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The clan's board of tasks. It tells of rewards and new scrolls.</summary>
public class BuildingWorkClanQuest : BuildingWorkFeature
{
    int CLAN_MISSION_NEW_SCROLL_OBTAIN;

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksClans Clans => Services.clans;

    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_club_mission");

    protected override void Start()
    {
        GameEvent.onPostLoadComplete.Subscribe(_ => CheckBadge()).AddTo(this);
        GameEvent.Receive(CLUB_PURPOSE_REWARD_NOTICE, CLUB_PURPOSE_REWARD_REMOVE, REFRESH_CLUB_LEAGUE,
            UPDATE_CLUB_LEAGUE_MODEL, GET_CLUB_LEAGUE_REWARD, CLAN_LEAVE, CLAN_KICK_OFF).Subscribe(_ => CheckBadge()).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        CLAN_MISSION_NEW_SCROLL_OBTAIN =
            TownState.Instance.GetHandle(TownStateID.CLAN_MISSION_NEW_SCROLL_OBTAIN);
        GameEvent.Receive(CLUB_STORAGE_NEW_ITEM, SCROLL_OBTAIN).Where(_ => SceneTown.owner).Subscribe(_ => ChangeState()).AddTo(this);
        ChangeState();
    }

    public void ChangeState()
    {
        TownState.Instance.SetValue(CLAN_MISSION_NEW_SCROLL_OBTAIN, Clans.box_storage.NewCount > 0);
        CheckBadge();
    }

    /// <summary>A reward goes before new scrolls.</summary>
    public void CheckBadge()
    {
        SceneTownWidget.Instance.Remove(Object);
        if (!SceneTown.owner || HasCompletedWork()) return;
        bool hasReward = Clans.IsJoinClan() && (Clans.purpose?.reward != null || Services.clans_league.reward != null);
        string? badge = hasReward ? "clan_reward" : Clans.box_storage.NewCount > 0 ? "clan_new_scroll" : null;
        if (badge != null)
            SceneTownWidget.Instance.Add(badge, Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }
}
