using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Backend;

/// <summary>
/// A server's socket on the loopback address. The address is known at once and requests queue there, while the web server behind it starts
/// on another thread.
/// </summary>
public sealed class Listener : IDisposable
{
    const string Prefix = "/fn/";
    const int MostConnections = 1000, Threads = 64;

    /// <summary>Who has only half sent a request by then is cut off.</summary>
    static readonly TimeSpan Farewell = TimeSpan.FromSeconds(2);

    readonly Server _server;
    readonly Socket _socket = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    readonly Task<WebApplication> _started;

    /// <param name="port">0 takes a free one.</param>
    /// <param name="key">What every request must carry as its "code".</param>
    /// <exception cref="SocketException">The port is taken.</exception>
    public Listener(Server server, int port = 0, string? key = null)
    {
        (_server, Key) = (server, key ?? NewKey());
        _socket.Bind(new IPEndPoint(IPAddress.Loopback, port));
        _socket.Listen();
        Address = $"http://{_socket.LocalEndPoint}{Prefix}";
        _started = Task.Run(Start);
        _started.ContinueWith(failed => server.Report($"The back end could not start: {failed.Exception}"), TaskContinuationOptions.OnlyOnFaulted);
        // Opens the database and has the road of a request compiled before the game asks.
        Task.Run(() => server.Answer("TIME_SYNC", """{"eventKey":"TIME_SYNC","requestId":"0"}"""));
    }

    /// <summary>The event key is appended to it.</summary>
    public string Address { get; }
    public string Key { get; }

    public static string NewKey() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    async Task<WebApplication> Start()
    {
        // Requests wait for their turn on their threads; too few of them would keep the next request from being read.
        ThreadPool.GetMinThreads(out int threads, out int ports);
        ThreadPool.SetMinThreads(Math.Max(threads, Threads), ports);
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.Services.AddSingleton<IHostLifetime, Guest>();
        builder.WebHost.UseKestrelCore().UseSockets(sockets => sockets.CreateBoundListenSocket = _ => _socket).ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(_socket.LocalEndPoint!);
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = Wire.Largest;
            kestrel.Limits.MaxConcurrentConnections = MostConnections;
        });
        var app = builder.Build();
        app.Run(Serve);
        await app.StartAsync();
        return app;
    }

    async Task Serve(HttpContext exchange)
    {
        var (request, response) = (exchange.Request, exchange.Response);
        response.StatusCode = StatusOf(request);
        if (response.StatusCode != StatusCodes.Status200OK)
        {
            // A body that is too large to be skipped ends the connection. Untold, the client would send its next request into it.
            response.Headers.Connection = "close";
            return;
        }
        if (FileOf(request) is { } file)
        {
            await Transfer(exchange, file);
            return;
        }
        using var body = new StreamReader(request.Body, Encoding.UTF8, detectEncodingFromByteOrderMarks: false);
        var reply = Encoding.UTF8.GetBytes(_server.Answer(request.Path.Value![Prefix.Length..], await body.ReadToEndAsync(exchange.RequestAborted)));
        response.ContentType = "application/json";
        response.ContentLength = reply.Length;
        await response.Body.WriteAsync(reply, exchange.RequestAborted);
    }

    async Task Transfer(HttpContext exchange, string file)
    {
        var (request, response) = (exchange.Request, exchange.Response);
        byte[]? form = null;
        if (HttpMethods.IsPost(request.Method))
        {
            var sent = new MemoryStream();
            await request.Body.CopyToAsync(sent, exchange.RequestAborted);
            form = sent.ToArray();
        }
        (response.StatusCode, var data) = _server.Transfer(file, form, request.ContentType);
        response.ContentType = "application/octet-stream";
        response.ContentLength = data.Length;
        await response.Body.WriteAsync(data, exchange.RequestAborted);
    }

    static string? FileOf(HttpRequest request) =>
        request.Path.Value is { } path && path.StartsWith(Prefix + Server.FilesPrefix) ? path[(Prefix + Server.FilesPrefix).Length..] : null;

    // A web page can post to this machine too, but not without its Origin, and under a name of its own it sends that name as the Host.
    int StatusOf(HttpRequest request)
    {
        bool known = CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes($"{request.Query["code"]}"), Encoding.UTF8.GetBytes(Key));
        if (!known || request.Host.Host is not ("127.0.0.1" or "localhost") || request.Headers.ContainsKey("Origin"))
            return StatusCodes.Status403Forbidden;
        bool isFile = FileOf(request) != null;
        if (!(HttpMethods.IsPost(request.Method) || isFile && HttpMethods.IsGet(request.Method)) || request.Path.Value?.StartsWith(Prefix) != true)
            return StatusCodes.Status404NotFound;
        if (!isFile && request.ContentType?.Split(';')[0] != "application/json") return StatusCodes.Status415UnsupportedMediaType;
        return request.ContentLength > Wire.Largest ? StatusCodes.Status413PayloadTooLarge : StatusCodes.Status200OK;
    }

    /// <summary>Lets the requests that are under way end.</summary>
    public void Dispose() => Task.Run(async () =>
    {
        await using var app = await _started;
        using var patience = new CancellationTokenSource(Farewell);
        await app.StopAsync(patience.Token);
    }).Wait();

    /// <summary>Leaves the signals that end a process to the program.</summary>
    sealed class Guest : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken stop) => Task.CompletedTask;
        public Task StopAsync(CancellationToken stop) => Task.CompletedTask;
    }
}
