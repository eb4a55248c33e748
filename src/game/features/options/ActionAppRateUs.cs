namespace TOWN;

/// <summary>Asks the player to rate the game. So far there are only its settings.</summary>
public class ActionAppRateUs
{
    public static bool IsEnabled = true;
    public static long DaysForOk = 1095, DaysForCancel = 7;
}
