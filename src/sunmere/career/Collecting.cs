using TOWN;

namespace Sunmere;

/// <summary>What waits to be picked up in the town.</summary>
static class Collecting
{
    const float FeeWorthTheWay = .3f;

    public static List<NPCWidget> Bubbles => SceneTownWidget.Instance.ui.GetAllBelow<NPCWidget>();

    static bool IsFinished(NPCWidget bubble) => bubble switch
    {
        NPCServiceStart => false,
        NPCServiceComplete { click: true } => true,
        NPCWidgetReward => SceneTown.Buildings.Any(building => building.goWork is BuildingWorkServiceBuilding service
            && service.HasReward() && service.Object == bubble.target),
        NPCServiceUpgradeComplete upgrade => AssetHelper.HaveItem(upgrade.data!.materials),
        _ => false,
    };

    /// <summary>Buildings, parcels and upgrades to unwrap, rewards of services, and what the sea has washed up.</summary>
    public static bool FinishedWork()
    {
        bool found = false;
        foreach (var bubble in Bubbles.Where(IsFinished))
        {
            if (bubble == null || !bubble.Object.ActiveInTree) continue;
            found |= Try.Tap(bubble);
            Try.Tap("town_build_complete/btn_complete", patience: .5);
            Journey.Seconds(1.5);
            Player.Settle();
        }
        return Obstacle() || found;
    }

    /// <summary>Where nothing points at them and a building hides them, they are looked for once a sitting.</summary>
    static readonly HashSet<BuildingBase> _hidden = [];

    static bool Obstacle()
    {
        var found = SceneTown.Buildings.FirstOrDefault(building => building.goWork is BuildingWorkObstacle && !_hidden.Contains(building));
        if (found == null) return false;
        var broom = Bubbles.Find(bubble => bubble.Object.ActiveInTree && bubble.target == found.Object);
        if (!(broom != null && Try.Tap(broom)) && !Try.Tap(found))
        {
            _hidden.Add(found);
            return false;
        }
        Journey.Seconds(1);
        // The tap has gone to something that stands before it.
        if (found != null) _hidden.Add(found);
        return true;
    }

    public static bool Fees()
    {
        var box = SceneTownServiceFee.Instance;
        if (!box.Collectable || box.Value < box.Full * FeeWorthTheWay && !Pursuing.Asks(GameEvent.BEHAVIOUR.SERVICE_FEE_COMPLETE)) return false;
        if (SceneTown.Instance.FindBuildingWorkResort() is not { } lobby) return false;
        // A lobby that is still closed has its page in the menu.
        bool opened = lobby.IsClosed ? Try.Tap("btn_menu") && Try.Tap("btn_info") : Try.Tap(lobby.building);
        return opened && Try.Tap("town_my_page/tab_2") && Try.Tap("btn_collect");
    }
}
