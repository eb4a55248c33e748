namespace TOWN;

/// <summary>The fishing dock. No boat sails yet.</summary>
public class BuildingWorkFishing : BuildingWork;
