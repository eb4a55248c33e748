namespace TOWN;

/// <summary>A core building with a production queue. It makes nothing yet.</summary>
public class BuildingWorkProductCore : BuildingWork;
