namespace TOWN;

/// <summary>The mine. It cannot be entered yet.</summary>
public class BuildingWorkMine : BuildingWork;
