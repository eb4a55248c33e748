using System.Net;
using System.Text;

namespace Engine;

/// <summary>The answer of a server in this process.</summary>
public readonly record struct HttpAnswer(int Status, string Text);

/// <summary>A fetched file, with the address it came from in the end.</summary>
public sealed record Download(byte[] Data, string Address)
{
    public string Text => Encoding.UTF8.GetString(Data);
}

/// <summary>
/// Requests over the net. Each is answered exactly once, on the game's thread: by what was asked for, or by an
/// <see cref="HttpRequestException"/> when there is no connection, no answer in time, or a status of 400 and more.
/// </summary>
public static class Http
{
    const int Largest = 64 << 20;
    static readonly TimeSpan UsualSilence = TimeSpan.FromSeconds(20);

    /// <summary>For how long a file may bring nothing before its line counts as dead. One that keeps coming may take any time.</summary>
    public static TimeSpan Silence { get; set; } = UsualSilence;

    // The player's proxy leads into the net, and not back to this machine, where the game's own back end is.
    static readonly HttpClient Near = Make(proxy: false), Far = Make(proxy: true);
    static string? _prefix;
    static Func<string, string, Task<HttpAnswer>>? _server;
    static Func<string, byte[]?, string?, (int Status, byte[] Data)>? _files;

    /// <summary>For how many seconds of the game's clock an answer of this process is on its way, in a run that nobody sees.</summary>
    public static double Delay { get; set; }

    /// <summary>
    /// Answers every address that begins like this in this process, as text all the same. The server is given the rest of the address and
    /// the body, on another thread.
    /// </summary>
    /// <param name="files">Answers in its place for files: fetched ones, and posted ones with their type.</param>
    public static void Serve(string prefix, Func<string, string, Task<HttpAnswer>> server,
        Func<string, byte[]?, string?, (int Status, byte[] Data)>? files = null) => (_prefix, _server, _files) = (prefix, server, files);

    static HttpClient Make(bool proxy) =>
        new(new HttpClientHandler { UseProxy = proxy }) { Timeout = Timeout.InfiniteTimeSpan, MaxResponseContentBufferSize = Largest };

    static HttpClient ClientFor(string address) => new Uri(address).IsLoopback ? Near : Far;

    /// <summary>Posts bytes and gives back those of the answer.</summary>
    public static Task<byte[]> Post(string address, byte[] data, string contentType, int timeout = 0) => Ask(address, timeout, async stop =>
    {
        if (IsLocal(address) && _files != null) return AskFiles(address, data, contentType);
        using var body = new ByteArrayContent(data);
        body.Headers.ContentType = System.Net.Http.Headers.MediaTypeHeaderValue.Parse(contentType);
        using var answer = await ClientFor(address).PostAsync(address, body, stop);
        answer.EnsureSuccessStatusCode();
        return await answer.Content.ReadAsByteArrayAsync(stop);
    });

    /// <summary>Posts a JSON text and gives back the text of the answer.</summary>
    /// <param name="timeout">In whole seconds; 0 waits for ever.</param>
    public static Task<string> Post(string address, string json, int timeout = 0) => Ask(address, timeout, async stop =>
    {
        if (IsLocal(address)) return await AskServer(address, json);
        using var body = new StringContent(json, Encoding.UTF8);
        body.Headers.ContentType = new("application/json");
        using var answer = await ClientFor(address).PostAsync(address, body, stop);
        answer.EnsureSuccessStatusCode();
        return await answer.Content.ReadAsStringAsync(stop);
    });

    /// <summary>Fetches a file; the progress from 0 to 1 is told on the game's thread.</summary>
    public static Task<Download> Get(string address, Action<float>? progress = null, int timeout = 0) => Ask(address, timeout, async stop =>
    {
        if (IsLocal(address) && _files != null) return new(AskFiles(address, null, null), address);
        if (IsLocal(address)) return new(Encoding.UTF8.GetBytes(await AskServer(address, "")), address);
        using var answer = await ClientFor(address).GetAsync(address, HttpCompletionOption.ResponseHeadersRead, stop).WaitAsync(Silence, stop);
        answer.EnsureSuccessStatusCode();
        using var from = await answer.Content.ReadAsStreamAsync(stop);
        var data = new MemoryStream();
        var part = new byte[1 << 16];
        float told = 0;
        for (int read; (read = await from.ReadAsync(part, stop).AsTask().WaitAsync(Silence, stop)) > 0;)
        {
            data.Write(part, 0, read);
            if (data.Length > Largest) throw new HttpRequestException("The file is too large");
            if (progress == null || answer.Content.Headers.ContentLength is not { } length
                || (float)data.Length / length is var done && done < 1 && done < told + .01f) continue;
            told = done;
            World.Post(() => progress(done));
        }
        return new Download(data.ToArray(), answer.RequestMessage!.RequestUri!.ToString());
    });

    static bool IsLocal(string address) => _prefix != null && address.StartsWith(_prefix, StringComparison.Ordinal);

    static async Task<string> AskServer(string address, string body)
    {
        var (status, text) = await _server!(address[_prefix!.Length..], body);
        return status < 400 ? text : throw Refusal(status);
    }

    static byte[] AskFiles(string address, byte[]? body, string? contentType)
    {
        var (status, data) = _files!(address[_prefix!.Length..], body, contentType);
        return status < 400 ? data : throw Refusal(status);
    }

    static HttpRequestException Refusal(int status) => new($"The server answered {status}", null, (HttpStatusCode)status);

    static Task<T> Ask<T>(string address, int timeout, Func<CancellationToken, Task<T>> exchange)
    {
        var answer = new TaskCompletionSource<T>();
        // A run that nobody sees repeats exactly: its own server then answers one request after another, each in the frame after it was sent.
        if (Window.Mode != WindowMode.Shown && IsLocal(address)) World.Post(() => GiveLate(Task.Run(Exchange), Time.RealNow + Delay));
        else Task.Run(Exchange).ContinueWith(done => World.Post(() => answer.SetFromTask(done)), TaskScheduler.Default);
        return answer.Task;

        void GiveLate(Task<T> done, double due)
        {
            ((IAsyncResult)done).AsyncWaitHandle.WaitOne();
            if (Time.RealNow < due) World.Post(() => GiveLate(done, due));
            else answer.SetFromTask(done);
        }

        async Task<T> Exchange()
        {
            using var stop = new CancellationTokenSource();
            try { return await exchange(stop.Token).WaitAsync(timeout > 0 ? TimeSpan.FromSeconds(timeout) : Timeout.InfiniteTimeSpan); }
            catch (TimeoutException) { throw new HttpRequestException("No answer in time"); }
            catch (Exception e) when (e is not HttpRequestException) { throw new HttpRequestException(e.Message, e); }
            finally { stop.Cancel(); }
        }
    }

    internal static void Reset() => (_prefix, _server, _files, Delay, Silence) = (null, null, null, 0, UsualSilence);
}
