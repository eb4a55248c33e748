namespace TOWN;

/// <summary>A landmark. No step of it can be built yet.</summary>
public class BuildingWorkLandMark : BuildingWork
{
    public enum STATE { READY, IDLE, INSTALL }

    public STATE state;

    public int Step => (building.data as BuildingLandMarkData)?.step ?? 0;
    public bool CompleteUpgrade => building.ID == building.data?.Last;
}
