namespace TOWN;

/// <summary>The lobby. It has no desk of its own yet.</summary>
public class BuildingWorkResort : BuildingWork;
