namespace TOWN;

/// <summary>The clan house. No clan can be joined yet.</summary>
public class BuildingWorkClan : BuildingWork;
