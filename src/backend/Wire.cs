using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.RegularExpressions;
using Common;

namespace Backend;

/// <summary>The JSON text of requests and replies. Numbers stay as they were written, so that none loses a digit.</summary>
static partial class Wire
{
    public const int Largest = 4 << 20;

    public static readonly JsonSerializerOptions Options = new()
    {
        MaxDepth = 128,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    static readonly JsonDocumentOptions Strict = new() { MaxDepth = 64, AllowDuplicateProperties = false };

    /// <summary>Null when the text is no JSON object, scrambled or not.</summary>
    public static JsonElement? ReadRequest(string body)
    {
        if (Scrambler.IsScrambled(body)) body = Scrambler.Decrypt(body);
        try { return JsonElement.Parse(Repaired(body), Strict) is { ValueKind: JsonValueKind.Object } request ? request : null; }
        catch (Exception e) when (e is JsonException or ArgumentException) { return null; }
    }

    public static string? Text(this JsonElement record, string name) =>
        record.TryGetProperty(name, out var member) && member.ValueKind == JsonValueKind.String ? member.GetString() : null;

    /// <summary>What the back end wrote itself.</summary>
    public static JsonObject ReadStored(string json) => JsonNode.Parse(json, documentOptions: new() { MaxDepth = Options.MaxDepth })!.AsObject();
    public static string Write(object value) => JsonSerializer.Serialize(value, Options);

    /// <summary>The reply with what a handler has returned.</summary>
    public static string Answer(string kind, Call call, object answer)
    {
        var (requestId, token) = (call.Id, call.NewToken);
        if (answer is not WholeReply whole) return Reply(kind, requestId, "scriptData", answer, token, call.IsClaim);
        var reply = JsonSerializer.SerializeToNode(whole.Members, Options)!;
        reply["@class"] = kind;
        reply["requestId"] = requestId;
        if (token != null) reply["__accessToken"] = token;
        return Write(reply);
    }

    public static string Reply(string kind, string? requestId, string member, object content, string? token = null, bool isClaim = false)
    {
        var tail = (token == null ? "" : $",\"__accessToken\":{Write(token)}") + (isClaim ? ",\"claim\":true" : "");
        return $"{{\"@class\":{Write(kind)},\"requestId\":{Write(requestId ?? "")},\"{member}\":{Write(content)}{tail}}}";
    }

    // The game can write two things that JSON has not: a number that is none, and half of a character. Refused, either would keep every
    // later save of that player from being stored.
    static string Repaired(string body)
    {
        if (body.Contains("NaN") || body.Contains("Infinity"))
            body = TextOrNoNumber.Replace(body, found => found.Value[0] == '"' ? found.Value : "0");
        return body.Contains(@"\ud", StringComparison.OrdinalIgnoreCase)
            ? Escape.Replace(body, found => found.Length == 6 ? "?" : found.Value) : body;
    }

    [GeneratedRegex("""
        "(?>[^"\\]+|\\.)*"?|NaN|-?Infinity
        """, RegexOptions.Singleline)]
    private static partial Regex TextOrNoNumber { get; }

    [GeneratedRegex(@"\\ud[89ab]\w\w\\ud[c-f]\w\w|\\ud[89a-f]\w\w|\\.", RegexOptions.IgnoreCase)]
    private static partial Regex Escape { get; }
}

/// <summary>Ends a request with an error reply, and undoes what it has changed.</summary>
sealed class Refused(string word) : Exception(word)
{
    public const string Malformed = "malformed", TooLarge = "too_large", Denied = "denied", Repeated = "repeated",
        Gone = "gone", Unknown = "unknown_request";

    public static void Unless(bool holds, string word = Malformed)
    {
        if (!holds) throw new Refused(word);
    }
}

/// <summary>For the replies about accounts, which have members beside "scriptData".</summary>
sealed record WholeReply(object Members);

static class Empty
{
    /// <summary>The game expects every list that it reads to be there.</summary>
    public static readonly object[] List = [];
}
