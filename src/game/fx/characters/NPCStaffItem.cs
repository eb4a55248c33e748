using Engine;

namespace TOWN;

/// <summary>The tools of a staff member, which stand in the figure and are shown by name.</summary>
public class NPCStaffItem : Component
{
    public SceneObject[] items = [];

    public void Equip(string name) => Show(name, true);
    public void Unequip(string name) => Show(name, false);

    void Show(string name, bool shown)
    {
        foreach (var tool in items)
            if (tool != null && tool.Name == name) tool.Active = shown;
    }
}
