using TOWN;

namespace Sunmere;

static class IslandSamples
{
    [Sample("town_pass_reward")]
    static void PassReward() => UIPopupPassReward.Popup("town_pass_reward")!
        .SetPassReward(new(10001, 10)).SetReward(new(10002, 400)).Open();
}
