using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// What the game sends until it is answered, be it after a restart, bears a code. It is carried out once: whoever asks again gets the first
/// answer.
/// </summary>
static class Once
{
    /// <summary>The part of the record in which such requests wait.</summary>
    const string Outbox = "USER_Outbox";
    const string Code = "__once";
    const int LongestCode = 64, LongestAnswer = 2000, Remembered = 100;

    // Before, three families noted codes of their own, under which something may still wait. The name has it run after theirs.
    [Migration("repeats", 1)]
    const string Tables = """
        CREATE TABLE answered (player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, code TEXT NOT NULL, answer TEXT NOT NULL,
            PRIMARY KEY (player, code));
        INSERT OR IGNORE INTO answered SELECT player, data ->> 'number', '{}' FROM doc WHERE kind = 'shard_batch';
        INSERT OR IGNORE INTO answered SELECT player, data ->> 'code', '{}' FROM doc WHERE kind = 'mail_code';
        INSERT OR IGNORE INTO answered SELECT player, code, '{}' FROM quest_box WHERE code IS NOT NULL;
        DELETE FROM doc WHERE kind IN ('shard_batch', 'mail_code');
        """;

    public static object Answer(Call call, JsonElement request, Handler handler)
    {
        if (call.Me == "" || CodeOf(call, request) is not { } code) return handler.Answer(call, request);
        if (AnswerTo(call, code) is { } first) return Wire.ReadStored(first);
        object answer = handler.Answer(call, request);
        if (answer is Aside) return answer;
        string text = Wire.Write(answer);
        Refused.Unless(code.Length <= LongestCode && text.Length <= LongestAnswer, Refused.TooLarge);
        call.Store.Run("INSERT INTO answered VALUES (?1, ?2, ?3)", call.Me, code, text);
        call.Store.Run("""
            DELETE FROM answered WHERE rowid IN (SELECT rowid FROM answered WHERE player = ?1 ORDER BY rowid DESC LIMIT -1 OFFSET ?2)
            """, call.Me, Remembered);
        return answer;
    }

    /// <summary>
    /// A game of the version before, which plays on while its host updates, has another word for it in each family. In a mail the same word may
    /// name what the back end owes, and that name comes again.
    /// </summary>
    static string? CodeOf(Call call, JsonElement request) => request.Text(Code) ?? request.Text("eventKey") switch
    {
        "BUILDING_SHARD" => request.Text("batch"),
        "CLAN_TASK_EVENTS" => request.Text("code"),
        "REWARD_ADD_TO_QUEUE_02" when request.Text("code") is { } code && !Claims.IsOwed(call, code) => code,
        _ => null,
    };

    /// <summary>The batch of shards that came last from such a game. It asks for that when it loads them.</summary>
    public static string? LastBatch(Call call) => call.Store.Text(
        "SELECT code FROM answered WHERE player = ?1 AND code GLOB '[0-9]*-[0-9]*' ORDER BY rowid DESC LIMIT 1", call.Me);

    static string? AnswerTo(Call call, string? code) =>
        call.Store.Text("SELECT answer FROM answered WHERE player = ?1 AND code = ?2", call.Me, code);

    /// <summary>Strikes off what has been carried out: the last game ended before it could.</summary>
    public static void BringUpToDate(Call call, Records.Part part)
    {
        if (part.Key != Outbox || part.Data["list"] is not JsonArray waiting) return;
        if (waiting.RemoveAll(request => AnswerTo(call, Records.Value<string>(request?[Code])) != null) > 0) part.Save(call);
    }
}
