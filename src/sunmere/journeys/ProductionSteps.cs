using TOWN;

namespace Sunmere;

static class ProductionSteps
{
    /// <summary>The machine's clock, while the game runs.</summary>
    [Step("set the clock back _")]
    static void SetClockBack(TimeSpan by) => Journey.ShiftClock(-by);

    // No hand is quick enough for this, but two fingers are.
    [Step("collect slot _ twice in one frame")]
    static void CollectTwice(int slot)
    {
        var popup = UIPopupRoot.Instance.Find(UIPopupFactory.Layout)!.Get<UIPopupFactory>()!;
        popup.OnCollect(popup.work.GetItem(slot)!);
        popup.OnCollect(popup.work.GetItem(slot)!);
    }
}
