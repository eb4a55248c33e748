namespace TOWN;

/// <summary>A bungalow. No guest stays in it yet.</summary>
public class BuildingWorkServiceBungalow : BuildingWorkServiceBuilding;
