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
}
