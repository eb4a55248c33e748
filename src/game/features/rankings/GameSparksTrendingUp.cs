using AzureClient;

/// <summary>The towns that have been given most stars this week.</summary>
public class GameSparksTrendingUp : ScoreService
{
    const int Listed = 5;

    public readonly List<DATA> list = [];

    /// <summary>Until when the list holds, in epoch seconds.</summary>
    public long Time { get; private set; }

    public class DATA(AZData record)
    {
        public readonly USER.Info info = OtherPlayer.Read(record.GetGSData("data"));
        public readonly long score = record.GetLongOrDefault("score");
        public readonly int map = record.GetIntOrDefault("map");
        /// <summary>The player has given it a score.</summary>
        public bool IsAlreadyGiveValue = record.GetBooleanOrDefault("giveScore");
    }

    /// <param name="callback">Runs again when the towns that are held have been renewed.</param>
    public void LOAD_TRENDING_UP(Action callback, Action failed)
    {
        var request = GameSparksHelpers.Request("LOAD_TRENDING_UP2").SetEventAttribute("count", Listed);
        if (Now < Time) ShowAndLook(request, Read, callback);
        else Load(request, callback, Read, failed);
    }

    void Read(AZData reply)
    {
        var result = reply.GetGSData("result") ?? new();
        list.Clear();
        list.AddRange((result.GetGSDataList("list") ?? []).Select(town => new DATA(town)));
        Time = Seconds(result, "refreshTime");
    }

    public void GiveScoreCheck(string player_id) =>
        list.Find(town => town.info.player_id == player_id)?.IsAlreadyGiveValue = true;
}
