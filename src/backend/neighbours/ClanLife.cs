using System.Text.Json.Nodes;
using Common;

namespace Backend;

/// <summary>
/// What the neighbours say in the chats of their clans: a row of content/neighbours/lines.tsv. The first row is said
/// by the translator, who knows the others in both languages and nothing else. Those of notices.tsv are written to a whole
/// clan, the first when somebody new has come.
/// </summary>
[Table("ID")]
sealed class ChatLine
{
    [Column("ID")] public int id = 0;
    [Column("English")] public string english = "";
    [Column("Korean")] public string korean = "";

    public string In(bool inKorean) => inKorean ? korean : english;
}

/// <summary>The neighbours in their clans.</summary>
static class ClanLife
{
    const long BetweenLines = Calendar.Day / 3, Remembered = 3 * Calendar.Day;

    /// <summary>One moment of each day, the same for all members of a clan.</summary>
    public static IEnumerable<long> Moments(Meanwhile meanwhile, string clan, string purpose)
    {
        for (long start = meanwhile.From - meanwhile.From % Calendar.Day; start <= meanwhile.To; start += Calendar.Day)
        {
            long moment = start + Luck.Of(purpose, clan, start).Between(0, Calendar.Day - 1);
            if (moment > meanwhile.From && moment <= meanwhile.To) yield return moment;
        }
    }

    /// <summary>
    /// Three lines a day, taken from the table one after another, so that none comes again before all others. Who
    /// joins a clan finds what has been said in the last days.
    /// </summary>
    [Habit]
    static void Chat(Call call, Meanwhile meanwhile)
    {
        if (Clans.Mine(call)?.Clan is not { } clan) return;
        var lines = call.Server.Content.ChatLines.FindAll(line => line.id > 0);
        var mates = Clans.MembersOf(call, clan).FindAll(member => Neighbours.Find(call, member.Player) != null);
        if (lines.Count == 0 || mates.Count == 0) return;

        bool inKorean = Clans.SpeaksKorean(call, clan);
        string path = ChatTree.Chat(clan, ChatNode.Posts);
        for (long turn = (meanwhile.To - Remembered) / BetweenLines; turn * BetweenLines <= meanwhile.To; turn++)
        {
            long moment = turn * BetweenLines + Luck.Of("chat", clan, turn).Between(0, BetweenLines - 1);
            var present = mates.FindAll(member => call.MomentOf(member.Joined) <= moment);
            if (moment > meanwhile.To || present.Count == 0 || ChatTree.IsTaken(call, path, moment)) continue;
            var speaker = Luck.Of("speaker", clan, turn).Pick(present);
            int line = (int)((turn + Luck.Of("first line", clan).Below(lines.Count)) % lines.Count);
            ClanChat.Say(call.As(speaker.Player, moment), clan, lines[line].In(inKorean));
        }
    }

    /// <summary>The translation comes as news to the caller. What the translator does not know he says so.</summary>
    /// <param name="language">Its code or its name.</param>
    [Event("live_translate_text"), Event("preview_translate_text")]
    static object Translate(Call call, string value, string language, string message_id)
    {
        Refused.Unless(message_id.Length <= 64 && language.Length <= 32);
        bool inKorean = language.StartsWith("ko", StringComparison.OrdinalIgnoreCase);
        var lines = call.Server.Content.ChatLines;
        var known = lines.Find(line => line.id > 0 && (line.english == value || line.korean == value));
        string translated = (known ?? lines.FirstOrDefault())?.In(inKorean) ?? value;
        ChatTree.Put(call, ChatTree.WordsFor(call.Me), "translation",
            new JsonObject { ["id"] = message_id, ["language"] = language, ["translated"] = translated });
        return new { };
    }
}
