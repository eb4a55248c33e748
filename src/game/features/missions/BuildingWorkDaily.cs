namespace TOWN;

/// <summary>The house of the daily tasks. It gives none yet.</summary>
public class BuildingWorkDaily : BuildingWork;
