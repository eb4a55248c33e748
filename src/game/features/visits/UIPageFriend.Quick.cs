using AzureClient;
using Engine;
using USER;

namespace TOWN;

// The two bars that lead to other towns without going home.
public partial class UIPageFriend
{
    /// <summary>The towns before and after this one, in the list that the visit came from.</summary>
    [Record]
    public class QUICK
    {
        const int FewestFriends = 2, FewestFavourites = 3, FewestInClan = 4;

        public SceneObject main = null!, left = null!, right = null!;

        [Runtime] public string id_left = "", id_right = "";
        [Runtime] public bool IsVisitToLikeRanking, IsVisitToClan;
        /// <summary>The grade whose favourites are walked.</summary>
        [Runtime] public int LikeRankingIndex;
        /// <summary>The clan as it was sorted when the player set out. Whoever plays meanwhile would change his place in it.</summary>
        [Runtime] public List<string> clan_round = [];

        /// <param name="Stars">Those of a favourite; 0 for anybody else.</param>
        sealed record Stop(Info Player, bool NeedsHelp, bool HasGift, int Stars = 0);

        public void ComeFrom(bool favourites, bool clan)
        {
            if (clan && (SceneTown.owner || !IsVisitToClan))
            {
                Services.clans.MyClanMemberSort();
                clan_round = Services.clans.clan_info.members.ConvertAll(member => member.id);
            }
            IsVisitToLikeRanking = favourites;
            IsVisitToClan = clan;
        }

        public void Setting()
        {
            var round = GameSparksVisit.state != GameSparksVisit.STATE.NONE ? []
                : IsVisitToClan ? ClanMates()
                : IsVisitToLikeRanking ? Favourites()
                : Friends();
            main.Active = round.Count > 0;
            if (!main.Active) return;
            int here = round.FindIndex(stop => stop.Player.player_id == Owner);
            id_left = Paint(left, here > 0 ? round[here - 1] : round[^1]);
            id_right = Paint(right, round[(here + 1) % round.Count]);
            // Of two friends the other one is both before and after this one.
            left.Active = id_left != id_right;
        }

        static List<Stop> Friends()
        {
            var friends = Services.friends;
            if (friends.GetVisitFlowCount() < FewestFriends || friends.GetVisitFlowindex(Owner) < 0) return [];
            if (!Acquaintance.IsFriend(Owner)) return [];
            return [.. friends.flow_friend_list.Select(id => friends.me.Find(id)?.info).OfType<Info>()
                .Select(info => new Stop(info, Services.helps.IS_NEED_HELP(info.player_id), HasGift(info.player_id)))];
        }

        List<Stop> Favourites()
        {
            if (Services.like.GetLikeListCount(LikeRankingIndex) < FewestFavourites) return [];
            return Services.like.favorites[LikeRankingIndex].list.ConvertAll(town => new Stop(
                new() { player_id = town.id, photo = town.photo, photo_url = town.photo_url, rank = town.level },
                NeedsHelp: false, Acquaintance.IsFriend(town.id) && HasGift(town.id),
                Grades.StarsOf(LikeRankingIndex)));
        }

        List<Stop> ClanMates()
        {
            var members = Services.clans.clan_info.members;
            if (!Acquaintance.IsClanMate(Owner) || members.Count < FewestInClan) return [];
            // Who has joined since comes last.
            clan_round.AddRange(members.Select(member => member.id).Except(clan_round).ToList());
            return [.. members.Where(member => member.id != User.me.info.player_id).OrderBy(mate => clan_round.IndexOf(mate.id)).Select(mate => new Stop(
                new() { player_id = mate.id, photo = mate.photo, photo_url = mate.photo_url, rank = mate.level },
                Services.helps.IS_NEED_HELP(mate.id), HasGift: false))];
        }

        static string Paint(SceneObject button, Stop stop)
        {
            button.GetWidgetHelper().SetPhoto("tex_user", stop.Player).SetText("txt_level", stop.Player.rank)
                .SetActive("img_help", stop.NeedsHelp).SetActive("img_take", stop.HasGift)
                .SetActive("img_like", stop.Stars > 0).SetText("txt_like", Figures.Number(stop.Stars));
            return stop.Player.player_id;
        }
    }

    /// <summary>The promoted or the trending towns, when the visit came from one of those lists.</summary>
    [Record]
    public class QUICK2
    {
        public SceneObject main = null!;

        /// <summary>The player behind each of the children of <see cref="main"/> that is shown.</summary>
        public readonly Dictionary<SceneObject, string> list = [];

        sealed record Listed(Info Player, bool Scored);

        public void Setting()
        {
            bool promoted = GameSparksVisit.state == GameSparksVisit.STATE.PROMOTION;
            var towns = GameSparksVisit.state switch
            {
                GameSparksVisit.STATE.PROMOTION => Services.promotion.promotionList.ConvertAll(Promoted),
                GameSparksVisit.STATE.TRENDING_UP =>
                    Services.trending_up.list.ConvertAll(town => new Listed(town.info, town.IsAlreadyGiveValue)),
                _ => [],
            };
            list.Clear();
            main.Active = towns.Count > 0;
            foreach (var (index, item) in main.Children.Index())
            {
                item.Active = index < towns.Count;
                if (item.Active) Paint(item, towns[index], paysHearts: promoted && !towns[index].Scored);
            }
        }

        static Listed Promoted(AZData post) =>
            new(OtherPlayer.Read(post.GetGSData("data")?.GetGSData("Data")), Services.promotion.IsScored(post));

        void Paint(SceneObject item, Listed town, bool paysHearts)
        {
            string id = town.Player.player_id;
            bool hasStars = Services.like.player_scores.TryGetValue(id, out int stars);
            item.GetWidgetHelper().SetPhoto("tex_profile", town.Player).SetActive("img_select", id == Owner)
                .SetText("txt_rank", town.Player.rank).SetActive("img_check", town.Scored)
                .SetActive("img_heart", paysHearts).SetText("txt_heart", Figures.Count(UIPopupLikeSetting.PromotionHearts))
                .SetActive("wdg_rating", hasStars).SetRating(stars);
            list[item] = id;
        }
    }
}
