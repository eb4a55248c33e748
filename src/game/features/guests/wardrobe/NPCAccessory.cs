using Engine;

namespace TOWN;

/// <summary>Hangs props on a figure. What the figure carries by itself on that part is put away meanwhile.</summary>
public class NPCAccessory : Component
{
    public NPCItem item = null!;
    /// <summary>The outfit that the figure is made with.</summary>
    public NPCItem.NAME cloth = NPCItem.NAME.SUIT;
    public List<ITEM> @default = [];
    public List<PART> parts = [];

    public readonly List<ITEM> equip_list = [];

    [Record]
    public class PART
    {
        public NPCItem.PART key;
        public SceneObject transform = null!;
    }

    [Record]
    public class ITEM
    {
        public NPCItem.PART part;
        public NPCItem.NAME name;
        /// <summary>The figure's own object, or the template of a prop.</summary>
        public SceneObject @object = null!;
        /// <summary>The copy of a prop.</summary>
        public SceneObject transform = null!;
    }

    /// <summary>
    /// A part is the model's spot of its name; what the figure carries there is the node OWN_ and that name.
    /// </summary>
    public void FindParts()
    {
        parts.Clear();
        @default.Clear();
        for (var part = NPCItem.PART.HEAD; part < NPCItem.PART.NUM; part++)
        {
            if (Object.FindDeep(part == NPCItem.PART.HEAD ? Characters.Crown : $"{part}") is { } spot)
                parts.Add(new() { key = part, transform = spot });
            if (Object.FindDeep($"OWN_{part}") is { } own) @default.Add(new() { part = part, @object = own });
        }
    }

    /// <summary>The figure itself for a part that it lacks.</summary>
    public SceneObject GetTransform(NPCItem.PART part) => parts.Find(bone => bone.key == part)?.transform ?? Object;

    public bool IsEquip(NPCItem.PART part, NPCItem.NAME name) =>
        equip_list.Exists(worn => worn.part == part && worn.name == name);

    public void Equip(NPCItem.PART part, NPCItem.NAME name)
    {
        if (item.Get(name) is not { } template || GameObjectPool.Instance == null) return;
        var copy = GameObjectPool.Instance.Rent(template)!;
        copy.SetParent(GetTransform(part));
        copy.ResetLocal();
        copy.SetLayerDeep(Object.Layer);
        equip_list.Add(new() { part = part, name = name, @object = template, transform = copy });
        ShowOwn(part, false);
    }

    public void Unequip(NPCItem.PART part)
    {
        if (GameObjectPool.Instance == null) return;
        foreach (var worn in equip_list)
            if (worn.part == part) GameObjectPool.Instance.Return(worn.@object, worn.transform);
        equip_list.RemoveAll(worn => worn.part == part);
        ShowOwn(part, true);
    }

    public void Reset()
    {
        for (var part = NPCItem.PART.ROOT; part < NPCItem.PART.NUM; part++) Unequip(part);
    }

    void ShowOwn(NPCItem.PART part, bool shown)
    {
        foreach (var own in @default)
            if (own.part == part && own.@object != null) own.@object.Active = shown;
    }
}
