using Engine;

namespace TOWN;

// What opens over the lists: the choice of an order, the search, and the two sheets of an invitation.
public partial class UIPopupFriends
{
    static string Typed(InputField input) => input.Text.Trim().ToUpperInvariant();

    internal static UIWidgetHelper PaintSort(UIWidgetHelper button, FriendSort sort) => button
        .SetText("txt_sort", GameSparksFriends.GetSortText(sort))
        .SetAtlasImage("img_sort", Path.GetFileName(GameSparksFriends.GetSortResource(sort)));

    [Record]
    public class SORT_POPUP
    {
        public SceneObject main = null!;
        public UIRepeater root = null!;

        /// <summary>Clan mates leave no gifts, so their list has fewer orders.</summary>
        public void Open(bool _isFriend, FriendSort chosen)
        {
            main.Active = true;
            var offered = Enum.GetValues<FriendSort>()
                .Where(sort => sort != FriendSort.NONE && (_isFriend || sort < FriendSort.GIFT_ABLE));
            root.Show(offered, (row, sort) =>
                PaintSort(row, sort).SetActive("img_check", sort == chosen).Object.Name = $"{(int)sort}");
        }

        public void Close() => main.Active = false;
    }

    FriendSort ChosenSort => current == clan ? Services.clans.sort : Friends.sort;

    void RefreshSortButton() => PaintSort(etc.sort.GetWidgetHelper(), ChosenSort);

    public void OnSortOpen()
    {
        if (current == friend || current == clan) sort_popup.Open(current == friend, ChosenSort);
    }

    public void OnSortClose() => sort_popup.Close();

    public void OnSortChange(SceneObject row)
    {
        var sort = (FriendSort)StringUtility.GetID(row.Name);
        if (sort == ChosenSort) return;
        if (current == clan) Services.clans.sort = sort;
        else Friends.sort = sort;
        RefreshSortButton();
        current?.Build();
        sort_popup.Close();
    }

    [Record]
    public class SEARCH
    {
        static readonly Dictionary<int, string> Reasons = new()
        {
            [SearchRefusal.IsFriend] = "360 Already your friend.",
            [SearchRefusal.Myself] = "247 This is your own code.",
            [SearchRefusal.Nobody] = "246 No player found.",
            [SearchRefusal.AskedAlready] = "362 Request already sent.",
            [SearchRefusal.HeAsked] = "361 This player already asked you.",
        };

        public SceneObject main = null!, start_desc = null!, item = null!;
        public Label desc = null!;
        public InputField input_field = null!;

        public void Open()
        {
            start_desc.Active = true;
            desc.Object.Active = item.Active = false;
            input_field.Text = "";
            main.Active = true;
            input_field.Focus();
        }

        public void Close()
        {
            Friends.ForgetSearch();
            main.Active = false;
        }

        public void Build()
        {
            start_desc.Active = false;
            desc.Object.Active = Friends.search_state != SearchRefusal.None;
            DescSetting(Friends.search_state);
            FriendSetting();
        }

        public void DescSetting(int state)
        {
            if (Reasons.TryGetValue(state, out string? reason)) desc.Text = Localization.Get(reason);
        }

        public void FriendSetting()
        {
            var found = Friends.search_state == SearchRefusal.None ? Friends.search_friend : null;
            item.Active = found != null;
            if (found != null) PaintPlayer(item.GetWidgetHelper(), new(found.info, ClanIcons: null));
        }
    }

    public void OnSearchOpen()
    {
        if (search.main.Active) search.Close();
        else search.Open();
    }

    public void OnSearch()
    {
        string code = Typed(search.input_field);
        search.input_field.Text = "";
        if (code == "")
        {
            // The first half of a double click has taken the code.
            if (!Pointer.IsDoubleClick) Say("856 Write something first.");
            return;
        }
        if (code != OwnCode)
        {
            Friends.LOAD_Friend_Search(code, search.Build);
            search.FriendSetting();     // whoever was found before has gone, whatever the answer
            return;
        }
        Friends.search_state = SearchRefusal.Myself;
        search.Build();
    }

    public void OnSearchFriendRequest()
    {
        if (Friends.search_friend is not { } found) return;
        Friends.FRIEND_REQUEST(found.info.player_id, () =>
        {
            Say("291 Request sent.");
            if (current == message) message.Build();
            if (current == recommend) recommend.DeleteItem(found.info.player_id);
            RefreshMarks();
            search.Close();
        });
    }

    [Record]
    public class INVITE
    {
        /// <summary>The sheet with the player's own code, and the one for typing another's.</summary>
        public SceneObject main = null!, input = null!;
        public Label invite_code = null!;
        public InputField input_field = null!;

        public void OpenMain()
        {
            invite_code.Text = OwnCode.ToLowerInvariant();
            main.Active = true;
        }

        public void OpenInput()
        {
            input.Active = true;
            input_field.Text = "";
            input_field.Focus();
        }

        /// <summary>Closes the foremost sheet; false when none is open.</summary>
        public bool Close()
        {
            var sheet = input.Active ? input : main;
            if (!sheet.Active) return false;
            sheet.Active = false;
            return true;
        }

        public void ForceClose() => main.Active = input.Active = false;
    }

    public void OnInviteMainOpen() => invite.OpenMain();
    public void OnInviteInputOpen() => invite.OpenInput();
    public void OnInviteClose() => invite.Close();

    public void OnInviteSend()
    {
        string code = Typed(invite.input_field);
        if (code == "" || code == OwnCode)
        {
            Say(code == "" ? "856 Write something first." : "247 This is your own code.");
            return;
        }
        Friends.FRIEND_INVITE(code, () =>
        {
            if (current == friend) friend.Enter();
            RefreshMarks();
        });
        invite.Close();
    }
}
