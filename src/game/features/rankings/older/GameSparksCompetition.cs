using AzureClient;

/// <summary>The competitions for a day's sales that the player takes part in.</summary>
public class GameSparksCompetition : SocialService
{
    public const string Normal = "normal";

    public readonly List<INFO> infos = [];

    public class MEMBER(AZData record)
    {
        public readonly string id = record.GetString("_auth_token") ?? "", name = record.GetString("_name") ?? "";
        public int score = record.GetIntOrDefault("_score");
    }

    public class INFO(AZData record)
    {
        public readonly string id = record.GetString("_id.$oid") ?? "", type = record.GetString("type") ?? "";
        public readonly List<MEMBER> members =
            record.GetGSDataList("members")?.ConvertAll(one => new MEMBER(one)) ?? [];
        /// <summary>Epoch seconds.</summary>
        public readonly long start_date = record.GetLongOrDefault("start_date"),
            end_date = record.GetLongOrDefault("end_date");
    }

    public INFO? Find(string? type) => infos.Find(info => info.type == type);
    public bool HasCompetitionType(string type) => Find(type) != null;

    public void LOAD_Competition(int player_rank, long event_id, Action? callback = null) =>
        Fetch(Request("LOAD_Competition").SetEventAttribute("_player_rank", player_rank)
            .SetEventAttribute("_event_id", event_id), reply =>
        {
            var loaded = new INFO(reply.GetGSData("Competition") ?? new());
            infos.RemoveAll(info => info.type == loaded.type);
            infos.Add(loaded);
            callback?.Invoke();
        }, failed: Apologise);

    public void ADD_SCORE(string type, int score)
    {
        if (Find(type) is not { } competition) Notice(Localization.Format("competition.not_joined", type));
        else Fetch(Request("COMPETITION_ADD_SCORE").SetEventAttribute("_type", type)
            .SetEventAttribute("_score", score), reply =>
        {
            int? code = reply.GetInt("return_code");
            if (code == 0) competition.members.Find(member => member.id == Me)?.score += score;
            else if (code == -1) Say("competition.not_added");
            else if (code == 1) Say("competition.expired");
        });
    }

    public void REWARD(string type, Action? ended = null)
    {
        if (HasCompetitionType(type)) Fetch(Request("COMPETITION_REWARD").SetEventAttribute("_type", type), reply =>
        {
            int? code = reply.GetInt("return_code");
            if (code == 1) Say("competition.not_found");
            else if (code == 2) Say("competition.not_over");
            else if (code == -1) Say("862 This does not work right now.");
            if (code != 0) return;
            Notice(Localization.Format("competition.rank", reply.GetIntOrDefault("Rank")));
            infos.RemoveAll(info => info.type == type);
            ended?.Invoke();
        }, failed: Apologise);
    }

    public override void GetMessages(ScriptMessage message)
    {
        if (message.ExtCode != "CHANGE_SCORE_COMPETITION" || message.Data is not { } change) return;
        Find(change.GetString("_type"))?.members.Find(member => member.id == change.GetString("_auth_token"))?.score =
            change.GetIntOrDefault("_score");
    }
}
