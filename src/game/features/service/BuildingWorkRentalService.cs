namespace TOWN;

/// <summary>A service that rents something out. It has no customers yet.</summary>
public class BuildingWorkRentalService : BuildingWorkServiceBuilding;
