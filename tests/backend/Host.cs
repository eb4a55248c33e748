using System.Text.Json.Nodes;
using SkiaSharp;
using Sunmere;

namespace Backend.Tests;

/// <summary>A back end with an empty database, a small starting record and a clock that the test moves.</summary>
public abstract class Host : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("sunmere").FullName;
    /// <summary>Neighbours do more or less by the ids that are drawn, so each run draws the same.</summary>
    readonly Random _chance = new(1);

    protected Host()
    {
        Write("players/level1.json", """{"USER_Info": {"rank": 8, "cash": 250}}""");
        Write("system/TownGlobalSetting.xml",
            "<asset nickname_change_cost='200' private_capacity_start='2' private_capacity_total='4'"
            + " private_capacity_extend_cash='20' private_fee='0.3'"
            + " private_receive_cool_time='240' private_register_cancel_cool_time='60'"
            + " month_subscribe_max_day='30' box_storage_start_count='2'"
            + " default_slot_count='1' max_slot_count='2' total_friend='3'/>");
        Write("remote/operator/calendar.tsv", "String\nKind");
        Restart();
    }

    protected Server Server { get; private set; } = null!;
    protected DateTime Now { get; set; } = new(2027, 3, 10, 10, 0, 0, DateTimeKind.Utc);
    /// <summary>By how much that clock leads the machine's date.</summary>
    protected TimeSpan Lead { get; set; }
    protected long Epoch => new DateTimeOffset(Now).ToUnixTimeMilliseconds();
    protected List<string> Reports { get; } = [];
    protected string Database => Path.Combine(_folder, "backend.db");

    protected string PathOf(string file) => Path.Combine(_folder, file);

    protected void Write(string file, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(PathOf(file))!);
        File.WriteAllText(PathOf(file), text);
    }

    protected void AddSetting(string element)
    {
        string file = Path.Combine(_folder, "system", "TownGlobalSetting.xml");
        File.WriteAllText(file, File.ReadAllText(file).Replace("/>", $">{element}</asset>"));
    }

    protected void Restart()
    {
        Server?.Dispose();
        Server = new(Database, _folder) { Clock = () => Now, Lead = () => Lead, Chance = _chance.NextBytes, Report = Reports.Add };
    }

    private protected WirePlayer Stranger(string name) => new(name, (key, body) => Server.Answer(key, body));
    private protected WirePlayer Player(string name = "Mia") => Stranger(name).SignIn();

    public static byte[] Picture(int side = 8, SKEncodedImageFormat format = SKEncodedImageFormat.Png)
    {
        using var pixels = new SKBitmap(new SKImageInfo(side, side, SKColorType.Rgba8888, SKAlphaType.Premul, SKColorSpace.CreateSrgb()));
        pixels.Erase(SKColors.SeaGreen);
        using var file = pixels.Encode(format, 90);
        return file.ToArray();
    }

    /// <summary>JSON with single quotes.</summary>
    public static string Json(string text) => text.Replace('\'', '"');
    public static void Same(string wanted, JsonNode? got) => Assert.Equal(JsonNode.Parse(Json(wanted))!.ToJsonString(), got?.ToJsonString());

    public void Dispose()
    {
        Server.Dispose();
        Directory.Delete(_folder, recursive: true);
        Assert.Empty(Reports);
    }
}
