using Engine;
using R3;
using USER;

namespace Game.Tests;

public class ChangeTracking : PlayerFixture
{
    readonly Archive _archive;
    readonly List<IData> _queue = [];

    public ChangeTracking()
    {
        _archive = new SceneObject("archive").Add<Archive>();
        _archive.onUserSet.Subscribe(_queue.Add);
        _archive.Run = true;
        Me.info.rank = 2;
    }

    /// <summary>What the next frame sends, each packet as key, type, hash and data.</summary>
    void Sends(params string[] wanted)
    {
        World.Step();
        Assert.Equal(wanted, _queue.Select(Json)
            .Select(p => $"{p["Key"]} {p["Type"]} {p["Hash"] ?? "-"} {p["Data"]!.ToJsonString().Replace('"', '\'')}"));
        _queue.Clear();
    }

    [Fact]
    public void A_layout_sends_the_entries_that_changed()
    {
        _archive.Town2Update(-1, 54108, 5121, -1);
        _archive.Town2Update(1207, 52094, 70, -1);
        _archive.Town2Update(-1, 54108, 3000, -1);
        Sends("USER_Town2 40 - [{'Operator':'update','Property':'data','Index':54108,'Value':[3000,5121]},"
            + "{'Operator':'update','Property':'data','Index':52094,'Value':{'1207':70}}]");
        _archive.Town2Remove(1207, 52094, 70);
        _archive.Town2Remove(1208, 52001, 70);
        Sends("USER_Town2 4 - {'Operator':'remove','Property':'data','Index':52094}");

        Me.info.rank = 1;
        _archive.Town2Update(-1, 54108, 10, 5121);
        Sends("USER_Town2 1 - {'version':1,'instance_id':1100,'data':{'54108':[10,3000]}}");
    }

    [Fact]
    public void Work_guests_and_achievements_send_their_elements()
    {
        _archive.WorkUpdate(1207);
        _archive.WorkRemove(1207);
        _archive.GuestUpdate(_archive.GuestAddInstanceID(), 3);
        _archive.GuestAddEvent(7, Data("{'kick':5}"));
        _archive.AchievementAdd(90100);
        Sends("USER_Work 3 1207 {'Operator':'update','Property':'list','Index':0,'Value':{'data':{},'id':1207}}",
            "USER_Work 3 1207 {'Operator':'remove','Property':'list','Index':0}",
            "USER_Guest 2 1 {'Property':'events','Value':[{'data':{'kick':5},'id':7}]}",
            "USER_Guest 30 - [{'Property':'instance_id','Value':7},{'Operator':'update','Property':'items','Index':0,'Value':{'id':7,'data':3}}]",
            "USER_Achievement 4 90100 {'Operator':'update','Property':'data','Index':'90100','Value':{'id':90100,'value':0,'reward':false}}");
        _archive.AchievementNext(90100);
        Sends("USER_Achievement 40 - [{'Operator':'update','Property':'data','Index':'90101','Value':{'id':90101,'value':0,'reward':false}},"
            + "{'Operator':'remove','Property':'data','Index':'90100'}]");
    }

    [Fact]
    public void A_friends_guests_are_not_recorded()
    {
        User.current = new() { own = false };
        _archive.GuestUpdate(7, 3);
        _archive.GuestAddEvent(7, Data("{}"));
        Sends();
        Assert.Equal((1, 0), (User.current.guest.Count(), Me.guest.Count()));
    }

    [Fact]
    public void Nothing_is_sent_until_the_finger_has_rested()
    {
        Me.widget.Add(100);
        Input.Feed(new(InputKind.Down, new(5, 6)));
        for (int frame = 0; frame < 60; frame++) Sends();
        Input.Feed(new(InputKind.Up, new(5, 6)));
        for (int frame = 0; frame < 20; frame++) Sends();
        for (int frame = 0; frame < 6; frame++) World.Step();
        Sends("USER_Widget 1 - {'list':[100]}");
    }

    public static TheoryData<int> Seeds => [.. Enumerable.Range(0, 40)];

    /// <summary>Packets wait in the queue while play goes on, and some batches arrive twice.</summary>
    [Theory, MemberData(nameof(Seeds))]
    public void Any_play_ends_in_the_same_record_on_the_server(int seed)
    {
        var random = new Random(seed);
        var server = Me.GetList().ToDictionary(part => part.GetKey(), part => (Part: Json(part.ToData()), Seen: new List<string>()));
        void Deliver()
        {
            if (_archive.TownInstanceIDMakePacket(Me.town2) is { } counter) _queue.Add(counter);
            foreach (var packet in Enumerable.Repeat(_queue, random.Next(3) == 0 ? 2 : 1).SelectMany(batch => batch).Select(Json))
            {
                var (part, seen) = server[(string)packet["Key"]!];
                Common.ChangePackets.Apply(part, packet, seen);
            }
            _queue.Clear();
        }
        Action[] plays = [.. Plays(_archive, random), Deliver];

        for (int n = 0; n < 400; n++) plays[random.Next(plays.Length)]();
        _archive.Run = true;
        _archive.Scan();
        Deliver();

        foreach (var part in Me.GetList()) AssertStored(part, server[part.GetKey()].Part);
    }
}
