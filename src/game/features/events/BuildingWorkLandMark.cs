namespace TOWN;

/// <summary>A landmark. No step of it can be built yet.</summary>
public class BuildingWorkLandMark : BuildingWork;
