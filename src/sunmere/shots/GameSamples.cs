using Engine;
using TOWN;

namespace Sunmere;

static class GameSamples
{
    [Sample("town_tip_mini_game")]
    static void TipStore() => UIPopupRoot.Instance.Open("town_tip_mini_game");

    [Sample("town_burning_event")]
    static void Week() => UIPopupRoot.Activate<UIPopupWeeklyBuff>("town_burning_event")!.Build();

    [Sample("town_minigame_scrolling")]
    static void Swim() => UIPopupRoot.Instance.Open("town_minigame_scrolling");

    [Sample("town_roulette_buff")]
    static void BuffWheel() => UIPopupRoot.Instance.Open("town_roulette_buff");

    [Sample("town_cave")]
    static void Cave() =>
        UIPopupRoot.Instance.Open("town_cave", new SceneObject("cave").Add<BuildingWorkTreasureCave>());
}
