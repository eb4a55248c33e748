using TOWN;

/// <summary>The rules for guests.</summary>
public static class GuestHelper
{
    /// <summary>How many stay in a town of this rank.</summary>
    public static int GetGuestCount(int town_rank) => GameDatabase.Instance.deco_scores.FindLast(row => row.rank <= town_rank)?.guest ?? 0;

    /// <summary>Seats a guest in a service building. None has seats yet.</summary>
    public static bool BatchService(int level, NPCGuest guest) => false;

    /// <summary>Lets the guests around a building turn to it and cheer. Nobody strolls there yet.</summary>
    public static void SetReactionGuest(BuildingBase building, int count) { }
}
