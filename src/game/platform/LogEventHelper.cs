/// <summary>Gives happenings the names under which they are reported.</summary>
public static class LogEventHelper
{
    public static void KPI_Rankup(int rank) => LogEvent.SendAction("kpi_rank_up_" + rank);
    public static void EventResponseTimeout(string eventName, float seconds) =>
        LogEvent.Send("EventResponseTimeout", "event", eventName, "time", seconds);

    public static void BuildingShard_Obtain(string player_id, string player_name, int id, int count, int total) =>
        SendShard("BuildingShard_Obtain", player_id, player_name, id, count, total);

    public static void BuildingShard_Use(string player_id, string player_name, int id, int count, int total) =>
        SendShard("BuildingShard_Use", player_id, player_name, id, count, total);

    static void SendShard(string eventName, string player_id, string player_name, int id, int count, int total) =>
        LogEvent.Send(eventName, "player_id", player_id, "player_name", player_name, "id", id, "count", count, "total", total);
}
