using AzureClient;
using TOWN;

namespace Game.Tests;

public sealed class FriendLists : SmallTown
{
    public FriendLists()
    {
        Content.File("system/TownRichFriend.xml", """
            <asset class="TOWN.TownRichFriend">
              <list><item name="O" level="6" live_auth_token="O" preview_auth_token="O"/></list>
            </asset>
            """);
        // Resources knows only the files that were there when it began.
        Engine.Resources.Use(Engine.Resources.Root);
    }

    static AZRequestData Record(string json) => new(json.Replace('\'', '"'));

    [Theory]
    [InlineData(FriendSort.TIME_NEW, "bca")]
    [InlineData(FriendSort.TIME_OLD, "cab")]
    [InlineData(FriendSort.LEVEL_LOW, "abc")]
    [InlineData(FriendSort.LEVEL_HIGH, "cab")]
    [InlineData(FriendSort.GRADE_LOW, "cba")]
    [InlineData(FriendSort.GRADE_HIGH, "abc")]
    [InlineData(FriendSort.GIFT_ABLE, "abc")]
    [InlineData(FriendSort.GIFT_UNABLE, "cab")]
    public void The_chosen_order_holds_between_the_rich_friend_and_the_requests(FriendSort sort, string order)
    {
        var service = new GameSparksFriends { sort = sort };
        Add("r", state: 2, level: 99, townRank: 9, seen: 9);
        Add("a", state: 1, level: 5, townRank: 3, seen: 0);
        // The message that he has accepted comes after a load that knew it already.
        Add("a", state: 0, level: 5, townRank: 3, seen: 1);
        Add("b", state: 0, level: 5, townRank: 2, seen: 2);
        Add("c", state: 0, level: 7, townRank: 1, seen: 1);
        GameSparksContents.Instance.take.take.list.Add("c");
        service.RichFriendSetting();
        service.Sort();
        Assert.Equal($"O{order}r", string.Concat(service.me.friends.Select(friend => friend.info.name)));

        void Add(string name, int state, int level, int townRank, int seen) => service.me.Add(Record($$$"""
            {'state': {{{state}}}, 'last_time': {{{seen}}},
             'info': {'player_id': '{{{name}}}', 'name': '{{{name}}}', 'rank': {{{level}}}, 'town_rank': {{{townRank}}}}}
            """));
    }

    [Theory]
    [InlineData(BuildingIds.Airport, 1, false)]
    [InlineData(BuildingIds.Airport, 0, true)]
    [InlineData(BuildingIds.Heliport, 0, true)]
    [InlineData(BuildingIds.Cruise, -60, false)]
    public void The_rich_friend_fills_what_nobody_has_except_on_the_ship(int building, int secondsLeft, bool filled)
    {
        var helps = new GameSparksHelps();
        long asked = Clock.EpochSeconds - TownGlobalSetting.Instance.airport.end_help_time * 60 + secondsLeft;
        helps.SetData(Record($"{{'_time': {asked}, '_data': {{'building_id': {building}}}}}"));
        var request = helps.airport ?? helps.heliport ?? (GameSparksHelps.BASE)helps.cruise[0];
        Assert.Equal(filled, request.helper != null);
    }
}
