namespace TOWN;

/// <summary>A parcel of the map. It cannot be opened yet.</summary>
public class Land : Selectable
{
    public void Init() { }
    public bool IsUnlock(bool check_material) => false;
}
