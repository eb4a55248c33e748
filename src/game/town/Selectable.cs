using Engine;

namespace TOWN;

/// <summary>Something in the town that the player can pick.</summary>
public class Selectable : Component
{
    [Flags]
    public enum Attribute { None = 0, TRANSFER = 1, LONGPRESS = 2, ONCELANDED = 4, LANDED = 8, LANDABLE = 16 }

    /// <summary>The id of its record in the tables.</summary>
    public int ID;
    public Attribute attribute = Attribute.TRANSFER | Attribute.LONGPRESS;

    /// <summary>It has stood on the grid at least once.</summary>
    public bool OnceLanded => (attribute & Attribute.ONCELANDED) != 0;
    public bool Landed => (attribute & Attribute.LANDED) != 0;
}
