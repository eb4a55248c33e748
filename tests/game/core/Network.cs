using System.Net;
using Engine;

namespace Game.Tests;

/// <summary>
/// Stands in for the world outside while it lives, and for the player's folder: answers by address, null for none, and notes what it was asked.
/// </summary>
sealed class Network : HttpMessageHandler
{
    readonly string _folder = Directory.CreateTempSubdirectory("sunmere").FullName;
    readonly Func<Uri, byte[]?> _answer;

    public readonly List<string> Asked = [];

    public Network(Func<Uri, byte[]?> answer)
    {
        _answer = answer;
        Web.Handler = this;
        Storage.Use(_folder);
    }

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        Asked.Add(request.RequestUri!.AbsoluteUri);
        var body = _answer(request.RequestUri);
        return Task.FromResult(new HttpResponseMessage(body == null ? HttpStatusCode.NotFound : HttpStatusCode.OK) { RequestMessage = request, Content = new ByteArrayContent(body ?? []) });
    }

    protected override void Dispose(bool disposing)
    {
        if (!disposing) return;
        Web.Handler = new SocketsHttpHandler();
        Storage.Use("");
        Directory.Delete(_folder, recursive: true);
    }
}
