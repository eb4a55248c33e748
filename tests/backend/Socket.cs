using System.Diagnostics;
using System.Net.Http.Headers;
using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Socket : Host
{
    [Fact]
    public void The_socket_serves_the_game_and_no_web_page()
    {
        using var listener = new Listener(Server);
        using var client = new HttpClient();
        int[] statuses =
        [
            Status(_ => { }),
            Status(request => request.RequestUri = new(listener.Address + "TIME_SYNC?code=guessed")),
            Status(request => request.Headers.Add("Origin", "https://example.org")),
            Status(request => request.Headers.Host = "example.org"),
            Status(request => request.Content!.Headers.ContentType = new("text/plain")),
            Status(request => request.Method = HttpMethod.Put),
        ];
        Assert.Equal([200, 403, 403, 403, 415, 404], statuses);

        int Status(Action<HttpRequestMessage> spoil)
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, $"{listener.Address}TIME_SYNC?code={listener.Key}");
            request.Content = new StringContent(Stranger("page").Body("TIME_SYNC"), new MediaTypeHeaderValue("application/json"));
            spoil(request);
            using var response = client.Send(request);
            return (int)response.StatusCode;
        }
    }

    [Fact]
    public async Task A_picture_travels_both_ways()
    {
        using var listener = new Listener(Server);
        using var client = new HttpClient();
        var mia = new WirePlayer("Mia", WirePlayer.Over(client, listener.Address, listener.Key)).SignIn();
        string Address(string key, object attributes) => $"{listener.Address}{mia.Reply(key, mia.Body(key, attributes))["url"]}?code={listener.Key}";
        using var form = new MultipartFormDataContent { { new ByteArrayContent(Picture()), "file", "me.png" } };
        var stop = TestContext.Current.CancellationToken;
        using var taken = await client.PostAsync(Address("FILE_UPLOAD", new { }), form, stop);
        string uploadId = (string)JsonNode.Parse(await taken.Content.ReadAsStringAsync(stop))!["uploadId"]!;
        Assert.Equal(Picture(), await client.GetByteArrayAsync(Address("FILE_UPLOADED", new { uploadId }), stop));
    }

    [Fact]
    public void A_tenth_of_the_bench_loses_nothing_and_lets_nothing_through()
    {
        var program = AppContext.BaseDirectory.Replace(Path.Combine("tests", "backend"), Path.Combine("src", "sunmere")) + "sunmere.dll";
        using var bench = Process.Start(
            new ProcessStartInfo("dotnet", [program, "bench", "backend", "share=0.1", "--untimed"]) { RedirectStandardOutput = true })!;
        var said = bench.StandardOutput.ReadToEnd();
        bench.WaitForExit();
        Assert.True(bench.ExitCode == 0 && said.Contains("backend.kills 20 ") && said.Contains("backend.hostile 10000 "), said);
    }
}
