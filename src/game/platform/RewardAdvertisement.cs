namespace TOWN;

/// <summary>Adverts that are watched for a reward. None is ever loaded yet.</summary>
public static class RewardAdvertisement
{
    public static bool CheckExtraReward() => false;
    public static void ShowExtraReward(Action onFinished, Action onSkipped) => onSkipped();
}
