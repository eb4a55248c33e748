using AzureClient;

// The section "common": values of other features that the operator may tune.
public partial class GameSparksEvents
{
    static void ReadCommon(AZData common) => Calendar.shard_open_day = common.GetIntOrDefault("shard_open_day");
}
