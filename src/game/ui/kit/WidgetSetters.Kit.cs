using Engine;
using TOWN;

// The setters that fill a whole template. Each finds its parts below the widget that it is given.
public static partial class WidgetSetters
{
    const string FreeText = "23 Free", UnknownPortrait = "p_otto";

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    static T Within<T>(this T self, string key, Action<UIWidgetHelper> fill) where T : INamedWidgets =>
        self.With<T, Widget>(key, widget => fill(widget.Object.GetWidgetHelper()));

    extension<T>(T self) where T : INamedWidgets
    {
        /// <summary>Has a label or a bar count down by itself, until it is set to something else.</summary>
        public T SetCountdown(string key, Deadline end, Action? onEnd = null, Func<TimeSpan, string>? wording = null) =>
            self.With<T, Widget>(key, widget => widget.Object.GetOrAdd<UICountdown>().Run(end, onEnd, wording));

        /// <summary>Fills "img_icon" and, where they are, "txt_count", "txt_name" and "img_shard".</summary>
        public T SetItem(int id, int count)
        {
            if (self.Named.Root.Get<UIItemSlot>() is { } slot) slot.id = id;
            self.Optional.SetText("txt_count", $"{count:N0}").SetText("txt_name", AssetHelper.GetName(id))
                .SetActive("img_shard", id.IsIDType(KZMType.Shard));
            return self.SetAtlasImage("img_icon", AssetHelper.GetResource(id));
        }

        public T SetItem(string key, int id, int count) => self.Within(key, slot => slot.SetItem(id, count));
        public T SetItem(string key, Item item) => self.SetItem(key, item.id, item.count);

        /// <summary>An item's picture without its name beside it: pressed, it tells it. Not on a button, whose clicks it would take.</summary>
        public T SetItemImage(string key, int id) => self.SetAtlasImage(key, AssetHelper.GetResource(id)).With<T, Sprite>(key, picture =>
        {
            var slot = picture.Object.GetOrAdd<UIItemSlot>();
            slot.id = id;
            picture.Object.GetOrAdd<HitArea>();
            picture.Object.GetOrAdd<Trigger>().Press.Set(slot.OnTooltip);
        });

        public T SetItemImage(string key, int index, int id) => self.SetItemImage(key + index, id);

        public T SetRewards(string key, IEnumerable<Item> items) =>
            self.With<T, UIRepeater>(key, row => row.Show(items, (slot, item) => slot.SetItem(item.id, item.count)));

        /// <summary>Fills "img_currency" and "txt_price" of a button or tag; 0 reads "Free".</summary>
        /// <param name="free">Stands there instead of no price.</param>
        public T SetPrice(string key, int currency, int count, string free = FreeText) => self.Within(key, tag => tag
            .SetActive("img_currency", count > 0).SetAtlasImage("img_currency", AssetHelper.GetResource(currency))
            .SetText("txt_price", count > 0 ? $"{count:N0}" : Localization.Get(free)));

        public T SetPrice(string key, KZMType currency, int count) => self.SetPrice(key, (int)currency, count);
        public T SetPrice(string key, CostData cost) => self.SetPrice(key, cost.type, cost.count);

        public T SetPlayer(string key, PlayerCard player) => self.Within(key, row => row
            .SetText("txt_player", player.Name).SetText("txt_player_level", player.Level)
            .SetAtlasImage("img_portrait", PortraitOf(player))
            .SetTownRank("wdg_town_rank", player.TownRank).SetClanMark("wdg_clan_mark", player.ClanMark));

        /// <summary>
        /// The template TownRank; a rank that does not exist hides it. Each map has its own names for them: what is known of other players is the
        /// rank of their main map, whichever is shown.
        /// </summary>
        public T SetTownRank(string key, int rank, int map = Maps.Sunmere) => Tables.map_deco_scores[map].Find(row => row.rank == rank) is { } found
            ? self.SetTownEmblem(key, rank, map).Within(key, badge => badge.SetText("txt_town_rank", found.name))
            : self.SetActive(key, false);

        /// <summary>The two layers of a town rank's sign; a rank that does not exist hides them. Without a map, it is a rank of the one that is shown.</summary>
        public T SetTownEmblem(string key, int rank, int? map = null)
        {
            if (Tables.map_deco_scores[map ?? SceneTown.map_id].Find(row => row.rank == rank) is not { } found) return self.SetActive(key, false);
            return self.SetActive(key, true).Within(key, badge => badge
                .SetAtlasImage("img_rank_back", found.back_resource)
                .SetAtlasImage("img_rank_front", found.front_resource));
        }

        /// <summary>The template ClanMark, from the four numbers of a mark; without them it is hidden.</summary>
        public T SetClanMark(string key, IReadOnlyList<int>? mark)
        {
            if (mark is not [var style, var symbol, var pattern, var colours, ..]) return self.SetActive(key, false);
            var tints = Tables.club_mark_color.ElementAtOrDefault(colours) ?? new();
            return self.SetActive(key, true).Within(key, layers => layers
                .SetAtlasImage("img_style", Tables.club_mark_style.Find(row => row.id == style)?.resource)
                .SetAtlasImage("img_pattern", Tables.club_mark_pattern.Find(row => row.id == pattern)?.resource)
                .SetAtlasImage("img_symbol", Tables.club_mark_symbol.Find(row => row.id == symbol)?.resource)
                .SetImageColor("img_pattern", ClanColor(tints.pattern_color))
                .SetImageColor("img_symbol", ClanColor(tints.symbol_color)));
        }
    }

    static string PortraitOf(PlayerCard player) => Tables.profile_photos.Find(row => row.id == player.Photo) is not { } photo ? UnknownPortrait
        : photo.type == ProfileManager.Linked && FacebookManager.PassOf(player.PhotoUrl) is { } pass ? FacebookManager.PortraitOf(pass) : photo.resource;

    static Color ClanColor(int index) => ColorPool.Instance.clan.color_list.Get(index, Color.White);
}
