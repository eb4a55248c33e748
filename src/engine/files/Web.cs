namespace Engine;

/// <summary>What a web address answered, and the address that answered in the end, after redirects.</summary>
public sealed record WebReply(string Address, byte[] Body);

/// <summary>Requests to the world outside, awaited on the game's thread.</summary>
public static class Web
{
    const int LargestAnswer = 16 << 20;

    static HttpClient _client = Through(new SocketsHttpHandler());

    /// <summary>Where requests go instead of the network: a server in the same process, or a test.</summary>
    public static HttpMessageHandler Handler { set => _client = Through(value); }

    static HttpClient Through(HttpMessageHandler handler) =>
        new(handler) { Timeout = TimeSpan.FromSeconds(30), MaxResponseContentBufferSize = LargestAnswer };

    /// <summary>Gets a page or picture; null when the address is no web address, cannot be reached or answers with an error.</summary>
    public static async Task<WebReply?> Get(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https")) return null;
        try
        {
            using var answer = await _client.GetAsync(uri);
            if (!answer.IsSuccessStatusCode) return null;
            return new(answer.RequestMessage?.RequestUri?.AbsoluteUri ?? uri.AbsoluteUri, await answer.Content.ReadAsByteArrayAsync());
        }
        catch (Exception e) when (e is HttpRequestException or TaskCanceledException)
        {
            // Addresses may carry keys: they stay out of the log.
            Log.Warning($"{uri.Host} cannot be reached: {e.Message}");
            return null;
        }
    }
}
