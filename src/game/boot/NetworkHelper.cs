using AzureClient;

public static class NetworkHelper
{
    /// <summary>Milliseconds after which a request that the player waits for counts as lost.</summary>
    public const int Patience = 10_000;

    const int PatienceInTrouble = 2_000;

    /// <summary>The same for a screen that waits for its answer: shorter once it is known that nobody answers.</summary>
    public static int PatienceAtTheScreen => GameSparksContents.Instance.save.IsTroubled ? PatienceInTrouble : Patience;

    public static bool Available() => AZ.Available && AZ.Authenticated;
}
