using Engine;
using TOWN;

namespace Sunmere;

static class EventSteps
{
    const string Hub = "town_game_events";

    /// <summary>Opens each page that the hub of the events offers. None may be empty.</summary>
    [Step("look through the events")]
    static void LookThrough()
    {
        var hub = UIPopupRoot.Instance.Open(Hub)!.Get<UIPopupGameEvents>()!;
        Settle();
        var offered = hub.buttons.FindAll(button => button.Object.Active);
        if (offered.Count < 2) throw new Refusal($"The hub offers {offered.Count} pages.");
        foreach (var button in offered)
        {
            hub.OnOpenPopup(button.Object);
            Settle();
            var page = hub.select_popup;
            if (page == null || !HasContent(page))
                throw new Refusal($"{button.Object.Name} leads to an empty page.");
        }
        hub.Close();
        Journey.Seconds(.5);
    }

    /// <summary>As the operator may give them in the offer's details.</summary>
    [Step("let the anniversary's icons be _")]
    static void AnniversaryIcons(string file)
    {
        var offer = EventManager.Instace.anniversary_package;
        offer.widget_icon_name = offer.shop_icon_name = file;
    }

    /// <summary>A notice with a picture of the town, which has been fetched before.</summary>
    [Step("have a picture notice")]
    static void HavePictureNotice()
    {
        const int Width = 870, Height = 560;
        using var town = Snapshot.OfScreen((Screen.Width - Width) / 2, (Screen.Height - Height) / 2, Width, Height);
        Storage.Save("save/facebook_notice/town.png", town.ToPng());
        NetEventFirebaseRemoteConfig.facebook_notice =
            new AzureClient.AZRequestData("""{"image": {"default": "town.png"}, "url": "https://example.org/news"}""");
    }

    static bool HasContent(SceneObject page) => page.Get<UIGamePhotoEvent>() is { } contest
        ? contest.main_event_id > 0 && contest.event_info_page.Object.GetAllBelow<Label>().Any(label => label.Object.Name == "txt_name" && label.Text != "")
        : page.GetAllBelow<UIRepeater>().Any(list => list.Object.ActiveInTree && list.Object.Children.Any(row => row.Active));

    /// <summary>Collects what a page gives on being opened.</summary>
    static void Settle()
    {
        Journey.Seconds(2);
        while (UIPopupRoot.Instance.Find("town_popup_reward") is { Active: true } dialog)
        {
            Journey.Seconds(3);
            dialog.Send("OnReward");
            Journey.Seconds(2);
        }
    }
}
