namespace TOWN;

/// <summary>The fireworks stand. Nothing can be lit yet.</summary>
public class BuildingWorkFireworks : BuildingWork;
