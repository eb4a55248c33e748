using Engine;
using USER;
using static GameSparksClans;

namespace TOWN;

/// <summary>Brings players into the clan: friends from a list, and anybody by his friend code.</summary>
public class UIPopupClans_Invite : Component
{
    public SceneObject main = null!, sort_button = null!;
    public Label club_id = null!;
    public ReuseGrid grid = null!;
    public UIPopupFriends.SORT_POPUP sort_popup = new();
    public SEARCH search = new();

    [Runtime] public FriendSort sort = FriendSort.TIME_NEW;

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksClans Clans => Services.clans;

    TypedList<GameSparksFriends.FRIEND> Cards => field ??= new(grid, (card, friend) =>
    {
        var person = Acquaintance.Of(friend);
        Paint(card, person, Clans.GetFriendInviteType(person.Id));
        card.SetText("txt_time", Acquaintance.Ago("92 {0} ago", person.Time));
    })
    { Order = Ordered };

    [Record]
    public class SEARCH
    {
        /// <summary>What the player reads, by the outcome of the search.</summary>
        static readonly Dictionary<int, string> Outcomes = new()
        {
            [1] = "246 No player found.",
            [2] = "862 This does not work right now.",
            [4] = "247 This is your own code.",
        };

        public SceneObject main = null!, start_desc = null!, item = null!;
        public Label desc = null!;
        public InputField input = null!;

        public void Open()
        {
            main.Active = start_desc.Active = true;
            desc.Object.Active = item.Active = false;
            input.Text = "";
            input.Focus();
        }

        public void Refresh(int code)
        {
            const int Found = 0, IsFriend = 3;
            var found = Clans.search.info;
            bool shown = code is Found or IsFriend && found != null;
            start_desc.Active = false;
            item.Active = shown;
            desc.Object.Active = !shown;
            if (shown) Paint(item.GetWidgetHelper(), new(found!, ClanIcons: null), Clans.search.type);
            else if (Outcomes.TryGetValue(code, out string? sentence)) desc.Text = Localization.Get(sentence);
        }
    }

    static void Paint(UIWidgetHelper card, Acquaintance person, INVITE_TYPE state)
    {
        UIPopupFriends.PaintPlayer(card, person);
        card.SetActive("btn_invite", state != INVITE_TYPE.FAIL).SetImageGray("btn_invite", state != INVITE_TYPE.ABLE);
    }

    public void Open()
    {
        main.Active = true;
        search.main.Active = sort_popup.main.Active = false;
        club_id.Text = Clans.clan_info.tag.ToLowerInvariant();
        UIPopupFriends.PaintSort(sort_button.GetWidgetHelper(), sort);
        Cards.Await();
        Clans.LOAD_FRIEND_CLAN(Build, () =>
        {
            Cards.SayWhyEmpty(SocialService.Unreachable);
            Cards.Show([]);
        });
    }

    void Build()
    {
        Cards.SayWhyEmpty("clans.nobody_to_invite");
        Cards.Show(Services.friends.me.friends.Where(friend => friend.state == FriendState.Friend && friend.isOnline
            && friend.info.rank >= TownGlobalSetting.Instance.clan.min_level_limit));
    }

    IEnumerable<GameSparksFriends.FRIEND> Ordered(IEnumerable<GameSparksFriends.FRIEND> friends) => friends
        .OrderBy(friend => !TownRichFriend.Exists(friend.info.player_id))
        .ThenBy(friend => GameSparksFriends.SortKey(sort, friend.last_time, friend.info.rank, friend.info.town_rank))
        .ThenByDescending(friend => friend.info.rank).ThenBy(friend => friend.info.name);

    /// <summary>The back key; false when nothing of this was open.</summary>
    public bool ESC()
    {
        if (!main.Active) return false;
        var open = Array.Find([search.main, sort_popup.main, main], window => window.Active)!;
        open.Active = false;
        return true;
    }

    public void UpdateProfile()
    {
        if (!main.Active) return;
        Cards.Refresh();
        if (search.item.Active) search.Refresh(0);
    }

    public void OnClose() => main.Active = false;
    public void OnCopyClanId() => UIPopupMyPage.Copy(club_id.Text, "968 Clan tag copied.");
    public void OnSortPopupOpen() => sort_popup.Open(false, sort);
    public void OnSortPopupClose() => sort_popup.Close();

    public void OnSortChange(SceneObject row)
    {
        sort = (FriendSort)StringUtility.GetID(row.Name);
        UIPopupFriends.PaintSort(sort_button.GetWidgetHelper(), sort);
        sort_popup.Close();
        Build();
    }

    /// <summary>Tells why somebody cannot be invited.</summary>
    static bool CanInvite(Info player, INVITE_TYPE state)
    {
        string? reason = state switch
        {
            _ when player.rank < TownGlobalSetting.Instance.clan.min_level_limit => "964 Level too low.",
            INVITE_TYPE.HAS_CLAN => "965 Has a clan already.",
            INVITE_TYPE.ALREADY_INVITE => "966 Already invited.",
            _ => null,
        };
        if (reason != null) SocialService.Say(reason);
        return reason == null && state != INVITE_TYPE.FAIL;
    }

    public void OnInvite(SceneObject card)
    {
        var friend = Cards.ItemOf(card).info;
        if (Clans.MayInvite && CanInvite(friend, Clans.GetFriendInviteType(friend.player_id)))
            Clans.ClanInvite(friend.player_id, Cards.Refresh);
    }

    public void OnSearchPopupOpen() => search.Open();
    public void OnSearchPopupClose() => search.main.Active = false;

    public void OnSearch()
    {
        string code = search.input.Text.Trim().ToUpperInvariant();
        search.input.Text = "";
        const int Myself = 4;
        if (code == "")
        {
            // The first half of a double click has taken the code.
            if (!Pointer.IsDoubleClick) SocialService.Say("856 Write something first.");
        }
        else if (code == Services.auth.private_tag) search.Refresh(Myself);
        else if (!Clans.MayInvite) SocialService.Say("1351 You may not do that.");
        else Clans.LOAD_CLAN_INVITE_USER(code, search.Refresh);
    }

    public void OnInviteForSearch()
    {
        if (Clans.MayInvite && Clans.search.info is { } found && CanInvite(found, Clans.search.type))
            Clans.ClanInviteForSearch(() =>
            {
                search.Refresh(0);
                Cards.Refresh();
            });
    }
}
