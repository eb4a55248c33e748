using System.Net.Http.Headers;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Sunmere;

/// <summary>A player as the back end sees him: requests as JSON text, without a game behind them.</summary>
/// <param name="post">Takes an event key and a body, and gives the text of the reply.</param>
sealed class WirePlayer(string name, Func<string, string, string> post)
{
    long _requests;

    public Func<string, string, string> Post { get; set; } = post;
    public string Id { get; private set; } = "";
    public string? Token { get; set; }
    public string Secret => "the installation of " + name;

    /// <summary>Posts over HTTP, as the game does.</summary>
    public static Func<string, string, string> Over(HttpClient client, string address, string key) => (eventKey, body) =>
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, $"{address}{eventKey}?code={key}&clientId=client");
        request.Content = new StringContent(body, new MediaTypeHeaderValue("application/json"));
        using var response = client.Send(request).EnsureSuccessStatusCode();
        return new StreamReader(response.Content.ReadAsStream()).ReadToEnd();
    };

    public WirePlayer SignIn()
    {
        var check = Reply("AUTHENTIC_CHECK", Body("AUTHENTIC_CHECK", new { deviceUniqueIdentifier = Secret, playerID = Id }));
        Token = (string?)check["__accessToken"];
        Id = (string)Ask("ACCOUNT_DETAIL", new { createNewPlayer = 1 })["playerID"]!;
        return this;
    }

    /// <param name="attributes">An object, or its JSON text.</param>
    public string Body(string eventKey, object? attributes = null)
    {
        var members = (attributes as string ?? JsonSerializer.Serialize(attributes ?? new { })).Trim()[1..^1];
        var token = Token == null ? "" : $",\"__accessToken\":\"{Token}\"";
        var id = $"638712000000000000_{Interlocked.Increment(ref _requests)}";
        return $$"""{"@class":".LogEventRequest","eventKey":"{{eventKey}}",{{members}}{{(members == "" ? "" : ",")}}"requestId":"{{id}}"{{token}}}""";
    }

    public JsonNode Reply(string eventKey, string body) => JsonNode.Parse(Post(eventKey, body))!;

    /// <summary>The "scriptData" of a request that must succeed.</summary>
    public JsonNode Ask(string eventKey, object? attributes = null)
    {
        var reply = Reply(eventKey, Body(eventKey, attributes));
        return reply["scriptData"] ?? throw new InvalidOperationException($"{eventKey} was refused: {reply["error"]}");
    }

    /// <summary>The word with which a request is refused; null when it succeeds.</summary>
    public string? Error(string eventKey, object? attributes = null) => (string?)Reply(eventKey, Body(eventKey, attributes))["error"]?["error"];

    public static object Batch(params object[] packets) => new { Data = new { list = packets } };
    public static object Whole(string key, object data) => new { Type = 1, Key = key, Data = data };

    public void Save(params object[] packets) => Ask("USER_SET", Batch(packets));
    public JsonNode Part(string key) => Load(key)["result"]![0]!["Data"]!;
    /// <summary>The prices that a game would take off the record after loading it.</summary>
    public List<(int Id, int Count)> Unpaid() =>
        [.. Load("USER_Info")["unpaid"]!.AsArray().Select(price => ((int)price!["id"]!, (int)price["count"]!))];
    JsonNode Load(string key) => Ask("LOAD_USER_3", new { Data = new { list = new[] { new { key, value = new { } } } } });
    public void SendMail(int value) => Ask("REWARD_ADD_TO_QUEUE_02", new { rewards = new[] { new { itemID = 10002, value } } });
    public JsonArray Mailbox() => Ask("REWARD_GET_ALL_FROM_QUEUE")["items"]!.AsArray();
}
