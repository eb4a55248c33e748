using QelJSON.Convert;

namespace Game.Tests;

public class Json
{
    public enum Kind { None, Some = 7 }

    public class Base
    {
        public string b { get; set; } = "";
    }

    public class Sample : Base
    {
        public int a { get; set; }
        public int field = 5;
        public List<Kind> kinds { get; set; } = [];
        public Dictionary<int, float> map { get; set; } = [];
        public Sample? inner { get; set; }
        public static int Shared { get; set; } = 9;
        bool _woken;
        public void OnDeserialized() => _woken = true;
        public bool Woken() => _woken;
    }

    [Fact]
    public void Objects_travel_by_their_public_properties()
    {
        var sample = new Sample { a = -1, b = "x\"y/\n한", kinds = [Kind.Some], map = { [3] = .5f }, inner = new() };
        var text = JsonConverter.ToJSON(sample);
        Assert.Equal("""{"a":-1,"kinds":[7],"map":{"3":0.5},"inner":{"a":0,"kinds":[],"map":{},"inner":null,"b":""},"b":"x\"y\/\n한"}""", text);
        var back = JsonConverter.ToObject<Sample>(text)!;
        Assert.Equal((-1, sample.b, Kind.Some, .5f, true, true), (back.a, back.b, back.kinds[0], back.map[3], back.Woken(), back.inner!.Woken()));
    }

    [Fact]
    public void A_list_of_bundles_is_kept()
    {
        var kept = new AssetBundleControl();
        kept.Add(new() { URL = "http://x/a", File = "a", Crc = uint.MaxValue, Contents = { new() { File = "b.png", Name = "b" } } });
        kept.Save("bundles.json");
        var back = new AssetBundleControl();
        back.Load("bundles.json");
        Assert.Equal((1, uint.MaxValue, "b"), (back.Get("a")!.Version, back.Get("a")!.Crc, back.Get("a")!.Contents[0].Name));
        Assert.Null(back.Get("b"));
    }

    [Fact]
    public void Reading_is_lenient()
    {
        Assert.Equal([1, 2], JsonConverter.ToObject<List<int>>(" [ 1 , 2 , ] and more")!);
        Assert.Equal((3, "Aé"), (JsonConverter.ToObject<Sample>("""{"zz":[{}],"a":3}""")!.a, JsonConverter.ToObject<Sample>("""{"b":"\u0041\u00e9"}""")!.b));
        Assert.Null(JsonConverter.ToObject<Sample>("""{"inner":null}""")!.inner);
    }

    [Theory]
    [InlineData("x", "unhandled json start character")]
    [InlineData("[nul]", "unhandled null string")]
    [InlineData("[trve]", "unhandled boolean string")]
    [InlineData("""{"a" 1}""", "unhandled character in dictonary")]
    [InlineData("[1]", "unmatched type Game.Tests.Json+Sample ARRAY")]
    [InlineData("""{"a":1""", "ends too early")]
    [InlineData("""{"b":"x""", "ends too early")]
    public void What_cannot_be_read_says_why(string text, string why) =>
        Assert.Contains(why, Assert.Throws<FormatException>(() => JsonConverter.ToObject<Sample>(text)).Message);

    [Fact]
    public void Nesting_without_end_is_refused() => Assert.Throws<FormatException>(() => JsonConverter.ToJsonObject(new string('[', 100_000)));
}
