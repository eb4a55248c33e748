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

    /// <summary>It may be moved in edit mode.</summary>
    public bool Transfer => Check(Attribute.TRANSFER);
    /// <summary>A long press picks it up.</summary>
    public bool LongPress => Check(Attribute.LONGPRESS);
    /// <summary>It has stood on the grid at least once.</summary>
    [Runtime] public bool OnceLanded { get => Check(Attribute.ONCELANDED); set => Set(Attribute.ONCELANDED, value); }
    [Runtime] public bool Landed { get => Check(Attribute.LANDED); set => Set(Attribute.LANDED, value); }
    /// <summary>It could be put down where it is.</summary>
    [Runtime] public bool Landable { get => Check(Attribute.LANDABLE); set => Set(Attribute.LANDABLE, value); }

    public bool Check(Attribute mask) => (attribute & mask) != 0;
    public void Add(Attribute mask) => attribute |= mask;
    public void Remove(Attribute mask) => attribute &= ~mask;
    void Set(Attribute mask, bool on) => attribute = on ? attribute | mask : attribute & ~mask;

    /// <summary>Opens what the player sees while it is selected.</summary>
    public virtual SceneObject? OpenPopup() => null;
    public virtual void Select(bool long_press) { }
    public virtual void Unselect() { }
}
