using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about the question marks of the screens.</summary>
static class GuideSteps
{
    /// <summary>Opens a popup over the town, asks its question mark, and closes one after the other.</summary>
    [Step("ask the question mark of _")]
    static void Ask(string popup)
    {
        Journey.Until(() => UIPageManager.Instance.Current == 0 && !UIPopupRoot.Instance.IsOpen(), "the town is not free");
        if (!Doors.Open(UIPopupRoot.Instance.Find(popup) ?? throw new Refusal($"there is no popup {popup}"), new(Journey.Seed)))
            throw new Refusal($"nothing in the town opens {popup}");
        StorySteps.ToItsEnd();
        Step.Play($"tap {popup}/btn_guide");
        Journey.Until(() => Guides.Any(UIPopupRoot.Instance.IsOpen), "no guide opens");
        Journey.Seconds(5);     // the pictures of a guide come one after the other
        Hand.Strike(Key.Escape);
        Journey.Until(() => !Guides.Any(UIPopupRoot.Instance.IsOpen), "the guide stays open");
        while (UIPopupRoot.Instance.IsOpen())
        {
            Hand.Strike(Key.Escape);
            Journey.Seconds(1);
        }
        Journey.Until(() => UIPageManager.Instance.Current == 0, "the HUD does not come back");
    }

    static readonly string[] Guides = [Guide.Popup, Guide.PagedPopup];
}
