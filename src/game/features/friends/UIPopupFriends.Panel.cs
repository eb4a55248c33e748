using Engine;

namespace TOWN;

public partial class UIPopupFriends
{
    /// <summary>
    /// One tab: a list of cards, each named after the id of its player. A tab says who is on it and what else a card
    /// shows.
    /// </summary>
    [Record]
    public abstract class PANEL
    {
        public SceneObject main = null!;
        public ReuseGrid grid = null!;

        public abstract string TitleKey { get; }
        public virtual Side Sides => Side.Code | Side.Presents;

        protected abstract IEnumerable<Acquaintance> People { get; }
        protected virtual string LevelLabel => "txt_lv";
        protected virtual string SendButton => "img_send_friendship2";

        /// <summary>Who was new when the tab was entered, or has come since: the services forget that a moment later.</summary>
        protected readonly HashSet<string> new_ids = [];

        protected TypedList<Acquaintance> Cards => field ??= new(grid, Fill);

        public void Open() => main.Active = true;
        public void Close() => main.Active = false;

        protected void NewSetting()
        {
            new_ids.Clear();
            NoteNew();
        }

        protected void NoteNew() => new_ids.UnionWith(People.Where(person => person.IsNew).Select(person => person.Id));

        /// <summary>The tab has been chosen.</summary>
        public virtual void Enter() => Build();

        public virtual void Build() => Cards.Show(People);

        /// <summary>Its people have changed.</summary>
        public virtual void Renew() => Cards.Update(People);

        /// <summary>Paints the cards that are in sight again.</summary>
        public void RefreshAll() => Cards.Refresh();

        /// <summary>Somebody has another name or picture, or a box to fill.</summary>
        public void UpdateProfile() => Cards.Update(People);

        /// <summary>By id, since the card may show another player by the time an answer comes.</summary>
        public void DeleteItem(string id) => Cards.Update(Cards.Items.Where(person => person.Id != id));

        protected virtual void Paint(UIWidgetHelper card, Acquaintance person) { }

        void Fill(UIWidgetHelper card, Acquaintance person)
        {
            PaintPlayer(card, person, LevelLabel);
            Paint(card, person);
        }

        /// <summary>The call for help takes the place of the town's emblem.</summary>
        protected static void PaintHelp(UIWidgetHelper card, Acquaintance person)
        {
            bool wanted = Services.helps.IS_NEED_HELP(person.Id);
            card.SetActive("img_help", wanted);
            if (wanted) card.SetActive("img_town_rank_back", false);
        }

        /// <summary>Today's gift in his town, which only a friend may take.</summary>
        protected static void PaintGift(UIWidgetHelper card, Acquaintance person) =>
            card.SetActive("img_take", person.State == FriendState.Friend && !Services.take.take.HasID(person.Id));

        protected void PaintPresent(UIWidgetHelper card, Acquaintance person)
        {
            var presents = Services.friend_presents;
            bool possible = !TownRichFriend.Exists(person.Id), sent = presents.ContainsSendlist(person.Id);
            bool noneLeft = presents.GetSendableCount() < 1;
            card.SetActive(SendButton, possible && !sent).SetActive("img_receive_friendship", possible && sent)
                .SetImageGray(SendButton, noneLeft).SetImageGray("img_present", noneLeft);
        }
    }

    /// <summary>What every card shows.</summary>
    internal static void PaintPlayer(UIWidgetHelper card, Acquaintance person, string levelLabel = "txt_lv")
    {
        var rank = GameDatabase.Instance.map_deco_scores[Maps.Sunmere].Find(row => row.rank == person.Info.town_rank);
        card.Object.Name = person.Id;
        card.SetText("txt_name", OtherPlayer.NameOf(person.Info.name)).SetText(levelLabel, person.Info.rank)
            .SetPhoto("tex_user", person.Info).SetClanMark("wdg_clan_icons", person.ClanIcons)
            .SetActive("img_town_rank_back", rank != null);
        if (rank != null)
            card.SetAtlasImage("img_town_rank_back", rank.back_resource)
                .SetAtlasImage("img_town_rank_front", rank.front_resource);
    }
}
