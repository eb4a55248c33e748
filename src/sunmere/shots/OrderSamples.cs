using TOWN;

namespace Sunmere;

static class OrderSamples
{
    const int Coconut = 33018, OrangeJuice = 30001;

    [Sample("town_npc_order")]
    static void Favour() => UIPopupRoot.Activate<UIPopupNpcOrder>("town_npc_order")!.Clear()
        .SetDesc(GuestLines.Pick(GuestLines.Order))
        .AddRecipe(Coconut, 3)
        .AddRecipe(OrangeJuice, 1)
        .CallbackOk(() => UIToast.Message("Thank you!"))
        .Open();
}
