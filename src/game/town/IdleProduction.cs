namespace TOWN;

/// <summary>Nothing is produced yet, so no production ends.</summary>
static class IdleProduction
{
    public static long GetAllFinishTime(this BuildingWork _) => 0;
}
