using Engine;
using TOWN;
using Archive = USER.Archive;
using User = USER.User;

namespace Sunmere;

/// <summary>Guests' orders. A guest is named by number, a building by its id, in the record by its instance index.</summary>
static class OrderSteps
{
    /// <summary>Seconds in which a window has grown and a leaving line has gone.</summary>
    const float Settling = .5f;

    /// <summary>
    /// Writes it into the record as the last one, in place of that building's and that guest's; on the shown map it holds from the next start.
    /// </summary>
    [Step("have order _ of guest _ at _ on map _")]
    static void HaveOrder(string goods, int guest, int building, int map)
    {
        foreach (var other in GuestOrder.AllOf(map).Where(order => order.BuildingIndex == building || order.GuestId == guest).ToList())
            Archive.Instance.GuestRemoveEvent(UserHelper.GetGuest(map), other.GuestId);
        new GuestOrder(map, guest, building, GuestOrder.Read(goods)).Save(slot: 0);
    }

    /// <summary>A bonus that the tables do not have, until the game is started again.</summary>
    [Step("let _ bring _ of _")]
    static void LetBring(int good, int count, int id) =>
        GameDatabaseSearch.Recipe(good)!.bonus_rewards.Add(new() { map_id = SceneTown.map_id, id = id, count = count });

    [Step("expect _ of _ ordered at _ to pay _ gold")]
    static void ExpectPay(int count, int good, int service, int gold)
    {
        var reward = OrderReward.Of(User.me, [new(good, count)], GameDatabaseSearch.Building(service) as BuildingServiceData);
        if (reward.Gold != gold) throw new Refusal($"it pays {reward.Gold}");
    }

    [Step("expect _ orders on map _")]
    static void ExpectCount(int count, int map) =>
        Journey.Until(() => GuestOrder.AllOf(map).Count() == count, () => $"there are {GuestOrder.AllOf(map).Count()}");

    [Step("expect guest _ to want _")]
    static void ExpectOrder(int guest, string goods)
    {
        Journey.Until(() => Wanted() == goods, () => $"the guest wants '{Wanted()}'");

        string Wanted() => GuestOrder.Write(ActionGuestRequest.Instance.FindByGuest(guest)?.order ?? []);
    }

    [Step("expect _ waiting guests")]
    static void ExpectWaiting(int count) =>
        Journey.Until(() => ActionGuestKick.Instance.Count == count, () => $"{ActionGuestKick.Instance.Count} wait");

    [Step("expect _ sales at _")]
    static void ExpectSales(int count, int building)
    {
        Journey.Until(() => Sales() == count, () => $"it has {Sales()}");

        int Sales() => User.me.work.Get(building)?.GetInt("close_sales") ?? 0;
    }

    /// <summary>In the record; on the shown map it holds from the next start.</summary>
    [Step("have _ sales at _")]
    static void HaveSales(int count, int building)
    {
        User.me.work.Add(building);
        User.me.work.Get(building)!.AddNumber("state", 1).AddNumber("close_sales", count);
        Archive.Instance.WorkUpdate(building);
    }

    /// <summary>Looks at the guest, and taps the bubble of the order or the wait.</summary>
    [Step("tap the bubble of guest _")]
    static void TapBubble(int id)
    {
        var guest = SceneTown.Instance.guest.Find(id) ?? throw new Refusal("there is no such guest");
        var pivot = ActionGuestRequest.Instance.FindByGuest(id)?.Seat?.Object ?? guest.Object;
        Journey.Until(() => Bubble() != null, "the guest has no bubble");
        SceneTown.Instance.camera.MoveTo2(guest.Object.WorldPosition, 0);
        Journey.Frames(3);
        var widget = Bubble()!.Get<Engine.Widget>()!;
        Hand.Tap(widget.Canvas!.MiddleOf(widget));

        NPCServiceRequest? Bubble() =>
            SceneTownWidget.Instance.ui.GetAllBelow<NPCServiceRequest>()
                .FirstOrDefault(bubble => bubble.target == pivot);
    }

    /// <summary>A part of the guest's line in the list, which is scrolled to it.</summary>
    [Step("tap _ in the line of guest _"), Step("tap _ in the line of guest _ _ times")]
    static void TapInLine(string name, int guest, int times = 1)
    {
        var popup = UIPopupRoot.Instance.Get("town_guest_list")!.Get<UIPopupGuestList>()!;
        var list = popup.list;
        Journey.Seconds(Settling);
        int place = list.datas.FindIndex(line => line.data?.id == guest);
        if (place < 0) throw new Refusal("the guest has no line");
        list.scroll.SetDragAmount(0, place / (list.datas.Count - .99f));
        Journey.Frames(2);
        var part = list.datas[place].item.GetAllBelow<Widget>().First(widget => widget.Name == name);
        Hand.TapOften(part.Canvas!.MiddleOf(part), times);
    }

    /// <summary>More than would order there by themselves.</summary>
    [Step("let everybody at _ order")]
    static void OrderTogether(int id)
    {
        var service = SceneTown.Instance.FindBuildingWork<BuildingWorkServiceBase>(id)!;
        for (int slot = 0; slot < service.slots.Length; slot++)
        {
            if (service.slots[slot].guest == null) service.Batch(SceneTown.Instance.guest.Add(default, null, 0).Get<NPCGuest>()!, slot);
            ActionGuestRequest.Instance.Force(service, slot);
        }
        if (service is BuildingWorkServiceBuilding earning)
        {
            earning.sale_rewards = [new((int)KZMType.Gold, 1)];
            earning.UpdateWidget();
        }
        SceneTown.Instance.camera.MoveTo2(service.Object.WorldPosition, 0);
    }

    /// <summary>But for their rims.</summary>
    [Step("expect the bubbles at _ side by side")]
    static void ExpectSideBySide(int id)
    {
        const float Rim = 4;
        var service = SceneTown.Instance.FindBuildingWork<BuildingWorkServiceBase>(id)!;
        Journey.Until(() =>
        {
            List<Rect> places = [.. World.FindAll<NPCWidget>()
                .Where(bubble => bubble.target == service.Object || service.slots.Any(slot => slot.Object == bubble.target))
                .Select(bubble => bubble.Get<Widget>()!).Select(widget => widget.Canvas!.PixelsOf(widget).Grow(-Rim))];
            return places.Count > 1 && places.Index().All(one => places.Skip(one.Index + 1).All(other => !one.Item.Meets(other)));
        }, "one covers another");
    }

    [Step("look at the offer")]
    static void LookAtOffer()
    {
        var adverts = ActionGuestAdvertisment.Instance;
        Journey.Until(adverts.IsShow, "nobody offers an advert", seconds: 4 * adverts.interval);
        SceneTown.Instance.camera.MoveTo2(adverts.list[0].guest.Object.WorldPosition, 0);
        Journey.Frames(3);
    }
}
