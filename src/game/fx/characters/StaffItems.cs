using Engine;
using TOWN;

/// <summary>Shows or hides a staff member's tools when its state begins.</summary>
public abstract class AnimatorNPCStaffItems : StateBehaviour
{
    public string[] items = [];

    protected void Equip(Animator animator, bool held)
    {
        if (animator.Get<NPCStaffItem>() is not { } tools) return;
        foreach (string name in items)
        {
            if (held) tools.Equip(name);
            else tools.Unequip(name);
        }
    }
}

public class AnimatorNPCStaffItemEquip : AnimatorNPCStaffItems
{
    protected override void OnEnter(Animator animator) => Equip(animator, true);
}

public class AnimatorNPCStaffItemUnequip : AnimatorNPCStaffItems
{
    protected override void OnEnter(Animator animator) => Equip(animator, false);
}

/// <summary>Tools that are held for as long as a state lasts.</summary>
public class AnimatorNPCStaffItem : AnimatorNPCStaffItemEquip
{
    public bool unequip_on_exit = true;

    protected override void OnExit(Animator animator)
    {
        if (unequip_on_exit) Equip(animator, false);
    }
}
