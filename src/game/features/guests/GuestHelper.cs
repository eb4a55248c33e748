using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>How many guests a town has, who they are, and where they go.</summary>
public static class GuestHelper
{
    const KZMArea DryLand = KZMArea.SAND | KZMArea.GRASS | KZMArea.LODGE | KZMArea.UNKNOWN;
    const int LeastAppeal = 100;
    const float CheerReach = 1.5f, GroundReach = 50, Detour = 10;

    static readonly List<Vector2> Way = [];

    /// <summary>How many stay in a town of this rank.</summary>
    public static int GetGuestCount(int town_rank) =>
        GameDatabase.Instance.deco_scores.FindLast(row => row.rank <= town_rank)?.guest ?? 0;

    /// <summary>So many, or fewer if the player has chosen to spare the machine.</summary>
    public static int Limited(int count) =>
        OPTION.OptionFlow.GuestLimit switch
        {
            OPTION.OptionFlow.FewGuests => Math.Min(count, 30),
            OPTION.OptionFlow.FewestGuests => Math.Min(count, 15),
            _ => count,
        };

    /// <summary>How many people are only there for the eye. Who limits the guests, or saves power, does without them.</summary>
    public static int GetHolidaymakerCount(int town_rank)
    {
        // A fifth of the island fills the screen.
        const int Most = 320, Least = 30, ForEachRank = 24;
        return OPTION.OptionFlow.GuestLimit == OPTION.OptionFlow.ManyGuests ? Math.Min(Least + ForEachRank * town_rank, Most) : 0;
    }

    /// <summary>
    /// One of the ordinary kinds that come at the level of the town's owner. Those who are the rarest on the island come first, so that
    /// the same face does not wait twice in the guest list while others are at home.
    /// </summary>
    public static GuestData ChooseKind()
    {
        int level = UserHelper.GetRank(User.current);
        var kinds = GameDatabase.Instance.guests;
        var coming = kinds.FindAll(kind => kind.grade == 0 && kind.rank.Bound(level));
        if (coming.Count == 0) return kinds[0];
        var guests = SceneTown.Instance.guest.list;
        int fewest = coming.Min(Present);
        return coming.FindAll(kind => Present(kind) == fewest).GetRandom()!;

        int Present(GuestData kind) => guests.Count(guest => guest.data.id == kind.id);
    }

    /// <summary>A place on open land to walk to.</summary>
    public static Vector3 Somewhere() => GroundNear(SceneTown.Instance.grid.GetSamplePosition(DryLand, 0, 0));

    /// <summary>
    /// The nearest ground, or the place itself when there is none. Ground that is shut in by buildings and hedges is
    /// passed over if a way from the town's entrance comes close.
    /// </summary>
    public static Vector3 GroundNear(Vector3 place)
    {
        if (!Navigation.Nearest(place, GroundReach, out var ground)) return place;
        var entrance = SceneTown.Instance.guest.EnterEnd.WorldPosition;
        var wanted = new Vector2(ground.X, ground.Z);
        bool shutIn = Navigation.Find(new(entrance.X, entrance.Z), wanted, Way) == PathStatus.Partial;
        if (!shutIn || Vector2.Distance(Way[^1], wanted) > Detour) return ground;
        return new(Way[^1].X, Navigation.Grid.HeightAt(Way[^1]), Way[^1].Y);
    }

    /// <summary>Draws a building with a free slot; the more style it gives the town, the likelier.</summary>
    public static bool ChooseService(int rank, out BuildingWorkServiceBase service, out int slot)
    {
        var candidates = new Chances<BuildingWorkServiceBase>();
        foreach (var member in SceneTownGroup.Instance.service.GetComponent<ECS.BuildingWorkService>())
            if (member.work != null && member.work.building.data is { } data && TakesGuests(member.work))
                candidates.Push(Math.Max(data.town_exp, LeastAppeal), member.work);
        service = candidates.Count > 0 ? candidates.Get()! : null!;
        slot = service != null ? service.GetEmptySlot() : -1;
        return service != null;
    }

    static bool TakesGuests(BuildingWorkServiceBase work) =>
        work.open && work.GetEmptySlot() >= 0 && work is not BuildingWorkServiceBuilding { IsUpgrading: true };

    /// <summary>Holds a slot for the guest and sends it there; false when none is free.</summary>
    public static bool GotoService(int rank, NPCGuest guest)
    {
        if (!ChooseService(rank, out var service, out int slot)) return false;
        service.Reserve(guest, slot);
        guest.SetState(new NPCFSMStateGoto(service, slot));
        return true;
    }

    /// <summary>Seats a guest that has no state at once; false when no slot is free.</summary>
    public static bool BatchService(int rank, NPCGuest guest)
    {
        if (!ChooseService(rank, out var service, out int slot)) return false;
        service.Batch(guest, slot);
        guest.NoteSeat(service, slot);
        return true;
    }

    /// <summary>Lets up to so many of the guests who stroll around a building turn to it and cheer.</summary>
    public static void SetReactionGuest(BuildingBase building, int count)
    {
        if (building is not Building placed) return;
        var middle = placed.Object.Position;
        var reach = placed.TileSize / 2 + new Vector2(CheerReach);
        var near = SceneTown.Instance.guest.list.FindAll(guest => !guest.busy && !guest.HasValue(GuestKey.Building)
            && Vector3.Abs(guest.Object.WorldPosition - middle) is var off && off.X <= reach.X && off.Z <= reach.Y);
        near.Shuffle();
        foreach (var guest in near.Take(count))
        {
            guest.Object.LookAt(middle with { Y = guest.Object.WorldPosition.Y });
            guest.SetState(new NPCFSMStateCheer());
        }
    }

    public static int GetScriptDataInt(NPCGuest guest, string key) =>
        int.TryParse(guest.GetValue(key), out int value) ? value : 0;

    public static long GetScriptDataLong(NPCGuest guest, string key) =>
        long.TryParse(guest.GetValue(key), out long value) ? value : 0;
}
