using AzureClient;
using USER;

/// <summary>What screens show of another player.</summary>
public static class OtherPlayer
{
    // As older records and the back end of today have it.
    static readonly string[] RichFriendsStoredNames = ["로이드", "Odette"];
    const int RichFriendsName = 20601;

    public static Info Read(AZData? profile) => SocialService.ProfileOf(profile) ?? new();

    public static string NameOf(string stored) =>
        RichFriendsStoredNames.Contains(stored) ? GameDatabase.Instance.language[RichFriendsName] : stored;

    /// <summary>"3 min ago", from epoch seconds. The back end has noted them, so its clock counts and not the machine's.</summary>
    public static string Ago(string textKey, long since) =>
        Localization.Format(textKey, StringUtility.toTimeSimpleUtc(SyncTimeControl.Instance.EpochSeconds - since));

    extension(UIWidgetHelper widgets)
    {
        public UIWidgetHelper SetPhoto(string key, Info player) => widgets.SetTexture(key, UserHelper.GetPhoto(player));

        /// <summary>Fills the five stars of the template Rating, the last of them in part.</summary>
        public UIWidgetHelper SetRating(float stars)
        {
            for (int star = 0; star < Grades.Count; star++)
                widgets.SetImageFill($"img_active_{star}", Math.Clamp(stars - star, 0, 1));
            return widgets;
        }

        /// <summary>The average and the number of a town's votes.</summary>
        public UIWidgetHelper SetVotes(float average, int votes) => widgets.SetRating(average)
            .SetText("txt_like_value", $"{average:0.0#}")
            .SetText("txt_like_counts", votes + Localization.Get(votes == 1 ? "like.one_vote" : "51 votes"));

        /// <summary>Fills the template TownOwner with the owner of the town that is visited.</summary>
        public UIWidgetHelper SetTownOwner()
        {
            var owner = GameSparksVisit.data;
            var league = Leagues.Towns.Of(GameSparksVisit.score_board_tier);
            return widgets.SetPhoto("tex_user", owner.MakeInfo()).SetText("txt_name", NameOf(owner.name))
                .SetText("txt_level", owner.rank).SetTownRank("wdg_town_rank", owner.town_rank)
                .SetAtlasImage("img_league", league.resource).SetText("txt_follow", Figures.Number(GameSparksVisit.follow_count))
                .SetText("txt_score", Figures.Number(GameSparksVisit.like_score));
        }
    }
}
