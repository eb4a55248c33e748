using AzureClient;
using TOWN;

namespace Game.Tests;

/// <summary>The calendar of events, the marks that hang on it, and the extra rewards.</summary>
public sealed class Calendars : SmallTown
{
    static EventManager Calendar => EventManager.Instace;
    static long Now => Clock.DateTimeUtc;

    static void Apply(string config) =>
        new GameSparksEvents { config = new AZRequestData(config.Replace('\'', '"')) }.UpdateData();

    static string Dated(int id, int index, double fromDay, double untilDay, int rank = 1) =>
        $"{{'id':{id},'ids':[{id}],'index':{index},'rank':{rank},"
        + $"'begin_tick':{Now + TimeSpan.FromDays(fromDay).Ticks},'end_tick':{Now + TimeSpan.FromDays(untilDay).Ticks}}}";

    [Fact]
    public void The_calendar_follows_its_configuration()
    {
        Me.info.rank = 10;
        Apply($$"""
            {'global_events':{'events':[{{Dated(1, 5, -9, 0)}},{{Dated(2, 4, -3, 30)}},{{Dated(3, 0, 0, 30)}},{{Dated(4, 6, 0, 9, 11)}}]},
             'global_events_overwrite':{'events':[{{Dated(2, 4, -3, 6)}},{{Dated(7, 9, -3, 6)}}]},
             'upgradeable_events':{'events':[{{Dated(13, 0, -1, 2)}}]},'common':{'shard_open_day':7} }
            """);
        Calendar.SetActive(Now, 10);

        Assert.Equal([1, 2, 3, 13], Calendar.GetActiveEventIds());
        Assert.Equal([2, 3, 13], Enumerable.Range(0, 20).Where(id => Calendar.CheckEvent(id, Now, 10)));
        Assert.Equal((2, 3, 13), (Calendar.GetLatestActiveEvent(), Calendar.GetLatestActiveEvent(0),
            Calendar.GetUpgradableEventId()));
        Assert.Equal([2], Calendar.GetImminentEndIds());
        Assert.Equal(1, Calendar.GetThemeAchievementEvent(1)?.id);
    }

    [Theory]
    [InlineData("", -1, 1, true)]
    [InlineData("999.0.0", -1, 1, false)]
    [InlineData("", 0, 1, false)]
    [InlineData("", -1, 0, false)]
    public void Event_missions_need_their_time_and_version(string version, int start, int end, bool open)
    {
        Apply($"{{'game_events':{{'events':[{{'id':948,'version':'{version}','start':{Clock.Epoch + start},'end':{Clock.Epoch + end}}}]}}}}");
        Assert.Equal(open, Calendar.CheckRemoveEvent(948));
    }

    [Fact]
    public void An_island_without_a_pass_has_no_mark_for_it()
    {
        Me.info.rank = 10;
        Tables.pass_packages = [new() { event_id = 13 }];
        BadgeBuilder.Init();
        Apply($"{{'upgradeable_events':{{'events':[{Dated(13, 0, 0, 1)},{Dated(14, 0, 0, 1)}]}}}}");
        Assert.Equal((true, false), (BadgeBuilder.Check("event_shop_pass_13"), BadgeBuilder.Check("event_shop_pass_14")));
    }

    [Fact]
    public void An_offer_has_one_mark_which_is_counted_once_a_frame()
    {
        BadgeBuilder.Init();
        Assert.False(BadgeBuilder.Check("event_shop_bundle_package_8"));
        int leaves = BadgeBuilder.Find("event_shop")!.childs.Count;
        string offers =
            $"{{'event_packages':{{'packages':[{Dated(7, 0, 0, 1)}],'bundle_packages':[{Dated(8, 0, 0, 1)}]}}}}";
        Apply(offers);
        Apply(offers);
        Assert.Equal(leaves + 2, BadgeBuilder.Find("event_shop")!.childs.Count);
        Assert.True(BadgeBuilder.Check("event_shop_package_7"));
        Assert.True(BadgeBuilder.Check("event_shop_bundle_package_8"));

        Calendar.GetPackage(7)!.NoteSeen("open_package_event_package_7");
        Assert.True(BadgeBuilder.Check("event_shop_package_7"));
        BadgeBuilder.Clear();
        Assert.False(BadgeBuilder.Check("event_shop_package_7"));

        Apply($"{{'event_packages':{{'packages':[{Dated(7, 0, 0, 2)}]}}}}");
        BadgeBuilder.Clear();
        Assert.True(BadgeBuilder.Check("event_shop_package_7"));
    }

    [Theory]
    [InlineData(4, "{'state':2,'delivery_time':NOW}", 1, true)]
    [InlineData(4, "{'state':2,'delivery_time':NOW}", 0, false)]
    [InlineData(42, "{'state':2,'time':NOW,'travel_time':1}", 1, false)]
    [InlineData(13, "{'botas':[{'point':0,'end_time':1},{'point':2,'end_time':NOW}]}", 1, true)]
    [InlineData(53, "{'state':11,'guest':{'recipe':[{'state':1},{'list':[{'id':10002,'total':5}]}]}}", 0, true)]
    [InlineData(53,
        "{'state':11,'guest':{'recipe':[{'list':[{'id':10002,'total':6}]},{'list':[{'id':10002,'total':5}]}]}}", 0,
            false)]
    [InlineData(53,
        "{'state':11,'guest':{'recipe':[{'time':1,'list':[{'id':10002,'total':5}]},{'time':NOW,'list':[{'id':10002,'total':6}]}]}}", 0,
            false)]
    public void The_map_button_tells_of_work_that_waits_on_the_other_map(
        int building, string work, int shownMap, bool marked)
    {
        BadgeBuilder.Init();
        SceneTown.map_id = shownMap;
        Me.info.coin = 5;
        string record = $"{{'id':{building},'data':{work}}}".Replace('\'', '"')
            .Replace("NOW", $"{Clock.date_time_now}");
        Me.work.list.Add(new(UserHelper.data_creator.AddInstanceFromJSON(record)));
        Assert.Equal(marked, BadgeBuilder.Check("map"));
    }

    [Fact]
    public void A_group_counts_its_final_reward_once_enough_others_are_taken()
    {
        BadgeBuilder.Init();
        Me.info.create_time = Clock.EpochSeconds - 28 * TimeSpan.SecondsPerDay;
        foreach (var (id, goal) in new[] { (95400, 1), (95401, 1), (95499, 2) })
        {
            Tables.achievements.Add(new() { id = id, subjects = [new() { count = goal }] });
            Me.achievement.data.Add(new() { id = id, value = 5 });
        }
        List<int> counts = [Count()];
        Me.achievement.Reward(95400, true);
        counts.Add(Count());
        Me.achievement.Reward(95401, true);
        counts.Add(Count());
        Me.info.create_time--;
        Assert.Equal([2, 1, 1, 0], [.. counts, Count()]);

        static int Count()
        {
            BadgeBuilder.Clear();
            return BadgeBuilder.Find("new_achievement")!.GetValue();
        }
    }

    [Fact]
    public void Activities_pay_scrolls_by_chance_and_materials_while_the_island_is_open()
    {
        Tables.club_scroll_rates.Add(new() { id = 7, rank = 2, single_rate = [1, 1, 1], service = .5f });
        Tables.event_recipes.Add(new() { event_id = 13, recipe_id = 33, type = 5, min = 2, max = 2 });
        Apply($"{{'upgradeable_events':{{'events':[{Dated(13, 0, 0, 1)}]}}}}");
        var extras = Start<SceneTownReward>();
        extras.list = [Start<RewardClubMission>(), Start<RewardEventRecipe>()];

        Assert.Empty(extras.ServiceComplete(3, 0));
        Me.info.rank = 2;
        Assert.Equal(7, Assert.Single(extras.ServiceComplete(3, 1)).id);
        Assert.Empty(extras.ServiceComplete(3, 2));
        Assert.Equal(2, Assert.Single(extras.CruiseHelpAssist()).count);
        Assert.Empty(extras.ServiceOrder());
        Clock.SetTime(Clock.Epoch + TimeSpan.MillisecondsPerDay);
        Assert.Empty(extras.CruiseHelpAssist());
    }

    [Theory]
    [InlineData(1, "now", false)]
    [InlineData(30, "soon", true)]
    [InlineData(180, "soon", false)]
    public void The_maintenance_notice_is_worded_by_the_time_left(int minutes, string words, bool countsDown)
    {
        var check = Calendar.server_check;
        check.inspection_time = Clock.epoch_now + minutes * TimeSpan.MillisecondsPerMinute + 500;
        check.last_messages["English"] = "now";
        check.alert.messages["English"] = "soon";
        if (countsDown) words += Localization.Format("2061 ({0}m left)", minutes);
        Assert.Equal(words, Calendar.GetServerCheckMessage());
    }
}
