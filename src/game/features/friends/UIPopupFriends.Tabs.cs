using Engine;

namespace TOWN;

public partial class UIPopupFriends
{
    [Record]
    public class FRIENDS : PANEL
    {
        /// <summary>Where the names stand: the rich friend's card tells no time, but that she isn't counted.</summary>
        public float rich_name_y = -130, user_name_y = -100;

        public override string TitleKey => "52 Friends";
        public override Side Sides => base.Sides | Side.Sort;
        protected override IEnumerable<Acquaintance> People => Acquaintance.Friends;

        public override void Enter()
        {
            NewSetting();
            Friends.FRIEND_ALL_NEW_VIEW(GameSparksFriends.Friends);
            Build();
        }

        public override void Build()
        {
            Friends.Sort();
            base.Build();
        }

        public override void Renew()
        {
            NoteNew();
            base.Renew();
            Friends.FRIEND_ALL_NEW_VIEW(GameSparksFriends.Friends);
        }

        protected override void Paint(UIWidgetHelper card, Acquaintance person)
        {
            var rich = TownRichFriend.Find(person.Id);
            PaintHelp(card, person);
            PaintGift(card, person);
            PaintPresent(card, person);
            card.SetActive("img_delete", rich == null).SetActive("img_new", new_ids.Contains(person.Id))
                .SetActive("tex_user", rich == null).SetActive("tex_rich", rich != null)
                .SetTexture("tex_rich", rich?.profile)
                .SetActive("txt_extra", rich != null).SetActive("txt_time", rich == null).SetText("txt_time", Acquaintance.Ago("92 {0} ago", person.Time));
            var plate = card.Get<Widget>("img_name_background")!.Object;
            plate.Position = plate.Position with { Y = rich == null ? user_name_y : rich_name_y };
        }
    }

    [Record]
    public class RECOMMEND : PANEL
    {
        const int FullList = 5;

        public string key = "recommend_refresh_time";
        public UIWidgetEventEnd event_end = null!;
        public SceneObject time_viewer = null!, refresh_button = null!;

        /// <summary>From then on a new list may be asked for; ticks of the server's clock.</summary>
        long refresh_time;
        long _secondsShown = -1;

        public override string TitleKey => "85 Recommended";
        public override Side Sides => Side.None;

        protected override IEnumerable<Acquaintance> People =>
            Friends.recommend_list.Where(player => !Friends.me.IsConnect(player.info.player_id))
                .Select(Acquaintance.Of);

        long TicksLeft => refresh_time - SyncTimeControl.Instance.date_time_now;

        public void RecallWait()
        {
            if (refresh_time < 1) refresh_time = Preferences.Long(key);
        }

        public override void Enter()
        {
            if (TicksLeft > 0)
            {
                Build();
                Friends.RefreshRecommended(Renew);
            }
            else Friends.LOAD_Friend_Recommend(() =>
            {
                TimeRefresh();
                Cards.SayWhyEmpty("friends.none_recommended");
                Build();
            }, failed: () =>
            {
                Cards.SayWhyEmpty(SocialService.Unreachable);
                Build();
            });
        }

        public void TimeRefresh()
        {
            var setting = TownGlobalSetting.Instance.friend;
            bool few = Friends.recommend_list.Count < FullList;
            int wait = few ? setting.min_recommend_time : setting.recommend_time;
            refresh_time = SyncTimeControl.Instance.AddSecond(wait);
            Preferences.Set(key, refresh_time);
            // The wait is stored, so the list must be too: after a crash there would be none to show meanwhile.
            Friends.RecommendSave();
        }

        public void ShowWait()
        {
            long left = TicksLeft, seconds = left / TimeSpan.TicksPerSecond;
            time_viewer.Active = left > 0;
            refresh_button.Active = left <= 0;
            if (left <= 0 || seconds == _secondsShown) return;
            _secondsShown = seconds;
            event_end.SetByEndTimeString(true, StringUtility.toTime(left), Localization.Get("904 Renews in"));
        }
    }

    /// <summary>Open requests in both directions, and refusals.</summary>
    [Record]
    public class MESSAGE : PANEL
    {
        public override string TitleKey => "784 Requests";
        public override Side Sides => Side.Code;

        protected override IEnumerable<Acquaintance> People => Friends.me.friends.Where(IsListed)
            .OrderBy(entry => GetSortValue(entry.state)).ThenByDescending(entry => entry.connect_time)
            .Select(Acquaintance.Of);

        public static bool IsListed(GameSparksFriends.FRIEND entry) => GetSortValue(entry.state) < int.MaxValue;

        public static int GetSortValue(FriendState state) => state switch
        {
            FriendState.URequest => 0,
            FriendState.URefuse => 1,
            FriendState.IRequest => 2,
            _ => int.MaxValue,
        };

        public override void Enter()
        {
            Build();
            Friends.FRIEND_ALL_NEW_VIEW(GameSparksFriends.Requests);
            GameEvent.Publish(GameEvent.BEHAVIOUR.FRIENDS_POPUP_MESSAGE);
        }

        public override void Renew()
        {
            base.Renew();
            Friends.FRIEND_ALL_NEW_VIEW(GameSparksFriends.Requests);
        }

        protected override void Paint(UIWidgetHelper card, Acquaintance person)
        {
            bool asksMe = person.State == FriendState.URequest, refused = person.State == FriendState.URefuse;
            string age = SyncTimeControl.Instance.EpochSeconds > person.Time ? OtherPlayer.Ago("88 {0} ago", person.Time)
                : Localization.Get("87 Just now");
            card.SetActive("img_accept", asksMe).SetActive("img_delete", asksMe).SetActive("img_new", person.IsNew)
                .SetActive("txt_request", person.State == FriendState.IRequest)
                .SetActive("btn_withdraw", person.State == FriendState.IRequest)
                .SetActive("txt_refusal", refused).SetActive("btn_read", refused)
                .SetActive("txt_request_time", !refused).SetText("txt_request_time", age);
        }
    }

    /// <summary>Friends and clan mates who have a box to fill.</summary>
    [Record]
    public class HELP : PANEL
    {
        public override string TitleKey => "771 Help wanted";

        protected override IEnumerable<Acquaintance> People => Acquaintance.Friends.Concat(Acquaintance.ClanMates)
            .DistinctBy(person => person.Id).Where(person => Services.helps.IS_NEED_HELP(person.Id));

        public void NoteLoaded(bool loaded) => Cards.SayWhyEmpty(loaded ? "friends.no_help" : SocialService.Unreachable);

        protected override void Paint(UIWidgetHelper card, Acquaintance person)
        {
            PaintHelp(card, person);
            PaintGift(card, person);
            PaintPresent(card, person);
            card.SetActive("img_delete", person.State == FriendState.Friend && !TownRichFriend.Exists(person.Id));
        }
    }

    /// <summary>A helper's card shows the kinds of his help, and on its back when he gave each.</summary>
    [Record]
    public class HELPER : PANEL
    {
        static readonly (int Id, string Name)[] Kinds =
            [((int)KZMType.Heart, "heart"), (BuildingIds.Airport, "airport"), (BuildingIds.Cruise, "cruise"), (BuildingIds.Heliport, "heliport")];

        static readonly Color Absent = new(.75f, .75f, .75f, .25f);

        /// <summary>The players whose cards show their backs.</summary>
        readonly HashSet<string> turned = [];

        public override string TitleKey => "86 Helpers";

        protected override IEnumerable<Acquaintance> People =>
            Acquaintance.Helpers(Services.helper.helped_users.OrderByDescending(helper => helper.time));

        public override void Enter()
        {
            turned.Clear();
            NewSetting();
            Build();
            Services.helper.HELPER_ALL_NEW_VIEW();
        }

        public override void Renew()
        {
            NoteNew();
            base.Renew();
            Services.helper.HELPER_ALL_NEW_VIEW();
        }

        public void Turn(SceneObject card)
        {
            if (!turned.Remove(card.Name)) turned.Add(card.Name);
            ShowSide(card.GetWidgetHelper(), turned.Contains(card.Name));
        }

        static void ShowSide(UIWidgetHelper card, bool back) =>
            card.SetActive("img_go_back", !back).SetActive("img_go_front", back).SetActive("img_back_info", back);

        protected override void Paint(UIWidgetHelper card, Acquaintance person)
        {
            PaintHelp(card, person);
            PaintGift(card, person);
            PaintPresent(card, person);
            ShowSide(card.SetActive("img_new", new_ids.Contains(person.Id)), turned.Contains(person.Id));
            var helper = Services.helper.helped_users.Find(helper => helper.id == person.Id);
            foreach (var (id, name) in Kinds)
            {
                var given = helper?.Find(id);
                card.SetActive($"wdg_{name}", given != null).SetImageGray($"wdg_{name}_new", given == null)
                    .SetImageColor($"wdg_{name}_new", given == null ? Absent : Color.White);
                if (given != null)
                    card.SetText($"txt_helper_{name}_time",
                        Acquaintance.Ago("1526 {0} ago", given.time / TimeSpan.MillisecondsPerSecond));
            }
        }
    }

    [Record]
    public class VISITOR : PANEL
    {
        readonly NextLook others = new();

        public override string TitleKey => "773 Visitors";

        protected override IEnumerable<Acquaintance> People =>
            from visitor in Services.visitor.data.visitors
            orderby visitor.time descending
            select new Acquaintance(visitor.info, visitor.clan_icons) { IsNew = visitor.isNew, Time = visitor.time };

        public override void Enter()
        {
            NewSetting();
            Build();
            // The list may be older than the latest visitor. All are seen only when it has come.
            others.Hurry();
        }

        /// <summary>The next one may come while the player reads.</summary>
        public void Look()
        {
            if (others.TakeTurn()) Services.visitor.Reload(@lock: false);
        }

        public override void Renew()
        {
            NoteNew();
            base.Renew();
            Services.visitor.VISITOR_ALL_NEW_VIEW();
        }

        protected override void Paint(UIWidgetHelper card, Acquaintance person) =>
            card.SetActive("img_new", new_ids.Contains(person.Id)).SetText("txt_time", OtherPlayer.Ago("94 Visited {0} ago", person.Time));
    }

    [Record]
    public class FOLLOW : PANEL
    {
        public Label size = null!;

        public override string TitleKey => "774 Following";
        public override Side Sides => Side.None;

        protected override IEnumerable<Acquaintance> People =>
            Services.follow.follows.Select(follow => new Acquaintance(follow.info, follow.clan_icons)).Reverse();

        public override void Enter()
        {
            base.Enter();
            // Whom the player has only just begun to follow is told first, or he would be missing.
            GameSparksVisit.RunTownChangeEvent();
            Services.follow.LOAD_FOLLOW(() =>
            {
                if (main.Active) Renew();
            });
        }

        public override void Build()
        {
            base.Build();
            SizeSetting();
        }

        public override void Renew()
        {
            base.Renew();
            SizeSetting();
        }

        public void SizeSetting() => size.Text = $"({Services.follow.follows.Count}/{GameSparksFollow.Most})";
    }

    [Record]
    public class CLAN : PANEL
    {
        public override string TitleKey => "938 Clan";
        public override Side Sides => Side.Presents | Side.Sort;
        protected override IEnumerable<Acquaintance> People => Acquaintance.ClanMates;
        protected override string LevelLabel => "txt_level";
        protected override string SendButton => "img_send_friendship";

        public override void Build()
        {
            Services.clans.MyClanMemberSort();
            base.Build();
        }

        protected override void Paint(UIWidgetHelper card, Acquaintance person)
        {
            PaintHelp(card, person);
            PaintPresent(card, person);
            card.SetText("txt_time", Acquaintance.Ago("92 {0} ago", person.Time));
        }
    }
}
