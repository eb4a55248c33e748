namespace TOWN;

/// <summary>A factory with work slots. It makes nothing yet.</summary>
public class BuildingWorkFactory : BuildingWorkFactoryBase;
