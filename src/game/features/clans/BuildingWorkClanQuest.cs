namespace TOWN;

/// <summary>The clan's board of quests. It has none yet.</summary>
public class BuildingWorkClanQuest : BuildingWork;
