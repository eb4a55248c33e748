using Engine;
using R3;
using TOWN;
using static GameEvent.BEHAVIOUR;

/// <summary>Invites the owner of a visited town into the player's clan.</summary>
public class UIWidgetClanInvite : Component
{
    const int Possible = 1, Invited = 2;

    public SceneObject main = null!, on = null!, off = null!;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    protected override void Start()
    {
        GameEvent.onPostLoadComplete.Select(_ => 0).Merge(GameEvent.onProfileManagerUpdate.Select(_ => 0))
            .Merge(GameEvent.Receive(CLAN_UPDATE, CLAN_KICK_OFF, CLAN_LEAVE, CLAN_JOIN).Select(_ => 0)).Subscribe(_ => Setting()).AddTo(this);
        Setting();
    }

    /// <summary>The owner or the player cannot be in a clan, or the owner has one already.</summary>
    public bool IsPrivate()
    {
        int least = TownGlobalSetting.Instance.clan.min_level_limit;
        return GameSparksVisit.invitation_code == 0 || TownRichFriend.Exists(GameSparksVisit.data.id)
            || GameSparksVisit.data.rank < least || UserHelper.GetRank() < least;
    }

    public void Setting()
    {
        main.Active = GameSparksVisit.IsVisit() && !IsPrivate() && Clans.MayInvite;
        on.Active = GameSparksVisit.invitation_code == Possible;
        off.Active = GameSparksVisit.invitation_code == Invited;
    }

    public void OnSendInvite()
    {
        if (IsPrivate()) return;
        if (GameSparksVisit.invitation_code == Invited) SocialService.Say("966 Already invited.");
        else if (Clans.MayInvite) Clans.ClanInvite(GameSparksVisit.data.id, state =>
        {
            GameSparksVisit.invitation_code = state == GameSparksClans.INVITE_TYPE.ALREADY_INVITE ? Invited : 0;
            Setting();
        });
    }
}

/// <summary>The way to the clans for a player who has grown past their house.</summary>
public class UIWidgetClan : UIWidgetAbleBase
{
    const int Level = 90;

    protected override void Awake() => open_level = Level;
}
