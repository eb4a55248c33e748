using System.Numerics;
using Engine;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>Other players' towns.</summary>
static class VisitSteps
{
    static GameSparksVisit Service => GameSparksContents.Instance.visit;

    /// <summary>By his number in neighbours.tsv.</summary>
    [Step("visit neighbour _")]
    public static void VisitNeighbour(int number) => Visit($"{number:x24}");

    [Step("visit player _")]
    static void VisitPlayer(string name) => Visit(OtherPlayerSteps.Joined(name).Id);

    [Step("visit myself")]
    static void VisitMyself() => Visit(GameSparksHelpers.GetPlayerID());

    [Step("visit neighbour _ in the older form _")]
    static void VisitAsBefore(int number, int form)
    {
        string id = $"{number:x24}";
        if (form == 2) Service.VISIT_TOWN2(id, false);
        else if (form == 3) Service.VISIT_TOWN3(id, null, false, GameSparksVisit.STATE.NONE);
        else Service.VISIT_TOWN4(id, null, false, false, GameSparksVisit.STATE.NONE);
        Travel();
    }

    /// <summary>By its place on the board of promotions, from 0.</summary>
    [Step("arrive at the promoted town _")]
    static void ArriveAtPromoted(int place)
    {
        string? id = GameSparksContents.Instance.promotion.promotionList[place].GetString("playerId");
        Travel();
        Journey.Until(() => GameSparksVisit.data.id == id, () => $"this is the town of {GameSparksVisit.data.name}");
    }

    static void Visit(string id)
    {
        Service.VISIT_TOWN(id);
        Travel();
    }

    static void Travel()
    {
        Journey.Until(() => !SceneTown.done, "the visit did not begin");
        WaitForTown();
    }

    static void WaitForTown()
    {
        Journey.Until(() => SceneTown.done && !Pointer.IgnoreAll, "the town did not load", seconds: 120);
        Journey.Seconds(.6);
    }

    /// <summary>* stands for anybody.</summary>
    [Step("arrive at _")]
    static void Arrive(string owner)
    {
        Journey.Until(() => (owner == "*" ? !SceneTown.owner : User.current.info.Name == owner) && !SceneTown.done,
            $"no way to the town of {owner} has begun");
        WaitForTown();
    }

    [Step("expect _ goods in the barn")]
    static void ExpectGoods(int count) =>
        Journey.Until(() => User.me.barn.GetCount() == count, () => $"the barn holds {User.me.barn.GetCount()}");

    /// <summary>The service or decoration nearest to the middle of the view.</summary>
    [Step("tap a building of the kind _")]
    static void TapKind(string kind)
    {
        var view = SceneTown.Instance.camera.root.WorldPosition;
        var nearest = SceneTown.Buildings.Where(building => $"{building.data!.Type}" == kind && building.data.x > 1)
            .MinBy(building => (building.Object.WorldPosition - view).Length())
                ?? throw new Refusal($"no {kind} stands here");
        Hand.Tap(UITools.GetScreenPosition(UITools.GetPosition(nearest.Object, new(0, .3f, 0))).AsVector2());
    }

    [Step("expect the lobby _")]
    static void ExpectLobby(string model) => Journey.Until(
        () => SceneTown.Instance.FindBuildingWorkResort()?.Get<Model>()?.Src == model, "the lobby looks otherwise");

    [Step("offer the gifts _ and _")]
    static void OfferGifts(int first, int second) =>
        UIPopupRoot.Instance.Open("town_take", new List<int> { first, second });

    [Step("player _ writes _ lines into my guest book")]
    static void Write(string name, int count)
    {
        for (int line = 1; line <= count; line++)
            OtherPlayerSteps.Joined(name).Ask("GUEST_BOOK_EVENTS",
                new
                {
                    handler = "GUEST_BOOK_ADD",
                    receiverId = GameSparksHelpers.GetPlayerID(),
                    message = $"Line {line}"
                });
    }
}
