using AzureClient;

public static class NetworkHelper
{
    /// <summary>Milliseconds after which a request that the player waits for counts as lost.</summary>
    public const int Patience = 10_000;

    public static bool Available() => AZ.Available && AZ.Authenticated;
}
