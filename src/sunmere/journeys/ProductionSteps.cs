using TOWN;

namespace Sunmere;

static class ProductionSteps
{
    // No hand is quick enough for this, but two fingers are.
    [Step("collect slot _ twice in one frame")]
    static void CollectTwice(int slot)
    {
        var popup = UIPopupRoot.Instance.Find(UIPopupFactory.Layout)!.Get<UIPopupFactory>()!;
        popup.OnCollect(popup.work.GetItem(slot)!);
        popup.OnCollect(popup.work.GetItem(slot)!);
    }
}
