namespace Sunmere;

static class LandSamples
{
    [Sample("town_content_preview")]
    static void Preview() => UIPopupRoot.Instance.Open("town_content_preview", BuildingIds.BlockedMine);

    [Sample("town_next_styleup")]
    static void TownRank() => UIPopupRoot.Instance.Open("town_next_styleup", 4);

    [Sample("town_map_change")]
    static void Maps() => UIPopupRoot.Instance.Open("town_map_change");
}
