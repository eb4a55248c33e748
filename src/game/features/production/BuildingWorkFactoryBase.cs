namespace TOWN;

/// <summary>What factories and product buildings have in common.</summary>
public class BuildingWorkFactoryBase : BuildingWork;

public class BuildingWorkFactoryBase<T> : BuildingWorkProxy<T> where T : BuildingWorkFactoryBase<T>, new();
