using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about advertisements and what the game reports.</summary>
static class PlatformSteps
{
    static readonly List<string> Outcomes = [];

    /// <summary>As every feature does: the sound is held back until one of the two callbacks comes.</summary>
    [Step("show a rewarded ad")]
    static void ShowRewarded()
    {
        var placement = RewardAdvertisement.Instance!;
        placement.Load();
        Journey.Until(placement.IsLoaded, "none has loaded");
        placement.onFinished = () => End("finished");
        placement.onSkipped = () => End("skipped");
        BGMManager.Instance.AdStart();
        SoundManager2.Instance.AdStart();
        placement.Show();
    }

    static void End(string outcome)
    {
        Outcomes.Add(outcome);
        BGMManager.Instance.AdEnd();
        SoundManager2.Instance.AdEnd();
    }

    [Step("show an interstitial")]
    static void ShowInterstitial()
    {
        var placement = InterstitialAdvertisement.Instance!;
        placement.Load();
        Journey.Until(placement.IsLoaded, "none has loaded");
        placement.Show();
    }

    [Step("show the banner")]
    static void ShowBanner() => BannerAdvertisement.Instance!.Show();

    /// <summary>How all rewarded ones so far have ended.</summary>
    [Step("expect ads _")]
    static void ExpectOutcomes(string all) =>
        Journey.Until(() => string.Join(' ', Outcomes) == all, () => $"they were: {string.Join(' ', Outcomes)}");

    /// <summary>Either "held" or "back", with the music no quieter than beside the sounds of the island.</summary>
    [Step("expect the sound _")]
    static void ExpectSound(string state) => Journey.Until(
        () => SoundManager2.Instance.isStop == (state == "held")
            && BGMManager.Instance.source.Playing == (state == "back")
            && (state == "held" || BGMManager.Instance.source.Volume > .4f),
        "it is not");

    [Step("expect to hear _")]
    static void ExpectToHear(string sound) => Journey.Until(() => Mixer.Heard.Contains(sound), () => $"there is: {string.Join(", ", Mixer.Heard)}");

    /// <summary>A line of the analytics journal holds all these pieces, which stand between commas.</summary>
    [Step("expect logged _")]
    static void ExpectLogged(string pieces) => Journey.Until(() => IsLogged(pieces),
        () => "the journal ends with:\n" + string.Join('\n', Journal.TakeLast(6)));

    static bool IsLogged(string pieces) => Journal.Any(line => pieces.Split(", ").All(line.Contains));

    // Readable: without quotes, and with letters for their escapes.
    static IEnumerable<string> Journal => AnalyticsJournal.Instance.Lines
        .Select(line => System.Text.RegularExpressions.Regex.Unescape(line).Replace("\"", ""));
}
