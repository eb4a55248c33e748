using AzureClient;
using TOWN;

// The section "common": values of other features that the operator may tune.
public partial class GameSparksEvents
{
    static void ReadCommon(AZData common)
    {
        if (common.GetObject("app_rate_us") is { } rating) ReadRating(rating);
        if (common.GetObject("adv_interstitial") is { } breaks) ReadInterstitial(breaks);
        if (common.GetObject("adv_reward_extra") is { } extra) ReadExtraReward(extra);
        if (common.GetObject("preview_config") is { } preview) ReadPreview(preview);
        if (common.GetObject("clan") is { } clan) GameSparksClans.mission_count = clan.GetIntOrDefault("mission_count");
        Calendar.shard_open_day = common.GetIntOrDefault("shard_open_day");
        if (common.GetObject("photo_event")?.GetInt("height") is { } height)
            UIPageCaptureEvent.SAVE_IMAGE_HEIGHT = height;
    }

    static void ReadRating(AZData data)
    {
        ActionAppRateUs.DaysForCancel = data.GetNumber("days_for_cancle") ?? ActionAppRateUs.DaysForCancel;
        ActionAppRateUs.DaysForOk = data.GetNumber("days_for_ok") ?? ActionAppRateUs.DaysForOk;
        ActionAppRateUs.IsEnabled = data.GetBoolean("enabled") ?? ActionAppRateUs.IsEnabled;
    }

    static void ReadInterstitial(AZData data)
    {
        InterstitialAdvertisement.enable = data.GetBooleanOrDefault("enable");
        InterstitialAdvertisement.fade_in_time = data.GetFloatOrDefault("fade_in_time", .5f);
        InterstitialAdvertisement.cool_time_after_reward = data.GetIntOrDefault("cool_time_after_reward");
        InterstitialAdvertisement.visit_enable = data.GetBooleanOrDefault("visit_enable");
        InterstitialAdvertisement.step_max = data.GetIntOrDefault("step_max", 5);
        InterstitialAdvertisement.step_min = data.GetIntOrDefault("step_min", 1);
        InterstitialAdvertisement.rank = data.GetIntOrDefault("rank", 20);
        InterstitialAdvertisement.cool_times = data.GetIntList("cool_times") ?? [1500, 900];
        InterstitialAdvertisement.cool_time_ranks = data.GetIntList("cool_time_ranks") ?? [int.MinValue, 25];
    }

    static void ReadExtraReward(AZData data)
    {
        RewardAdvertisement.enable = data.GetBooleanOrDefault("enable");
        RewardAdvertisement.cool_time = data.GetIntOrDefault("cool_time", 14400);
        RewardAdvertisement.skip_time = data.GetIntOrDefault("skip_time", 300);
    }

    static void ReadPreview(AZData data) => UIPick.global_config = new(
        data.GetFloatOrDefault("rotate_speed_horizontal", UIPick.global_config.rotate_speed_horizontal),
        data.GetFloatOrDefault("rotate_speed_vertical", UIPick.global_config.rotate_speed_vertical),
        data.GetFloatOrDefault("zoom_speed", UIPick.global_config.zoom_speed));
}
