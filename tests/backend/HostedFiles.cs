using System.Text;
using System.Text.Json.Nodes;
using SkiaSharp;
using Sunmere;

namespace Backend.Tests;

/// <summary>Pictures that players put into the back end, and what its operator offers.</summary>
public sealed class HostedFiles : Host
{
    const string Boundary = "------word";

    (int Status, JsonNode? Answer) Upload(string address, byte[] data, string name = "me.png")
    {
        byte[] form =
        [
            .. Encoding.UTF8.GetBytes($"--{Boundary}\r\nContent-Disposition: form-data; name=\"file\"; filename=\"{name}\";\r\nContent-Type: image/png\r\n\r\n"),
            .. data, .. Encoding.UTF8.GetBytes($"\r\n--{Boundary}--\r\n"),
        ];
        var (status, answer) = Server.Transfer(address[Server.FilesPrefix.Length..], form, "multipart/form-data; boundary=" + Boundary);
        return (status, answer.Length == 0 ? null : JsonNode.Parse(answer));
    }

    static JsonNode Whole(WirePlayer player, string key, object attributes) => player.Reply(key, player.Body(key, attributes));
    static string Place(WirePlayer player, object? uploadData = null) => (string)Whole(player, "FILE_UPLOAD", new { uploadData })["url"]!;

    [Fact]
    public void A_picture_is_taken_once_and_stays_its_owners()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        string address = Place(mia);
        var (status, answer) = Upload(address, Picture());
        var upload = new { uploadId = (string)answer!["uploadId"]! };
        Assert.Equal((200, 404), (status, Upload(address, Picture()).Status));
        string own = (string)Whole(mia, "FILE_UPLOADED", upload)["url"]!;
        Assert.Equal(Picture(), Server.Transfer(own[Server.FilesPrefix.Length..]).Data);
        Assert.Equal("denied", ben.Error("FILE_UPLOADED", upload));
        Assert.Equal("denied", ben.Error("USER_UpdatePhoto", new { _photo_id = upload.uploadId }));

        mia.Ask("USER_UpdatePhoto", new { _photo_id = upload.uploadId });
        Assert.Equal(Picture().Length, (int)Whole(ben, "FILE_DOWNLOAD", new { shortCode = mia.Id + "_picture" })["size"]!);
    }

    [Fact]
    public void What_is_no_plain_picture_is_refused()
    {
        var player = Player();
        (byte[] Data, string Name, int Status)[] cases =
        [
            (Picture(), "../me.png", 400),
            (Picture(), "a/me.png", 400),
            ("<html>"u8.ToArray(), "me.png", 400),
            (new byte[(2 << 20) + 1], "me.png", 413),
            (Heavy(), "me.png", 400),
        ];
        Assert.Equal(cases.Select(one => one.Status), cases.Select(one => Upload(Place(player), one.Data, one.Name).Status));
        Assert.Equal(404, Upload("files/guessed", Picture()).Status);
        Assert.Equal(400, Server.Transfer("guessed", Picture(), "multipart/form-data; boundary=" + new string('x', 5000)).Status);
        Assert.All(new object[] { "photos/../../me.png", 7 }, path => Assert.Equal("malformed", player.Error("FILE_UPLOAD", new { uploadData = new { path } })));
    }

    /// <summary>A small JPEG that says it is 22,000 by 22,000.</summary>
    static byte[] Heavy()
    {
        var data = Picture(format: SKEncodedImageFormat.Jpeg);
        int size = data.AsSpan().IndexOf((ReadOnlySpan<byte>)[0xFF, 0xC0]) + 5;
        ((ReadOnlySpan<byte>)[0x55, 0xF0, 0x55, 0xF0]).CopyTo(data.AsSpan(size));
        return data;
    }

    [Fact]
    public void Only_the_pixels_of_a_picture_are_kept()
    {
        var player = Player();
        string id = (string)Upload(Place(player), [.. Picture(), .. "and a secret"u8]).Answer!["uploadId"]!;
        string url = (string)Whole(player, "FILE_UPLOADED", new { uploadId = id })["url"]!;
        Assert.Equal(Picture(), Server.Transfer(url[Server.FilesPrefix.Length..]).Data);
    }

    [Fact]
    public void A_path_belongs_to_whoever_used_it_first()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        var path = new { path = "photos/beach.png" };
        string late = Place(ben, path);         // both ask before either has sent anything
        Upload(Place(mia, path), Picture());
        Assert.Equal(400, Upload(late, Picture(99)).Status);
        Assert.Equal("denied", ben.Error("FILE_UPLOAD", new { uploadData = path }));
        Upload(Place(mia, path), Picture(80));
        Assert.Equal(Picture(80).Length, (int)Whole(ben, "FILE_DOWNLOAD", new { shortCode = path.path })["size"]!);
    }

    [Fact]
    public void Nobody_takes_the_name_of_a_portrait_or_of_the_operators_files()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Write("offers/common_resource/1/models/a.model", "one");
        string early = Place(mia, new { path = "notices/now.png" });      // asked for before the operator had such a folder
        Write("offers/notices/now.png", "the operator's");
        Server.Downloads = new(PathOf("offers"));
        Assert.Equal(400, Upload(early, Picture()).Status);
        foreach (var path in (string[])[ben.Id + "_picture", "common_resource", "notices/other.png"])
            Assert.NotNull(mia.Error("FILE_UPLOAD", new { uploadData = new { path } }));
        string url = (string)Whole(ben, "FILE_DOWNLOAD", new { shortCode = "notices/now.png" })["url"]!;
        Assert.Equal("the operator's"u8, Server.Transfer(url[Server.FilesPrefix.Length..]).Data);
    }

    [Fact]
    public void A_player_keeps_a_bounded_number_of_pictures()
    {
        var player = Player();
        var ids = Enumerable.Range(0, 25).Select(_ =>
        {
            Now = Now.AddSeconds(1);
            return (string)Upload(Place(player), Picture()).Answer!["uploadId"]!;
        }).ToList();
        Assert.Equal(20, ids.Count(id => player.Error("FILE_UPLOADED", new { uploadId = id }) == null));
        Assert.Null(player.Error("FILE_UPLOADED", new { uploadId = ids[^1] }));
    }

    [Fact]
    public void The_highest_version_is_offered_and_nothing_outside()
    {
        var player = Player();
        Assert.False((bool)player.Ask("DOWNLOADABLE_GET_ID")["result"]!);
        Write("offers/gamedatabase/2/tables/a.tsv", "two");
        Write("offers/gamedatabase/10/tables/a.tsv", "ten");
        Write("offers/building_event/1/models/a.model", "one");
        Write("secret.txt", "secret");
        Server.Downloads = new(PathOf("offers"));
        var newest = player.Ask("DOWNLOADABLE_GET_ID");
        Assert.Equal((10, true), ((int)newest["version"]!, (bool)newest["assetbundle_result"]!));
        Assert.Equal(200, Server.Transfer(((string)newest["url"]!)[Server.FilesPrefix.Length..]).Status);
        Assert.Equal(404, Server.Transfer("../secret.txt").Status);
        Assert.Equal("gone", player.Error("FILE_DOWNLOAD", new { shortCode = "../secret.txt" }));
    }

    [Fact]
    public void An_older_letter_is_paid_once()
    {
        var player = Player();
        player.Ask("SEND_MAIL", new { _reward_id = 10002, _reward_count = 50 });
        int Receive(long index) => (int)player.Ask("RECEIVE_MAIL", new { _index = index, _time = 0 })["return_code"]!;
        Assert.Equal([2, 0, 1], new[] { Receive(9), Receive(1), Receive(1) });
        Assert.Empty(player.Ask("RECEIVE_MAIL_ALL", new { _index_list = new[] { 1 } })["success_list"]!.AsArray());
    }
}
