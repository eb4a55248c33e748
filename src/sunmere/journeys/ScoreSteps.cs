using AzureClient;
using Engine;
using TOWN;

namespace Sunmere;

static class ScoreSteps
{
    /// <summary>By as many passers-by as it takes. The game's next look at the board is a fresh one.</summary>
    [Step("be given _ stars")]
    static void GiveStars(int stars)
    {
        const int Most = 5;
        BackendSteps.Server.HasOneOwner = false;
        for (int left = stars; left > 0; left -= Most)
            new WirePlayer(Dice.Secret(), BackendSteps.Server.Answer).SignIn()
                .Ask("LIKE_SEND2", new { receiverID = GameSparksHelpers.GetPlayerID(), score = Math.Min(left, Most) });
        GameSparksContents.Instance.popular_resort.Expire();
        GameSparksContents.Instance.promotion_league.Expire();
    }

    /// <summary>Whether neighbours have left any in passing is up to chance.</summary>
    [Step("collect the stars")]
    static void CollectStars()
    {
        Journey.Seconds(.5);
        if (WidgetPath.Find("btn_stars") == null) return;
        Step.Play("tap btn_stars");
        Step.Play("expect no @score_notice");
    }

    [Step("sell for _ in the competition")]
    static void Sell(int gold)
    {
        var sales = World.FindAny<SceneTownChallengeSales>()!;
        sales.OnLoadEvent(new AZData());
        Journey.Until(() => sales.Joined, "the competition was not joined");
        GameEvent.Publish(GameEvent.BEHAVIOUR.SERVICE_SALES, count: gold);
        Journey.Until(() => sales.competition!.members.Exists(member => member.score == gold), "the sale does not count");
    }
}
