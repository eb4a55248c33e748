namespace USER;

/// <summary>The service buildings of which the player has so many that their limit no longer holds.</summary>
public class ServiceLimitRelease() : ISaveable("USER_ServiceLimitRelease")
{
    [Saved] public List<int> list = [];
    /// <summary>0 until the first is released.</summary>
    [Saved] public int version;

    public bool HasId(int id) => list.Contains(id);

    public void Add(int id)
    {
        Append(list, id);
        if (version == 0) version = 1;
    }

    /// <summary>Releases a service building if the player now has enough of it.</summary>
    public void Add(BuildingData building)
    {
        int id = building.id;
        if (BuildingHelper.GetCategory(id) != KZMBuilding.SERVICE || HasId(id)) return;
        if (BuildingHelper.GetBuildCount(id, true) >= BuildingHelper.GetServiceReleaseCount(id)) Add(id);
    }

    /// <summary>Catches up for a record in which nothing has been released so far.</summary>
    public void InitSetting()
    {
        if (version == 0) GameDatabase.Instance.building_services.ForEach(Add);
    }
}
