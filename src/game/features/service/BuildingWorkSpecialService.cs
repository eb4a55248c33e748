namespace TOWN;

/// <summary>A special service. It has no customers yet.</summary>
public class BuildingWorkSpecialService : BuildingWorkServiceBase;
