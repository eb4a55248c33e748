using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>A balloon of finished goods. It is drawn anew once its list has been left alone for a second.</summary>
public abstract class GoodsBalloon : NPCWidget
{
    const int QuietMilliseconds = 1000;

    /// <summary>The balloon itself, shown while it holds something.</summary>
    public SceneObject panel = null!;
    public SceneObject item = null!;

    protected readonly List<SceneObject> objects = [];

    List<int> list = [];
    Subject<int>? subject;

    public Subject<int> onUpdate
    {
        get
        {
            if (subject != null) return subject;
            subject = new();
            subject.Bursts(QuietMilliseconds).Subscribe(_ => OnUpdate()).AddTo(this);
            return subject;
        }
    }

    public void Add(int id)
    {
        list.Add(id);
        onUpdate.OnNext(id);
    }

    public void Remove(int id)
    {
        list.Remove(id);
        onUpdate.OnNext(id);
    }

    public void Replace(List<int> goods)
    {
        list = [.. goods];
        onUpdate.OnNext(0);
    }

    public void OnUpdate() => Refresh([.. list.Where(id => id != 0).Distinct()]);

    public override void Reset()
    {
        list.Clear();
        OnUpdate();
    }

    public abstract void Refresh(List<int> complete);

    protected void ShowIcons(IEnumerable<int> goods, SceneObject parent)
    {
        ClearIcons();
        foreach (int id in goods) AddIcon(id, parent);
        panel.Active = objects.Count > 0;
    }

    protected SceneObject AddIcon(int id, SceneObject parent)
    {
        var icon = Widget.AddChild(parent, item);
        icon.Name = $"{id}";
        icon.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(id));
        objects.Add(icon);
        return icon;
    }

    protected void ClearIcons()
    {
        foreach (var icon in objects) icon.DestroyNow();
        objects.Clear();
    }
}

/// <summary>The balloon over a workshop or factory: up to four kinds, the first in front of a shine.</summary>
public class BuildingProductComplete2 : GoodsBalloon
{
    [Record]
    public class PLACE
    {
        public Vector3 at;
    }

    public SceneObject particle = null!;
    public PLACE[] pos = [];

    public override void Refresh(List<int> complete)
    {
        ShowIcons(complete.Take(pos.Length), particle.Parent!);
        foreach (var (i, icon) in objects.Index())
        {
            icon.Position = pos[i].at;
            icon.SiblingIndex = i == 0 ? int.MaxValue : 0;
        }
    }
}

/// <summary>Goods over a friend's building, which a visitor may take.</summary>
public class BuildingTakeItem : NPCWidget
{
    public Sprite icon = null!;

    public void SetIcon(string resource) => UIAtlasManager.Instance.Set(icon, resource);
}
