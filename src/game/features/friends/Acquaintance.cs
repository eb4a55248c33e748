using USER;

/// <summary>Another player as a card shows him, whichever service knows of him.</summary>
public sealed record Acquaintance(Info Info, IReadOnlyList<int>? ClanIcons)
{
    const long AMonth = 31 * TimeSpan.SecondsPerDay;

    public string Id => Info.player_id;
    public FriendState State { get; init; } = FriendState.None;
    public bool IsNew { get; init; }
    /// <summary>The moment that his card tells of, in epoch seconds.</summary>
    public long Time { get; init; }

    static GameSparksContents Services => GameSparksContents.Instance;

    public static bool IsFriend(string id) => Services.friends.me.GetFriendState(id) == FriendState.Friend;
    public static bool IsClanMate(string id) => Services.clans.IsJoinClan() && Services.clans.clan_info.IsContainMember(id);
    /// <summary>Only such players help one another.</summary>
    public static bool IsClose(string id) => IsFriend(id) || IsClanMate(id);

    public static IEnumerable<Acquaintance> Friends => Services.friends.me.friends.Where(entry => entry.state == FriendState.Friend).Select(Of);

    /// <summary>The other members of the player's clan.</summary>
    public static IEnumerable<Acquaintance> ClanMates => Services.clans.clan_info.members
        .Where(member => Services.clans.IsJoinClan() && member.id != GameSparksHelpers.GetPlayerID()).Select(Of);

    public static Acquaintance Of(GameSparksFriends.FRIEND entry) => new(entry.info, entry.clan_icons)
    {
        State = entry.state,
        IsNew = entry.isNew,
        Time = (entry.state == FriendState.Friend ? entry.last_time : entry.connect_time)
            / TimeSpan.MillisecondsPerSecond,
    };

    static Acquaintance Of(GameSparksClans.MEMBER member) =>
        new(member.Profile, Services.clans.clan_info.icon) { Time = member.time / TimeSpan.MillisecondsPerSecond };

    /// <summary>From the friend list, else from the clan; null when neither has him.</summary>
    public static Acquaintance? Find(string id) =>
        Services.friends.me.Find(id) is { } entry ? Of(entry) : ClanMates.FirstOrDefault(mate => mate.Id == id);

    /// <summary>Those of the helpers who are still known, each with the time of his latest help.</summary>
    public static IEnumerable<Acquaintance> Helpers(IEnumerable<GameSparksHelper.HELPER> helpers) =>
        from helper in helpers
        let known = Find(helper.id)
        where known != null
        select known with { IsNew = helper.isNew, Time = helper.time };

    /// <summary>"3 h ago" in the words of a text, or that it is over a month.</summary>
    public static string Ago(string key, long epochSeconds) => SyncTimeControl.Instance.EpochSeconds - epochSeconds < AMonth
        ? OtherPlayer.Ago(key, epochSeconds)
        : Localization.Get("90 Over a month ago");
}
