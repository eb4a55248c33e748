using Engine;
using TOWN;

namespace Game.Tests;

public sealed class Adverts : PlayerFixture
{
    readonly RewardAdmob _placement;
    readonly List<string> _heard = [];

    public Adverts() => _placement = new SceneObject("rewarded").Add<RewardAdmob>();

    public override void Dispose()
    {
        RewardAdvertisement.enable = false;
        RewardAdvertisement.cool_time = 14400;
        base.Dispose();
    }

    static void Seconds(double seconds)
    {
        for (int i = 0; i < seconds * 60; i++) World.Step();
    }

    void Load()
    {
        if (PostcardScreen.Instance == null) new SceneObject("postcards").Add(new PostcardScreen
        {
            screen = new("screen"),
            promise = new("promise"),
            views = [new("view")],
            time_bar = new SceneObject("bar").Add<Sprite>(),
        });
        _placement.Load();
        Seconds(2);
    }

    void Offer() => RewardAdvertisement.ShowExtraReward(() => _heard.Add("finished"), () => _heard.Add("skipped"));

    [Theory]
    [InlineData(3, "finished")]
    [InlineData(5.5, "skipped")]
    public void A_reward_counts_until_five_seconds_after_the_close(double late, string outcome)
    {
        Load();
        Offer();
        var shown = _placement.admob!;
        PostcardScreen.Instance.Object.Send("Close");
        _placement.Load();
        Seconds(2);
        Assert.False(_placement.IsLoaded(), "A second show would take the callbacks of the first.");
        Seconds(late - 2);
        shown.EarnedReward!();
        Seconds(10);
        Assert.Equal([outcome], _heard);
    }

    [Fact]
    public void With_nothing_to_load_the_request_fails_and_an_offer_is_skipped_at_once()
    {
        _placement.onFailed = () => _heard.Add("failed");
        _placement.Load();
        Seconds(2);
        Offer();
        Assert.Equal(["failed", "skipped"], _heard);
        Assert.False(_placement.IsRequest());
    }

    [Fact]
    public void An_offer_returns_after_whole_minutes_and_one_that_is_withheld_is_not_put_off_again()
    {
        RewardAdvertisement.enable = true;
        RewardAdvertisement.cool_time = 90;
        Load();
        Offer();
        Seconds(7);
        Load();
        SyncTimeControl.Instance.SetTime(59_000);
        Assert.False(RewardAdvertisement.CheckExtraReward());
        RewardAdvertisement.SetExtraRewardSkipTime();
        SyncTimeControl.Instance.SetTime(60_000);
        Assert.True(RewardAdvertisement.CheckExtraReward());
        RewardAdvertisement.SetExtraRewardSkipTime();
        Assert.False(RewardAdvertisement.CheckExtraReward());
    }
}
