namespace TOWN;

/// <summary>Something that stands in the way. It cannot be cleared yet.</summary>
public class BuildingWorkObstacle : BuildingWork;
