using System.Net;
using Engine;

namespace Game.Tests;

/// <summary>
/// A small web server and an empty folder for the game's files, while it lives. It answers by path, null for "not found", and notes what
/// it was asked.
/// </summary>
sealed class Network : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("sunmere").FullName;
    readonly HttpListener _listener = new();

    public readonly string Address = $"http://localhost:{Sunmere.FreePort.Find()}/";
    public readonly List<string> Asked = [];

    public Network(Func<string, byte[]?> answer)
    {
        _listener.Prefixes.Add(Address);
        _listener.Start();
        _ = Serve(answer);
        Storage.Root = _folder;
    }

    async Task Serve(Func<string, byte[]?> answer)
    {
        while (_listener.IsListening)
        {
            HttpListenerContext asked;
            try { asked = await _listener.GetContextAsync(); }
            catch (Exception) when (!_listener.IsListening) { return; }
            var path = asked.Request.Url!.AbsolutePath;
            var body = answer(path);
            lock (Asked) Asked.Add(path);
            asked.Response.StatusCode = body == null ? 404 : 200;
            asked.Response.Close(body ?? [], willBlock: false);
        }
    }

    /// <summary>Runs frames until something has happened.</summary>
    public static void Until(Func<bool> happened)
    {
        for (var end = DateTime.UtcNow.AddSeconds(10); !happened(); Thread.Sleep(1))
        {
            Assert.True(DateTime.UtcNow < end, "It does not happen");
            World.Step();
        }
    }

    public void Dispose()
    {
        _listener.Close();
        Storage.Root = "";
        Directory.Delete(_folder, recursive: true);
    }
}
