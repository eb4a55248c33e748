using System.Diagnostics;
using System.Net.Http.Headers;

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
