using Engine;

namespace TOWN;

public enum KZMGuestNeeds : byte { NONE, HUNGER, ENERGY, FUN, BLADDER, HYGIENE, SWIM }

/// <summary>A bubble for what a guest needs, with a picture for each need. Guests have none.</summary>
public class NPCStatusEffect : NPCWidget
{
    public Sprite icon = null!;
    public List<ITEM> sprites = [];
    public KZMGuestNeeds need;

    [Record]
    public class ITEM
    {
        public KZMGuestNeeds need;
        public string sprite = "";
    }
}
