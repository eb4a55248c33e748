using AzureClient;
using Engine;

public partial class GameSparksMails
{
    /// <summary>One mail with at most one reward. Times are epoch milliseconds.</summary>
    public class MAIL
    {
        public string id = "", senderID = "", senderName = "";
        public Item reward = new(0, 0);
        public long expiry_time, time;
        /// <summary>Who has written; negative for another player.</summary>
        public int npc;
        /// <summary>The row of the mail table that speaks when there is no <see cref="text"/>.</summary>
        public int script;
        /// <summary>"title;description"</summary>
        public string text = "";
        public bool isReceive;
        public int senderPhotoID;

        public bool HasReward => reward is { id: > 0, count: > 0 };
        public bool IsWaiting => !isReceive && expiry_time >= Now;

        public (string Title, string Desc) GetTitleAndDesc()
        {
            if (text != "") return text.Split(';', 2) is [var title, var desc] ? (title, desc) : (text, "");
            var (row, texts) = (GameDatabase.Instance.mails.Find(row => row.id == script), GameDatabase.Instance.language);
            return row == null ? ("", "") : (texts.GetValueOrDefault(row.title, ""), texts.GetValueOrDefault(row.desc, ""));
        }

        static MAIL Signed(AZData record) => new()
        {
            senderID = record.GetString("senderID") ?? "",
            senderName = record.GetString("senderName") ?? "",
            senderPhotoID = record.GetIntOrDefault("senderPhotoID", PostOffice.Photo),
        };

        static MAIL Posted(AZData record, Item reward, int npc, int script, string? text)
        {
            var mail = Signed(record);
            (mail.id, mail.time, mail.expiry_time) =
                (record.GetString("rewardID") ?? "", record.GetNumberOrDefault("date"), record.GetNumberOrDefault("expiryDate"));
            mail.reward = reward;
            mail.npc = npc;
            mail.script = script;
            mail.text = text ?? "";
            return mail;
        }

        public static MAIL FromQueue(AZData record) => Posted(record, new(record.GetIntOrDefault("itemID"), record.GetIntOrDefault("value")),
            record.GetIntOrDefault("npcID"), record.GetIntOrDefault("messageID"), record.GetString("text"));

        public static IEnumerable<MAIL> FromPush(AZData push)
        {
            for (int i = 0; i < push.GetIntOrDefault("rewardLength"); i++)
                yield return Posted(push, new(At("itemID", i), At("count", i)), At("npcID", i), At("messageID", i),
                    push.GetStringList("text")?.ElementAtOrDefault(i));

            int At(string key, int i) => push.GetIntList(key)?.ElementAtOrDefault(i) ?? 0;
        }

        internal AZData ToStored() => new AZRequestData().AddString("id", id)
            .AddObject("reward", new AZRequestData().AddNumber("Id", reward.id).AddNumber("Count", reward.count))
            .AddNumber("expiry_time", expiry_time).AddNumber("time", time).AddNumber("npc", npc).AddNumber("script", script).AddString("text", text)
            .AddBoolean("isReceive", isReceive).AddString("senderID", senderID).AddString("senderName", senderName)
            .AddNumber("senderPhotoID", senderPhotoID);

        static MAIL FromStored(AZData record)
        {
            var (mail, reward) = (Signed(record), record.GetObject("reward"));
            mail.id = record.GetString("id") ?? "";
            mail.text = record.GetString("text") ?? "";
            (mail.time, mail.expiry_time) = (record.GetNumberOrDefault("time"), record.GetNumberOrDefault("expiry_time"));
            (mail.npc, mail.script, mail.isReceive) =
                (record.GetIntOrDefault("npc"), record.GetIntOrDefault("script"), record.GetBooleanOrDefault("isReceive"));
            mail.reward = new(reward.GetIntOrDefault("Id"), reward.GetIntOrDefault("Count"));
            return mail;
        }

        /// <summary>The list under a key of the preferences. It is only history, so a damaged one starts anew.</summary>
        internal static List<MAIL> Stored(string key)
        {
            string json = Preferences.Text(key, "[]");
            try { return new AZRequestData().AddJSONStringAsObject(key, json).GetGSDataList(key)?.ConvertAll(FromStored) ?? []; }
            catch (FormatException e)
            {
                Log.Warning($"The preference {key} is damaged: {e.Message}");
                return [];
            }
        }
    }
}
