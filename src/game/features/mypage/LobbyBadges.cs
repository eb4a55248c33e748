namespace TOWN;

/// <summary>Rankings have no mark.</summary>
[BadgeLeaf("lobby", "lobby_ranking")]
public class BadgeLobbyRanking(string name) : Badge(name);

/// <summary>The profile has no mark.</summary>
[BadgeLeaf("lobby", "lobby_profile")]
public class BadgeLobbyProfile(string name) : Badge(name);

/// <summary>The fee box is full.</summary>
[BadgeLeaf("lobby", "lobby_servicefee")]
public class BadgeLobbyServiceFee(string name) : BadgeFlag(name)
{
    protected override bool IsSet => SceneTown.owner && SceneTownServiceFee.Instance != null
        && SceneTownServiceFee.Instance.Value >= UserHelper.GetRankData(Level).bonus_limit;
}

/// <summary>Invites a visitor to sign the guest book.</summary>
[BadgeLeaf("lobby", "lobby_guestbook")]
public class BadgeLobbyGuestBook(string name) : BadgeFlag(name)
{
    protected override bool IsSet => !SceneTown.owner;
}

/// <summary>Something in the player's guest book is new to him.</summary>
[BadgeLeaf("lobby", "lobby_guestbook_new")]
public class BadgeLobbyGuestBookNew(string name) : BadgeFlag(name)
{
    protected override bool IsSet => SceneTown.owner && Services.guest_book.HasNews();
}
