using AzureClient;
using Engine;

namespace Game.Tests;

public class RequestData
{
    [Theory]
    [InlineData("""{"a":1,"b":[true,null,"x"],"a":2.5}""", """{"a":2.5,"b":[true,null,"x"]}""")]
    [InlineData("[1,,2,] rest", "[1,2]")]
    [InlineData("""{"a":1 "b":tru}""", """{"a":1,"b":null}""")]
    [InlineData("""{"a" 1}""", "null")]
    [InlineData("[NaN,-Infinity,1e3,-,12abc,1e15,0.00001]", "[NaN,-Infinity,1000,0,0,1E+15,1E-05]")]
    [InlineData("[9007199254740993,1125899906842625,-9223372036854775808]", "[9007199254740993,1125899906842625,-9223372036854775808]")]
    [InlineData("""["\u00E9\/\q\t\"é"]""", """["\u00e9/\t\"\u00e9"]""")]
    [InlineData("\"open", "\"open\"")]
    [InlineData("  ", "null")]
    public void Text_is_read_leniently_and_written_exactly(string read, string written) => Assert.Equal(written, AZJson.To(AZJson.From(read)));

    [Fact]
    public void Text_that_cannot_be_read_is_a_format_error()
    {
        foreach (var text in (string[])["", "[1", """{"a":""", """["\u12""", """["\uZZZZ"]""", new('[', 100_000)])
            Assert.Throws<FormatException>(() => AZJson.From(text));
    }

    [Theory]
    [InlineData("", "")]
    [InlineData("""{"a":1}""", "~2;#b#|")]
    [InlineData("""{"name":"\ubc14"}""", """~#52dcv]#;#fnbo#|""")]
    public void Scrambled_text_is_what_was_agreed_and_can_be_read_again(string text, string scrambled) =>
        Assert.Equal((scrambled, text), (AzureConnection.Encrypt(text), AzureConnection.Decrypt(scrambled)));

    [Fact]
    public void Getters_convert_what_came_as_text_and_nothing_else()
    {
        var data = AZObject.FromJson("""{"half":2.5,"text":"7","ticks":638712000000000001,"big":3e9,"list":[1,3.5,"3",null,{"a":1}]}""")!
            .AddNumber("int", 7).AddNumber("long", 7L).AddDate("date", new(2021, 3, 4, 5, 6, 59, DateTimeKind.Utc));
        Cases.Hold<object?>(
            (data.GetInt("half"), 2), (data.GetInt("text"), null), (data.GetString("half"), null),
            (data.GetLong("ticks"), 638712000000000001), (data.GetNumber("ticks"), 638712000000000001),
            (data.GetDouble("ticks"), 638712000000000001d),
            (data.GetLong("int"), null), (data.GetInt("long"), null), (data.GetNumber("int"), 7L),
            (string.Join(',', data.GetIntList("list")!), "1,4"), (data.GetStringList("list")!.Single(), "3"),
                (data.GetGSDataList("list")!.Single().GetInt("a"), 1),
            (data.GetDate("date"), new DateTime(2021, 3, 4, 5, 6, 0)));
        Assert.Throws<OverflowException>(() => data.GetInt("big"));
    }

    [Fact]
    public void A_typed_request_has_its_members_in_the_order_of_their_first_setting()
    {
        var request = new LogEventRequest().SetEventKey("A").SetEventAttribute("a", 1)
            .SetEventAttribute("b", new AZRequestData().AddNumber("f", .1f))
            .SetEventAttribute("a", new List<int> { 2 }).SetEventKey("B");
        Assert.Equal("""{"@class":".LogEventRequest","eventKey":"B","a":[2],"b":{"f":0.1}}""", request.JSONString);
        Assert.Equal("""{"@class":".LeaderboardDataRequest","leaderboardShortCode":"TEST_LB","offset":5}""",
            new LeaderboardDataRequest_TEST_LB().SetOffset(5).JSONString);
    }

    public class Guest
    {
        public string Name { get; set; } = "";
        public long Coins { get; set; }
        public float Mood { get; set; }
        public DateTime Since { get; set; }
        public int[] Orders { get; set; } = [];
        public List<string>? Wishes { get; set; }
        public Guest? Friend { get; set; }
        public List<Guest> Family { get; set; } = [];
        public Dictionary<int, int> Secret { get; set; } = [];
    }

    public sealed class Star : Guest;

    [Fact]
    public void An_object_travels_as_a_record_of_its_class()
    {
        // One of the family has no date. Where clocks lead UTC, that is none either.
        World.Reset();
        Time.Zone = TimeZoneInfo.CreateCustomTimeZone("east", TimeSpan.FromHours(9), "", "");
        var guest = new Guest
        {
            Name = "Mia",
            Coins = 5_000_000_000,
            Mood = .1f,
            Since = new(2027, 3, 4, 5, 6, 0, DateTimeKind.Utc),
            Orders = [3, 1],
            Friend = new Star { Name = "Leo" },
            Family = { new Star { Wishes = ["tea"] }, new() },
        };
        var record = GSDataHelpers.ObjectToGSData(guest);
        foreach (var way in (AZData[])[record, new AZRequestData(record.JSON)])
        {
            var back = GSDataHelpers.GSDataToObject<Guest>(way)!;
            Assert.Equal((guest.Name, guest.Coins, guest.Mood, guest.Since), (back.Name, back.Coins, back.Mood, back.Since));
            Assert.True(back is { Orders: [3, 1], Wishes: null, Friend: Star { Name: "Leo" }, Family: [Star { Wishes: ["tea"] }, not Star] });
        }
        Assert.Null(GSDataHelpers.GSDataToObject<Star>(record));
        Assert.Null(GSDataHelpers.GSDataToObject<Guest>(new AZRequestData().AddString("Name", "Mia")));
        Assert.Null(GSDataHelpers.GSDataToObject<Guest>(new AZRequestData().AddString("class", "System.Object")));
        Assert.Equal(record.JSON.Length * 2, GSDataHelpers.SizeOfGSData(record));
    }

    [Fact]
    public void A_record_reaches_the_listeners_of_its_registered_class()
    {
        var heard = new List<string?>();
        AZAllMessageTypes.RegisterAllMessageTypes();
        ScriptMessage_SEND_MAIL.RegisterMessageType();
        ChallengeWonMessage.Listener = won => heard.Add(won.Challenge?.Accepted.Single().Name);
        ScriptMessage_SEND_MAIL.Listener = mail => heard.Add(mail.ExtCode);
        string[] records =
        [
            """{"@class":".ChallengeWonMessage","challenge":{"accepted":[{"name":"Mia"},3]}}""",
            """{"@class":".ScriptMessage","extCode":"SEND_MAIL"}""",
            """{"@class":".Unknown"}""",
        ];
        foreach (var record in records) AZMessageHandler.HandleMessage(AZ.Instance, AZObject.FromJson(record)!);
        Assert.Equal(["Mia", "SEND_MAIL"], heard);
    }
}
