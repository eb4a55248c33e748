using AzureClient;

public static class GameSparksHelpers
{
    public static string GetPlayerID() => GameSparksContents.Instance.auth.token;
    public static string GetClanTag() => GameSparksContents.Instance.clans.GetClanTag();

    /// <summary>A request in the name of the player who is logged in.</summary>
    public static LogEventRequest Request(string eventKey) =>
        new LogEventRequest().SetEventKey(eventKey).SetEventAttribute("playerID", GetPlayerID());
}

/// <summary>Getters with a default for a member that is missing. A record that is missing itself gives zero.</summary>
public static class GameSparksExtension
{
    extension(AZData? record)
    {
        public bool GetBooleanOrDefault(string key, bool @default = false) => record != null && (record.GetBoolean(key) ?? @default);
        public int GetIntOrDefault(string key, int @default = 0) => record == null ? 0 : record.GetInt(key) ?? @default;
        public long GetLongOrDefault(string key, long @default = 0) => record == null ? 0 : record.GetLong(key) ?? @default;
        public long GetNumberOrDefault(string key, long @default = 0) => record == null ? 0 : record.GetNumber(key) ?? @default;
        public float GetFloatOrDefault(string key, float @default = 0) => record == null ? 0 : record.GetFloat(key) ?? @default;
        public double GetDoubleOrDefault(string key, double @default = 0) => record == null ? 0 : record.GetDouble(key) ?? @default;
    }

    /// <summary>The one word of an error reply: "timeout", "denied", "gone".</summary>
    public static string? ErrorWord(this AZTypedResponse reply) => reply.Errors?.GetString("error");
}
