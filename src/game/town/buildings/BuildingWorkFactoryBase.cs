namespace TOWN;

/// <summary>What factories and product buildings have in common.</summary>
public class BuildingWorkFactoryBase : BuildingWork;
