using System.Text.Json.Nodes;
using Engine;
using USER;

namespace Game.Tests;

public class SavedParts : PlayerFixture
{
    static string Reloaded(string key, string stored)
    {
        var part = new User().Find("USER_" + key)!;
        part.Load(Data(stored));
        return Text(part.ToData());
    }

    [Fact]
    public void The_server_knows_every_part()
    {
        var parts = typeof(User).GetFields().Select(field => field.GetValue(Me)).OfType<ISaveable>().Select(part => part.GetKey()).Order().ToList();
        Assert.Equal(parts.Except(["USER_Help", "USER_Mine"]), Me.GetList().Select(part => part.GetKey()).Order());     // these two last for the run only
        Assert.Equal(Common.ChangePackets.Keys.Order(), Me.GetList().Select(part => part.GetKey()).Order());
    }

    [Theory]
    [InlineData("Town", "{'version':8,'instance_id':1300,'data':{'1207':'52001,1234,2'}}")]
    [InlineData("Town2", "{'version':1,'instance_id':1208,'data':{'52094':{'1207':62122},'54108':[30,5121]}}")]
    [InlineData("Work", "{'list':[{'id':10,'data':{'end':638712000000000001,'slots':[{'id':33018}]}}]}")]
    [InlineData("Land", "{'data1':2147483906,'data2':0,'data3':1,'works':[{'id':2,'time':638712000000000001}],"
        + "'materials':[{'id':3,'values':[1,40001]}]}")]
    [InlineData("Guest", "{'instance_id':9,'enter':true,'items':[{'id':9,'data':3}],'events':[{'id':9,'data':{'kick':5}}]}")]
    [InlineData("NPC", "{'list':[{'id':20101,'index':2,'order':1}]}")]
    [InlineData("Barn2", "{'data':[{'id':40001,'count':4}],'version':2,'obtained_list':[{'id':36001,'count':2}],'obtained_time':1735603200123}")]
    [InlineData("Map", "{'version':2,'start_map_id':1,'map_states':[{'id':1,'time':7,'opened':true}],'shares':[3]}")]
    [InlineData("Achievement", "{'version':2,'returned':1735603200123,'data':{'90100':{'id':90100,'value':7,'reward':true}}}")]
    [InlineData("PlayTime", "{'value':75,'day_time':13.5,'hour':18,'key_hour':7,'app_rate_us_time':9,'taken_gift':638712000000000001,"
        + "'days':[638712000000000001],'utc_days':[1735603200],'mine_goals':[738885,0]}")]
    [InlineData("Mission", "{'list':[{'id':5,'accept':true,'reward':false,'values':[1,2],'expiry_time':-9223372036854775808,"
        + "'isFailed':true,'club_id':'AB'}],"
        + "'bingo_refresh_time':3,'bingo_blocks':[{'id':1,'state':1,'total':3,'current':3,'behaviour':28}],"
        + "'bingo_rewards':[{'id':1,'state':2,'index':3,'type':4,'unique':1}],'nudge':[5]}")]
    [InlineData("DailyMission", "{'tutorial':true,'id':3,'reward':true,'values':[4],'earlier':'','earlier_day':0,'rewards':5,'day':739000}")]
    [InlineData("Construct", "{'list':[{'index':1207,'time':638712000000000001,'repair':true,'duration':600000000}]}")]
    [InlineData("Tutorial", "{'index':1,'service':2,'bungalow':3,'airport':4,'heliport':5,'trigger':9223372036854775807,'guide':9007199254740993,"
        + "'complete_builds':[52094],'unlock_recipes':[33018],'nudge':true}")]
    [InlineData("RichFriend", "{'market':{'time':5,'items':[{'id':3,'count':2,'cost':9,'time':4,'buy':'x'}]},"
        + "'airport':{'time':6,'items':[{'id':3,'count':1,'total':2,'help':true,'helper':'y'}]}}")]
    [InlineData("Buff", "{'list':[{'id':73001,'count':2}],'active':[{'id':73101,'time':638712000000000001}],"
        + "'wheel':{'refreshTime':638712000000000001,'refreshCount':2,'hasClan':true,'items':[5,6]}}")]
    [InlineData("Outbox", "{'list':[{'eventKey':'BUILDING_SHARD','data':{'84105':-10},'__once':'638712000000000001.2'}]}")]
    [InlineData("Chapter", "{'index':1,'version':2,'list':[{'id':10001,'index':4}]}")]
    [InlineData("ServiceFee", "{'version':1,'times':[1,2],'collectTimes':[3,4],'values':[5,6]}")]
    [InlineData("BuildingStorage", "{'data':{'special_1':{'icon':3,'list':[{'id':54108,'count':2}],'cap':6}}}")]
    [InlineData("Lobby", "{'items':[{'id':100001,'level':2}],'sets_rewards':[4]}")]
    [InlineData("NPC", "{'list':[{'id':1,'index':2,'order':3,'hat':'straw'}],'newer':{'a':[1,2]}}")]
    [InlineData("Barn", "{'data':[{'id':33018,'count':4,'fresh':true}],'newer':1}")]
    public void A_stored_part_is_written_as_it_was_read(string key, string stored) => Assert.Equal(stored, Reloaded(key, stored));

    [Theory]
    [InlineData("Town", "{'buildings':[{'index':7,'id':52001,'xy':12,'z':2},null,{'index':8,'id':50921}]}",
        "{'version':1,'instance_id':1100,'data':{'7':'52001,12,2'}}")]
    [InlineData("Town", "{'data':{'7':'1,2','8':5,'x':'1,2,3','9':'1,2,3'}}", "{'version':1,'instance_id':1100,'data':{'9':'1,2,3'}}")]
    [InlineData("Town2", "{'data':{'50921':{'1':0}}}", "{'version':1,'instance_id':1206,'data':{}}")]
    [InlineData("Town2", "{'instance_id':1500}", "{'version':1,'instance_id':1500,'data':{}}")]
    [InlineData("Work", "{'list':[null,{'id':10},7]}", "{'list':[{'id':10,'data':{}}]}")]
    [InlineData("Barn", "{'data':[{'id':33018,'count':1e40},{'id':'x'}]}", "{'data':[{'id':33018,'count':0},{'id':0,'count':0}]}")]
    [InlineData("Barn2", "{}", "{'data':[],'version':2,'obtained_list':[],'obtained_time':0}")]
    [InlineData("Achievement", "{'version':1,'data':[{'id':90100,'value':3},{'id':1}]}", "{'version':2,'returned':0,'data':{'90100':{'id':90100,'value':3}}}")]
    [InlineData("ServiceFee", "{'time':500,'value':30,'collectTime':700}", "{'version':1,'times':[500,0],'collectTimes':[700,0],'values':[30,0]}")]
    [InlineData("ServiceFee", "{'version':1,'values':[]}", "{'version':1,'times':[0,0],'collectTimes':[0,0],'values':[0,0]}")]
    [InlineData("Chapter", "{'list':3}", "{'index':0,'version':1,'list':[]}")]
    [InlineData("Mission", "{'list':[{'id':5,'reward':true}]}",
        "{'list':[],'bingo_refresh_time':0,'bingo_blocks':[],'bingo_rewards':[],'nudge':[]}")]
    [InlineData("Record", "{}", "{'items':[{'behaviour':0,'target':0,'count':1}]}")]
    [InlineData("BuildingStorage", "{}", "{'data':{'special_1':{'icon':1,'list':[],'cap':5}}}")]
    public void An_older_or_damaged_part_is_mended(string key, string stored, string wanted) => Assert.Equal(wanted, Reloaded(key, stored));

    [Theory]
    [InlineData("'text'")]
    [InlineData("null")]
    [InlineData("[[],true,'a']")]
    [InlineData("1e300")]
    public void Rubbish_under_every_key_counts_as_missing(string rubbish)
    {
        foreach (var part in Me.GetList().Where(part => part is not ServiceFee))
        {
            var keys = part.ToData().BaseData.Keys.Where(key => part.ToData().BaseData[key] is not string);
            var key = part.GetKey()["USER_".Length..];
            Assert.Equal(Reloaded(key, "{}"), Reloaded(key, "{" + string.Join(',', keys.Select(name => $"'{name}':{rubbish}")) + "}"));
        }
        Me.info.Load(Data($"{{'rank':{rubbish}}}"));
        Assert.Equal((1, 10, 1), (Me.info.Rank, Me.info.Bell, Me.info.Barn));
    }

    [Fact]
    public void No_operation_forgets_an_unsent_change()
    {
        ISaveable[] parts = [Me.land, Me.map_state, Me.play_time];
        foreach (var part in parts) part.isChanged = true;
        Me.land.Open(40, false);
        Me.map_state.Open(0, false);
        Me.play_time.SetAppRateUsTime(0);
        Assert.All(parts, part => Assert.True(part.isChanged));
        Assert.Equal((258, 256, 3, false), (Me.land.data1, Me.land.data2, Me.land.GetOpenCount(), Me.land.IsOpen(104)));
    }

    [Fact]
    public void Missions_that_run_again_are_no_longer_stored_as_over()
    {
        Me.achievement.Load(Data("{'version':2,'over':[{'id':95801,'value':3,'run':5}]}"));
        Me.achievement.over.Clear();
        Assert.Equal("{'version':2,'returned':0,'data':{}}", Text(Me.achievement.ToData()));
    }

    [Fact]
    public void Limited_goods_are_counted_until_midnight_exactly()
    {
        const long Midnight = 20_089L * 86_400_000;
        GameDatabase.Instance.event_recipes = [new() { recipe_id = 36001, limit = 8 }, new() { recipe_id = 36001, limit = 99 }];
        SyncTimeControl.Instance.epoch_now = Midnight - 2;
        Me.barn2.AddCount(36001, 5);
        Me.barn2.AddCount(36001, -4);
        SyncTimeControl.Instance.epoch_now++;
        Assert.Equal(3, Me.barn2.GetObtainableCount(36001));
        SyncTimeControl.Instance.epoch_now++;
        Assert.Equal((8, int.MaxValue), (Me.barn2.GetObtainableCount(36001), Me.barn2.GetObtainableCount(40001)));
    }

    [Fact]
    public void Progress_is_the_mean_of_the_subjects_that_count()
    {
        var row = new MissionData { subjects = [new() { count = 0 }, new() { count = 5 }, new() { count = 2 }] };
        float Of(params List<int> values) => new USER.Mission.ITEM { data = row, values = values }.GetAchieve();
        Cases.Hold((Of(9, 5, 7), 1), (Of(9, 5), .5f), (Of(), 0), (new USER.Mission.ITEM().GetAchieve(), 0));
    }

    [Fact]
    public void Options_of_the_first_version_are_rewritten()
    {
        var option = new Option();
        option.Deserialize("");
        Assert.Equal((19, false), (option.push_notifications.Count, Preferences.Has("_USER_Option")));
        option.Deserialize("""{"sound_bgm":false,"sound_effect":true,"push_notifications":[3]}""");
        var again = new Option();
        again.Deserialize(Preferences.Text("_USER_Option"));
        Assert.Equal((0f, 1f, 3), (again.sound_bgm_volume, again.sound_effect_volume, again.version));
        Assert.Equal([3, 17], again.push_notifications);
        Preferences.Delete("_USER_Option");
    }

    [Fact]
    public void The_starting_resort_fits_the_tables()
    {
        const int Columns = 150;
        foreach (var (key, stored) in JsonNode.Parse(File.ReadAllText(Path.Combine(Resources.Root, "players/level8.json")))!.AsObject())
            Me.Find(key)!.Deserialize(stored!.ToJsonString());

        var layout = Me.town2.data;
        var taken = new HashSet<int>();
        foreach (var name in layout.BaseData.Keys)
        {
            var row = GameDatabaseSearch.Building(int.Parse(name))!;
            Assert.InRange(row.level, 1, Me.info.Rank);
            var instances = layout.GetData(name);
            Assert.Equal(Town2.IsDecoration(row.id), instances == null);
            Assert.All(instances?.BaseData.Keys ?? [], index => Assert.InRange(long.Parse(index), 1, Me.town2.instance_id));
            var positions = layout.GetIntList(name) ?? instances!.BaseData.Keys.Select(index => instances.GetInt(index)!.Value);
            var tiles = from position in positions
                        where position > 0
                        from x in Enumerable.Range(0, row.x)
                        from y in Enumerable.Range(0, row.y)
                        select position / 10 + x + y * Columns;
            Assert.All(tiles, tile => Assert.True(taken.Add(tile), $"{name} stands on something else."));
        }
        Assert.All(Me.barn.data.Concat(Me.barn2.data).Concat(Me.building.data), held => Assert.Equal(held.count, AssetHelper.GetCount(held.id)));
        Assert.All(Me.guest.items, guest => Assert.NotNull(GameDatabaseSearch.Guest(guest.data)));
        var story = GameDatabase.Instance.chapter.Where(step => step.behaviour != CHAPTER_BEHAVIOUR.EVENT_TRIGGER);
        Assert.All(story, step => Assert.True(Me.chapter.IsCompleted(step.id), $"Step {step.id} of the story is open."));
        Assert.True(AssetHelper.CheckStorage(33018));
    }
}
