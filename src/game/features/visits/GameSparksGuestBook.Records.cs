using AzureClient;
using USER;

public partial class GameSparksGuestBook
{
    /// <summary>In place of the id of a preset sentence.</summary>
    public const int FreeText = TextRules.FreeText;

    /// <summary>An entry, or a reply to one. Times are epoch milliseconds.</summary>
    public class FORMAT
    {
        public string id = "", desc = "";
        /// <summary>The writer.</summary>
        public Info info = new();
        /// <summary>Above 0: the preset sentence that it is.</summary>
        public int macro = FreeText;
        public long time, edit_time;
        /// <summary>The book's owner has yet to see it, or a reply to it.</summary>
        public bool isNew, hasNewReply;

        public FORMAT() { }

        public FORMAT(AZData record)
        {
            id = record.GetString("id") ?? "";
            info = OtherPlayer.Read(record.GetGSData("data"));
            desc = record.GetString("message") ?? "";
            macro = record.GetIntOrDefault("messageId", FreeText);
            time = record.GetLongOrDefault("ts");
            edit_time = record.GetLongOrDefault("lastTs");
            isNew = record.GetBooleanOrDefault("isNew");
            hasNewReply = record.GetBooleanOrDefault("hasNewReply");
        }

        /// <summary>Under which these words are translated: edited, they are others.</summary>
        public string Wording => $"{id} {edit_time}";

        public bool IsMacro() => macro > 0;
        public bool IsMine() => info.player_id == GameSparksHelpers.GetPlayerID();

        public string GetMessage() =>
            (IsMacro() ? GameDatabase.Instance.sentense.Find(row => row.id == macro)?.script : null) ?? desc;

        public void Edit(string text, long when)
        {
            desc = text;
            edit_time = when;
        }
    }

    /// <summary>An entry with its replies.</summary>
    public class MESSAGE(FORMAT entry)
    {
        public FORMAT message = entry;
        public List<FORMAT> comments = [];

        public MESSAGE(AZData record) : this(new FORMAT(record)) =>
            comments = record.GetGSDataList("reply")?.ConvertAll(reply => new FORMAT(reply)) ?? [];

        public bool IsMine() => message.IsMine();
        public int GetCommentList() => comments.Count;
        public bool HasNewComment() => message.hasNewReply || comments.Exists(static reply => reply.isNew);
        public bool HasNews() => message.isNew || HasNewComment();

        /// <summary>What the owner has only just been shown as new stays so before his eyes.</summary>
        public void KeepNew(MESSAGE? shown)
        {
            if (shown == null) return;
            message.isNew |= shown.message.isNew;
            foreach (var reply in comments) reply.isNew |= shown.comments.Exists(known => known.id == reply.id && known.isNew);
        }

        /// <summary>Its writer has removed a reply.</summary>
        public void Drop(string reply)
        {
            comments.RemoveAll(known => known.id == reply);
            message.hasNewReply = false;
        }

        public void ClearNewComment()
        {
            message.hasNewReply = false;
            foreach (var reply in comments) reply.isNew = false;
        }
    }

    /// <summary>An entry of which the back end has told, or under which it has told of these replies.</summary>
    public class NEW_ID
    {
        public string id = "";
        public readonly List<string> comments = [];
    }
}
