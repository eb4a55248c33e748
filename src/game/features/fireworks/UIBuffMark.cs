using System.Numerics;
using Engine;

/// <summary>The small icon that says that a running buff improves what a panel shows.</summary>
public class UIBuffMark : Component
{
    public Sprite icon = null!;
    public Vector2 size = new(10);

    /// <summary>How one panel shows its marks, and for which buffs.</summary>
    [Record]
    public class CONFIG
    {
        public int[] buff_ids = [];
        public int depth;
        public Vector3 offset;
        public bool enable_size;
        public Vector2 size;
    }

    public static bool CanActive(int[] ids) => Array.Exists(ids, CanActive);
    /// <summary>Whether a buff is at work: one that the player has, or one that the day brings to everybody.</summary>
    public static bool CanActive(int id) => BuffHelper.IsActive(id) || BuffHelper.BuffOfDay(id) != null;

    public static UIBuffMark Get(SceneObject parent, List<UIBuffMark>? container = null)
    {
        var mark = UI.GameObjectPool.Instance.Create("ui_buff_mark")!.Get<UIBuffMark>()!;
        mark.Object.SetParent(parent);
        container?.Add(mark);
        return mark.SetSize((int)mark.size.X, (int)mark.size.Y);
    }

    public static void Destroy(UIBuffMark? mark)
    {
        if (mark != null) UI.GameObjectPool.Instance.Destroy(mark.Object);
    }

    public static void Destroy(List<UIBuffMark> marks)
    {
        foreach (var mark in marks) Destroy(mark);
        marks.Clear();
    }

    public UIBuffMark Set(CONFIG config)
    {
        SetPosition(config.offset.X, config.offset.Y, config.offset.Z).SetDepth(config.depth);
        return config.enable_size ? SetSize((int)config.size.X, (int)config.size.Y) : this;
    }

    public UIBuffMark SetImage(string resource)
    {
        UIAtlasManager.Instance.Set(icon, resource);
        return this;
    }

    public UIBuffMark SetPosition(float x, float y, float z)
    {
        Object.Position = new(x, y, z);
        return this;
    }

    public UIBuffMark SetDepth(int depth)
    {
        icon.Depth = depth;
        return this;
    }

    public UIBuffMark SetSize(int width, int height)
    {
        icon.Size = new(width, height);
        return this;
    }
}
