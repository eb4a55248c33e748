using Engine;

namespace TOWN;

/// <summary>A kind whose state outlives its model: the component on the model stands in for one that the work center keeps.</summary>
public class BuildingWorkProxy<T> : BuildingWork where T : BuildingWorkProxy<T>, new()
{
    bool isProxy = true;
    long proxy_id;
    BuildingWork? reference;

    public bool IsProxy => isProxy;
    public virtual bool ShowProxyInspector => true;

    static GameSparksWorkCenter Center => GameSparksContents.Instance.work_center;

    public override BuildingWork GetReference(long id)
    {
        if (!SceneTown.owner) return this;
        if (id > int.MinValue)
        {
            proxy_id = id;
            if (isProxy && reference == null) reference = Center.Find(id) ?? MakeReference();
        }
        return reference != null ? reference : this;
    }

    BuildingWork MakeReference()
    {
        var shared = new SceneObject($"work_{typeof(T).Name}_{proxy_id}").Add<T>();
        Center.RedgisterRefrence(proxy_id, shared);
        InitRefrence(shared);
        return shared;
    }

    public virtual void InitRefrence(BuildingWork? reference)
    {
        if (SceneTown.owner && reference != null) ((T)reference).isProxy = false;
    }

    public void ChangeProxyID(long to)
    {
        if (!SceneTown.owner || !isProxy) return;
        Center.ChangeID(proxy_id, to);
        proxy_id = to;
    }

    protected override void OnDestroy()
    {
        if (SceneTown.owner && isProxy && reference != null) Center.RemoveObject(proxy_id);
    }
}
