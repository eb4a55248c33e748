using Sunmere;

namespace Backend.Tests;

public class CloudSave : Host
{
    [Fact]
    public void Every_packet_is_acknowledged_in_order_also_one_that_cannot_be_stored()
    {
        var player = Player();
        var reply = player.Ask("USER_SET", Json("""
            {'Data':{'list':[{'Type':1,'Key':'USER_Town2','Data':{'data':{},'ticks':638712000000000001}},{'Type':1,'Key':'USER_Admin','Data':{}},
            {'Type':4,'Key':'USER_Town2','Data':{'Operator':'update','Property':'data','Index':52001,'Value':{'1207':5}}}]}}
            """));
        Same("[{'type':1,'key':'USER_Town2','code':0},{'type':1,'key':'','code':0},{'type':4,'key':'USER_Town2','code':0}]", reply["results"]);
        Assert.Equal(1, Reports.RemoveAll(report => report.Contains("dropped")));
        Restart();
        Same("{'data':{'52001':{'1207':5}},'ticks':638712000000000001}", player.Part("USER_Town2"));
    }

    [Fact]
    public void A_batch_that_arrives_after_a_newer_one_changes_nothing()
    {
        var player = Player();
        var late = player.Body("USER_SET", WirePlayer.Batch(WirePlayer.Whole("USER_Barn", new { n = 1 })));
        player.Save(WirePlayer.Whole("USER_Barn", new { n = 2 }));
        Same("{'error':'repeated'}", player.Reply("USER_SET", late)["error"]);
        Same("{'n':2}", player.Part("USER_Barn"));
    }

    [Fact]
    public void A_guest_leaves_once_when_the_reply_was_lost_with_the_host()
    {
        var player = Player();
        player.Save(WirePlayer.Whole("USER_Guest", new { items = new[] { new { id = 7 }, new { id = 8 } } }));
        for (int i = 0; i < 2; i++, Restart())
            player.Save(new { Time = 5, Type = 3, Key = "USER_Guest", Data = new { Operator = "remove", Property = "items", Index = 0 } });
        Same("{'items':[{'id':8}]}", player.Part("USER_Guest"));
    }

    [Fact]
    public void What_the_game_can_write_and_JSON_cannot_say_does_not_block_the_save()
    {
        var player = Player();
        player.Ask("USER_SET",
            Json(@"{'Data':{'list':[{'Type':1,'Key':'USER_Map','Data':{'x':NaN,'y':-Infinity,'t':'NaN \ud83d\ude00\ud83d \\ud83d'}}]}}"));
        Same(@"{'x':0,'y':0,'t':'NaN \ud83d\ude00? \\ud83d'}", player.Part("USER_Map"));
    }

    [Fact]
    public void A_new_name_costs_the_fixed_price_and_only_when_it_is_given()
    {
        var player = Player();
        (object Attributes, int Code, int Cash)[] cases =
        [
            (new { name = "Free" }, 0, 250),
            (new { name = " x ", cash = 1 }, -1, 250),
            (new { name = "[b]Mia", cash = 1 }, -1, 250),
            (new { name = "odette", cash = 1 }, -1, 250),
            (new { name = "\u3164\u2800\u3164", cash = 1 }, -1, 250),
            (new { name = " Mia ", cash = 1 }, 0, 50),
            (new { name = "Poor", cash = 1 }, -1, 50),
        ];
        foreach (var (attributes, code, cash) in cases)
            Same($"{{'_return_code':{code},'return_code':{code},'cash':{cash}}}", player.Ask("USER_CHANGE_NAME", attributes));
        var info = player.Part("USER_Info");
        Assert.Equal(("Mia", 50), ((string?)info["name"], (int)info["cash"]!));
    }

    [Fact]
    public void The_book_is_a_set_and_shards_do_not_go_below_none()
    {
        var player = Player();
        Same("{'result':2}", player.Ask("ITEM_BOOK2", Json("{'operator':'load'}")));
        foreach (var ids in (string[])["[1,2]", "[2,3]"]) player.Ask("ITEM_BOOK2", Json($"{{'operator':'add','data':{ids}}}"));
        foreach (var change in (string[])["{'5':3,'6':1}", "{'5':-1,'6':-4}"])
            player.Ask("BUILDING_SHARD", Json($"{{'operator':'changeCountList','data':{change}}}"));
        Same("[1,2,3]", player.Ask("ITEM_BOOK2", Json("{'operator':'load'}"))["list"]);
        Same("[{'id':5,'count':2,'isNew':false},{'id':6,'count':0,'isNew':false}]",
            player.Ask("BUILDING_SHARD", Json("{'operator':'load'}"))["list"]);
    }
}
