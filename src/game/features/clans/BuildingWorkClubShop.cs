namespace TOWN;

/// <summary>The clan's shop. It sells nothing yet.</summary>
public class BuildingWorkClubShop : BuildingWork;
