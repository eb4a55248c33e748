namespace Sunmere;

static class GuideSamples
{
    const int CaveGuide = 10;

    [Sample("town_guide_popup")]
    static void Pages() => UIPopupRoot.Instance.Open(TOWN.Guide.PagedPopup, CaveGuide);
}
