using AzureClient;
using TOWN;
using static GameSparksClans;

namespace Game.Tests;

public sealed class ClanRules : SmallTown
{
    readonly GameSparksClans _clans = new();

    static AZRequestData Record(string json) => new(json.Replace('\'', '"'));

    void Hear(string code, string data) => _clans.GetMessages(new(Record($"{{'extCode': '{code}', 'data': {data}}}")));

    [Fact]
    public void Messages_keep_the_list_of_members()
    {
        _clans.Init();
        _clans.clan_info = new(Record("{'name': 'Gulls', 'tag': 'A1', 'members': [{'id': 'a', 'grade': 40}, {'id': 'a', 'grade': 10}, {'id': 'b', 'grade': 10}]}"));
        Hear("CLAN_MEMBER_JOIN", "{'member': {'id': 'c', 'grade': 10, 'level': 3}}");
        Hear("CLAN_MEMBER_JOIN", "{'member': {'id': 'b', 'grade': 40}}");
        Hear("CLAN_MEMBER_GRADE_UPDATED", "{'list': [{'id': 'b', 'grade': 30}, {'id': 'a'}]}");
        Hear("CLAN_MEMBER_LEAVE", "{'ID': 'c'}");
        Hear("CLAN_INFO_UPDATE", "{'data': {'name': 'Terns', 'open_type': 2}}");
        Assert.Equal(["a10", "b30"], _clans.clan_info.members.Select(member => $"{member.id}{(int)member.grade}"));
        Assert.Equal(("Terns", "A1", 2), (_clans.clan_info.name, _clans.GetClanTag(), _clans.clan_info.open));
        // Two helps of one request are one entry, the later one.
        Hear("CLAN_ASSIST_GOODS", "{'ts': 5, 'assist': 1}");
        Hear("CLAN_ASSIST_GOODS", "{'ts': 5, 'assist': 2}");
        Assert.Equal(2, Assert.Single(_clans.request_goods).GetInt("assist"));
        Hear("CLAN_KICK_OFF", "{}");
        Assert.Equal((false, ""), (_clans.IsJoinClan(), _clans.GetClanTag()));
    }

    [Theory]
    [InlineData(0, true, "")]
    [InlineData(240 * 60_000, true, "")]
    [InlineData(240 * 60_000 - 2500, false, "2")]
    public void Goods_may_be_asked_for_again_when_the_time_is_over(int since, bool able, string secondsLeft)
    {
        TownGlobalSetting.Instance.clan.recipe_request_cooltime = 240;
        var cooltime = new COOLTIME { request_goods = since == 0 ? 0 : Clock.epoch_now - since };
        Assert.Equal(able, cooltime.RecipeRequestAble(false));
        Assert.StartsWith(secondsLeft, cooltime.help_cooltime);
    }
}
