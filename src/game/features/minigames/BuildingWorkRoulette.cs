namespace TOWN;

/// <summary>The prize wheel. It cannot be spun yet.</summary>
public class BuildingWorkRoulette : BuildingWork;
