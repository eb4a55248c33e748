namespace TOWN;

/// <summary>A service building whose guests order goods.</summary>
public class BuildingWorkServiceOrder : BuildingWorkServiceBase;
