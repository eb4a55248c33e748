namespace TOWN;

/// <summary>A parcel of the map. It cannot be opened yet.</summary>
public class Land : Selectable
{
    public int map;
    /// <summary>One of these must be open first.</summary>
    public int[] pre_open_land = [];

    public void Init() { }
    public bool IsUnlock(bool check_material) => false;
}
