namespace TOWN;

/// <summary>A guest of the resort. None arrives yet.</summary>
public class NPCGuest : Selectable
{
    /// <summary>Puts the guest down somewhere, to walk on from there.</summary>
    public void StrollFrom(System.Numerics.Vector3 place) => Object.WorldPosition = place;
}
