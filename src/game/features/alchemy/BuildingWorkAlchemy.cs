namespace TOWN;

/// <summary>The alchemy workshop. It brews nothing yet.</summary>
public class BuildingWorkAlchemy : BuildingWork;
