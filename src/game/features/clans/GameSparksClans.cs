/// <summary>The player's clan. No clan can be joined yet, so there is no box for scrolls either.</summary>
public class GameSparksClans : GameSparksItem
{
    /// <summary>From how many of a quest's missions a slot draws; 0 is all.</summary>
    public static int mission_count;

    [Engine.Runtime] public CLAN_INFO clan_info = new();
    /// <summary>The order of the member list.</summary>
    [Engine.Runtime] public FriendSort sort = FriendSort.TIME_NEW;

    public class MEMBER
    {
        public string id = "", name = "", photo_url = "";
        public int level, town_rank, photo, help_count;
        /// <summary>When he was last active, in epoch milliseconds.</summary>
        public long time;
    }

    public class CLAN_INFO
    {
        public string name = "";
        /// <summary>The mark: style, symbol, pattern, and the position of the colour row.</summary>
        public List<int> icon = [];
        public List<MEMBER> members = [];

        public bool IsNull => name == "";

        public MEMBER? FindMember(string player_id) => members.Find(member => member.id == player_id);
        public bool IsContainMember(string id) => FindMember(id) != null;
        public void ChangeHelpCount(string id, int count) => FindMember(id)?.help_count = count;
    }

    public void MyClanMemberSort()
    {
        var members = clan_info.members;
        var ordered = sort switch
        {
            FriendSort.TIME_NEW => members.OrderByDescending(member => member.time),
            FriendSort.TIME_OLD => members.OrderBy(member => member.time),
            FriendSort.LEVEL_LOW => members.OrderBy(member => member.level),
            FriendSort.LEVEL_HIGH => members.OrderByDescending(member => member.level),
            FriendSort.GRADE_LOW => members.OrderBy(member => member.town_rank),
            FriendSort.GRADE_HIGH => members.OrderByDescending(member => member.town_rank),
            _ => null,
        };
        if (ordered == null) return;
        clan_info.members = [.. ordered.ThenByDescending(member => member.level).ThenBy(member => member.name)];
    }

    public bool IsJoinClan() => !clan_info.IsNull;
    public string GetClanTag() => "";
    public void ADD_BOX(int id, int count, Action? callback) { }

    public void ChangeMyName(string name) => clan_info.FindMember(GameSparksHelpers.GetPlayerID())?.name = name;
}
